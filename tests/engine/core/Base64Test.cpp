#include "engine/core/Base64.h"

#include <gmock/gmock.h>

using namespace engine;

TEST(Base64Test, GivesBackWhatItWasMadeOf) {
    const std::pair<std::string, std::string> cases[] = {
        {"", ""}, {"a", "YQ=="}, {"ab", "YWI="}, {"abc", "YWJj"}, {std::string("\0\xFF\xFE", 3), "AP/+"}};
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(ToBase64(bytes), text);
        EXPECT_EQ(FromBase64(text), bytes);
    }
    EXPECT_EQ(FromBase64("YW\r\nI=\n"), "ab") << "some write lines";
    for (const char* const text : {"YW*j", "YQ==YQ=="}) EXPECT_THROW(FromBase64(text), std::invalid_argument) << text;
}
