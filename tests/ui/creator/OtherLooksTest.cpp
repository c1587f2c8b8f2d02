#include "ui/creator/models/OtherLooksModel.h"

#include <gtest/gtest.h>

namespace game {
namespace {

/** T throws the dice, h changes something by hand, b presses the button that leads back. */
TEST(OtherLooks, TheDiceTakeNothingAway) {
    struct Case {
        std::string Presses, Mine, New;
    };
    for (const auto& [presses, mine, fresh] : {
             Case{"Tb", "0", "0"},
             Case{"TTTb", "0", "0"},
             Case{"Tbb", "1", "1"},
             Case{"TbTbb", "2", "2"},
             Case{"TbbTb", "0", "0"},
             Case{"Thb", "0", "0"},
             Case{"Thbb", "1h", "1h"},
             // New players have made nothing before the first throw, but something after it.
             Case{"ThTb", "0", "1h"},
             Case{"ThTTbb", "3", "3"},
             Case{"ThTTbbb", "0", "1h"},
             Case{"ThTTbbbb", "1h", "3"},
             Case{"ThThTb", "0", "1h"},
             Case{"ThThTbb", "3", "3"},
             Case{"ThThTbbbb", "2h", "2h"},
             Case{"ThbTb", "0", "1h"},
             Case{"hThTb", "0h", "0h"},
         }) {
        for (const bool isNew : {false, true}) {
            OtherLooksModel others;
            Avatar shown;
            shown.SkinColorTRN = std::string("0");
            if (isNew) others.Found = std::make_shared<Avatar>(shown);
            int throws = 0;
            for (const char press : presses) {
                if (press == 'T') {
                    others.Keep(shown);
                    shown.SkinColorTRN = std::to_string(++throws);
                    others.Thrown = std::make_shared<Avatar>(shown);
                } else if (press == 'h') {
                    shown.SkinColorTRN = shown.SkinColorTRN.Value() + "h";
                } else {
                    shown = others.Exchange(shown);
                }
            }
            EXPECT_EQ(shown.SkinColorTRN.Value(), isNew ? fresh : mine) << presses << (isNew ? ", new" : "");
        }
    }
}

}  // namespace
}  // namespace game
