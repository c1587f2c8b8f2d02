#include "DrawingTest.h"
#include "engine/core/Files.h"

using namespace engine;
using testing::AllOf;
using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

std::string File(const std::string& extension) {
    return *ReadFile("tests/engine/draw/pictures/two-colors." + extension);
}

// The start of a PNG file that claims a size of 60000 by 60000, or of 8000 by 4000, and then ends.
constexpr std::string_view vast("\x89PNG\r\n\x1a\n\0\0\0\rIHDR\0\0\xea\x60\0\0\xea\x60\x08\x06\0\0\0\x80\xd2\x75\x42",
                                33);
constexpr std::string_view hollow("\x89PNG\r\n\x1a\n\0\0\0\rIHDR\0\0\x1f\x40\0\0\x0f\xa0\x08\x06\0\0\0\x77\x6b\x2a\xb8",
                                  33);

}  // namespace

TEST(Picture, ReadsEveryKindByItsContent) {
    for (const char* extension : {"png", "jpg", "webp"}) {
        SCOPED_TRACE(extension);
        const Picture picture = Picture::Decode(File(extension), "colors");
        ASSERT_EQ(picture.Width(), 32);
        ASSERT_EQ(picture.Height(), 16);
        EXPECT_THAT(picture.At(5, 8), IsNear(Color32(0xC0, 0x20, 0x10), 6));
        EXPECT_THAT(picture.At(26, 8), IsNear(Color32(0x10, 0x40, 0xC0), 6));

        const Picture half = Picture::Decode(File(extension), "colors", [](int, int) { return 0.5f; });
        ASSERT_EQ(half.Width(), 16);
        ASSERT_EQ(half.Height(), 8);
        EXPECT_THAT(half.At(2, 4), IsNear(Color32(0xC0, 0x20, 0x10), 6));
        EXPECT_THAT(half.At(13, 4), IsNear(Color32(0x10, 0x40, 0xC0), 6));
    }
}

TEST(Picture, HalvedTakesNoColorFromWhatIsTransparent) {
    Picture picture(3, 1, {0, 0, 0, 0});
    picture.At(0, 0) = {200, 100, 50, 255};
    picture.At(2, 0) = {10, 20, 30, 40};
    const Picture half = picture.Halved();
    ASSERT_EQ(half.Width(), 2);
    EXPECT_EQ(half.At(0, 0), Color32(200, 100, 50, 128));
    EXPECT_EQ(half.At(1, 0), Color32(10, 20, 30, 40));
}

TEST(Picture, RefusesWhatIsBrokenByName) {
    const auto cutOff = [](const std::string& file) { return file.substr(0, file.size() * 3 / 4); };
    const std::string files[] = {"",
                                 "no picture",
                                 "RIFF\1\0\0\0WEBP",
                                 "\xFF\xD8",
                                 cutOff(File("png")),
                                 cutOff(File("jpg")),
                                 cutOff(File("webp")),
                                 std::string(vast),
                                 std::string(hollow)};
    for (const std::string& file : files) {
        SCOPED_TRACE(testing::PrintToString(file));
        EXPECT_THAT([&] { Picture::Decode(file, "card"); }, ThrowsMessage<PictureError>(HasSubstr("card: ")));
    }
}

TEST(Picture, KeepsTransparentPixelsInPng) {
    Picture picture(3, 2, {10, 20, 30, 40});
    picture.At(2, 1) = {255, 128, 0, 255};
    const Picture back = Picture::Decode(picture.ToPng(), "back");
    ASSERT_EQ(back.Width(), 3);
    EXPECT_EQ(back.At(0, 0), Color32(10, 20, 30, 40));
    EXPECT_EQ(back.At(2, 1), Color32(255, 128, 0, 255));
}
