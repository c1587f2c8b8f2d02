// Draws the season's people, one in each line, in all their emotions: emotions OUT.png [NAME...]
#include <cstdio>

#include "../Cast.h"
#include "avatar/model/Avatar.h"

using namespace game;

int main(int count, char** arguments) try {
    if (count < 2) return std::fputs("Usage: emotions OUT.png [NAME...]\n", stderr), 2;
    constexpr int width = 150, height = 330;
    const char* const moods[] = {"neutral", "happy", "sad", "angry", "surprised", "flirty", "embarrassed", "thinking"};
    Cast cast(width, height);
    std::vector<std::string> names(arguments + 2, arguments + count);
    if (names.empty()) {
        for (const auto& [trn, avatar] : Locator::Get<IDataManager>()->GetByType<Avatar>()) {
            names.push_back(trn.substr(trn.rfind(':') + 1));
        }
    }
    Picture sheet(width * static_cast<int>(std::size(moods)), height * static_cast<int>(names.size()), {});
    int top = 0;
    for (const auto& name : names) {
        const auto avatar = cast.Show(name);
        int left = 0;
        for (const char* const mood : moods) {
            cast.Wait(avatar->ChangeAnimation(mood, PlaybackParameters(true, true)));
            cast.Run(40);
            const Picture shown = cast.Screen().Capture();
            for (int y = 0; y < height; ++y) {
                for (int x = 0; x < width; ++x) sheet.At(left + x, top + y) = shown.At(x, y);
            }
            left += width;
        }
        cast.Avatars->DestroyAvatar(Cast::TRN(name));
        top += height;
    }
    WriteFile(arguments[1], sheet.ToPng());
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
