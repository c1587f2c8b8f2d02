// scratch
#include <cstdio>

#include "../Cast.h"
#include "avatar/model/Avatar.h"

using namespace game;

// OUT x y size NAME,NAME MOOD,MOOD
int main(int, char** a) {
    const int width = 420, height = 640;
    Cast cast(width, height);
    cast.Look({float(atof(a[2])), float(atof(a[3]))}, float(atof(a[4])));
    const auto split = [](std::string s) { std::vector<std::string> v; size_t p; while ((p = s.find(',')) != s.npos) { v.push_back(s.substr(0, p)); s.erase(0, p + 1); } v.push_back(s); return v; };
    const auto names = split(a[5]), moods = split(a[6]);
    Picture sheet(width * int(moods.size()), height * int(names.size()), {});
    int top = 0;
    for (const auto& name : names) {
        const auto avatar = cast.Show(name);
        int left = 0;
        for (const auto& mood : moods) {
            cast.Wait(avatar->ChangeAnimation(mood, PlaybackParameters(true, true)));
            cast.Run(40);
            const Picture shown = cast.Screen().Capture();
            for (int y = 0; y < height; ++y)
                for (int x = 0; x < width; ++x) sheet.At(left + x, top + y) = shown.At(x, y);
            left += width;
        }
        cast.Avatars->DestroyAvatar(Cast::TRN(name));
        top += height;
    }
    WriteFile(a[1], sheet.ToPng());
}
