#include <filesystem>

#include "DrawingTest.h"
#include "engine/core/Files.h"
#include "engine/core/Screen.h"
#include "engine/draw/GpuAccess.h"
#include "engine/draw/HeadStart.h"

using namespace engine;

using TextureTest = DrawingTest;

TEST_F(TextureTest, TakesRectanglesAndGivesThemBack) {
    Texture texture(8, 4);
    EXPECT_EQ(texture.Read().At(7, 3), Clear);
    texture.Update(6, 1, Picture(2, 3, {200, 100, 50, 128}));
    const Picture picture = texture.Read();
    EXPECT_EQ(picture.At(6, 0), Clear);
    EXPECT_EQ(picture.At(5, 1), Clear);
    EXPECT_THAT(picture.At(6, 1), IsNear(Color32(200, 100, 50, 128), 1));
    EXPECT_THAT(picture.At(7, 3), IsNear(Color32(200, 100, 50, 128), 1));
    EXPECT_THROW(texture.Update(7, 0, Picture(2, 1)), std::invalid_argument);
}

TEST_F(TextureTest, DrawsCoverageInAnyColor) {
    Texture letters(2, 1, {.Filter = TextureFilter::Sharp}, Texture::Content::Coverage);
    letters.Update(1, 0, 1, 1, std::vector<uint8_t>{128});
    DrawList list;
    Fill(list, 0, 0, 100, 100, Red, {&letters});
    const Picture picture = Draw(list);
    EXPECT_EQ(picture.At(20, 50), Clear);
    EXPECT_THAT(picture.At(80, 50), IsNear(Color32(255, 0, 0, 128), 1));
}

TEST_F(TextureTest, ADamagedPictureReadAheadFailsOnlyWhoNeedsIt) {
    const std::filesystem::path folder = testing::TempDir() + "textures-ahead";
    WriteFile(folder / "textures/good.png", *ReadFile("tests/engine/draw/pictures/two-colors.png"));
    WriteFile(folder / "textures/bad.png", "?");
    SetDirectories({.Assets = folder});
    const Task<> reading = ReadTexturesAhead({"bad", "good", "none"});
    while (!reading.IsDone()) Running.RunFrame();
    std::filesystem::remove_all(folder);
    EXPECT_FALSE(reading.Failed());
    EXPECT_EQ(Texture::Load("good")->Width(), 32);
    EXPECT_EQ(Texture::Load("none"), nullptr);
    EXPECT_THROW(Texture::Load("bad"), PictureError);
    SetDirectories({});
}

/** With a GPU that talks to all threads, and with one that talks to the main thread only. */
struct TextureLoadingTest : DrawingTest, testing::WithParamInterface<bool> {
    TextureLoadingTest() {
        if (!GetParam()) GpuAccess::Close();
    }
    ~TextureLoadingTest() {
        if (!GetParam()) GpuAccess::Open();
    }
};
INSTANTIATE_TEST_SUITE_P(WithAndWithoutThreads, TextureLoadingTest, testing::Bool());

TEST_P(TextureLoadingTest, DecodesBesideTheGame) {
    const std::string file = *ReadFile("tests/engine/draw/pictures/two-colors.png");
    const Task<Ref<Texture>> good = Texture::Decode(file, "good", {.Mipmaps = true});
    const Task<Ref<Texture>> bad = Texture::Decode("?", "bad");
    while (!good.IsDone() || !bad.IsDone()) Running.RunFrame();
    EXPECT_EQ(good.Result()->Name, "good");
    EXPECT_EQ(good.Result()->Read().At(31, 15), Color32(0x10, 0x40, 0xC0));
    EXPECT_THROW(bad.Result(), PictureError);
}

TEST_P(TextureLoadingTest, CompressedPicturesLookTheSame) {
    // A slope, an edge, see-through parts, and a size that no block fits.
    Picture picture(70, 33, {});
    for (int y = 0; y < 33; ++y) {
        for (int x = 0; x < 70; ++x) {
            const auto rising = static_cast<uint8_t>(3 * x), falling = static_cast<uint8_t>(255 - 7 * y);
            picture.At(x, y) = x < 30   ? Color32(rising, 120, falling)
                               : x < 51 ? Color32(250, 240, 230)
                                        : Color32(20, 90, 200, falling);
        }
    }
    const Task<Ref<Texture>> loading = Texture::Decode(picture.ToPng(), "shrunk", {.Compressed = true});
    while (!loading.IsDone()) Running.RunFrame();
    const Picture seen = loading.Result()->Read();
    double sum = 0, worst = 0;
    for (size_t i = 0; i < seen.Pixels().size(); ++i) {
        const Color32 is = seen.Pixels()[i], was = picture.Pixels()[i];
        // The fainter a pixel, the less its colour matters.
        const double differences[] = {(is.R * is.A - was.R * was.A) / 255.0, (is.G * is.A - was.G * was.A) / 255.0,
                                      (is.B * is.A - was.B * was.A) / 255.0, double(is.A) - was.A};
        for (const double difference : differences) {
            sum += std::abs(difference);
            worst = std::max(worst, std::abs(difference));
        }
    }
    EXPECT_LT(sum / (4 * 70 * 33), 2);
    EXPECT_LT(worst, 32);
    EXPECT_THROW(loading.Result()->Update(0, 0, Picture(1, 1, Red)), std::invalid_argument);
}

TEST_P(TextureLoadingTest, HasAsManyPixelsAsTheScreenCanShow) {
    Picture picture(200, 100, {0, 0, 0, 0});
    for (int y = 20; y < 80; ++y) {
        for (int x = 20; x < 180; ++x) picture.At(x, y) = x < 100 ? Red : Blue;
    }
    const Vec2 before = Screen::Size();
    Screen::Set({20, 50});
    const Task<Ref<Texture>> loading =
        Texture::Decode(picture.ToPng(), "place", {.Filter = TextureFilter::Sharp, .Use = TextureUse::OnScreen});
    while (!loading.IsDone()) Running.RunFrame();
    const Ref<Texture> texture = loading.Result();
    for (const int inMemory : {100, 200}) {
        SCOPED_TRACE(inMemory);
        for (int i = 0; i < 1000 && texture->Read().Width() != inMemory; ++i) Running.RunFrame();
        EXPECT_EQ(texture->Read().Width(), inMemory);
        // The texture's size and its ink stay the same for everybody else.
        EXPECT_EQ(texture->Width(), 200);
        const Rect seen = texture->Ink()->SeenIn({{0, 0}, {100, 100}});
        EXPECT_TRUE(seen.Min.X > 0 && seen.Min.X <= 20 && seen.Max.Y >= 80 && seen.Max.Y < 100);
        EXPECT_TRUE(texture->Ink()->IsSolidIn({{60, 40}, {140, 60}}));
        DrawList list;
        Fill(list, 0, 0, 100, 100, White, {texture});
        const Picture drawn = Draw(list);
        EXPECT_EQ(drawn.At(5, 50), Clear);
        EXPECT_EQ(drawn.At(48, 50), Red);
        EXPECT_EQ(drawn.At(52, 50), Blue);
        Screen::Set({100, 50});
    }
    Screen::Set(before);
}

TEST_P(TextureLoadingTest, MakesAndReadsBesideTheGame) {
    const auto making = Texture::Make(3, 2);
    while (!making.IsDone()) Running.RunFrame();
    const Ref<Texture> texture = making.Result().get();
    EXPECT_EQ(texture->Read().At(2, 1), Clear);
    texture->Update(2, 1, Picture(1, 1, Red));
    const Task<Picture> reading = texture->ReadLater();
    while (!reading.IsDone()) Running.RunFrame();
    EXPECT_EQ(reading.Result().At(2, 1), Red);

    auto brief = std::make_unique<Texture>(1, 1);
    const Task<Picture> tooLate = brief->ReadLater();
    brief = nullptr;
    while (!tooLate.IsDone()) Running.RunFrame();
    EXPECT_EQ(tooLate.Failed(), GetParam());
}
