// Draws the season's people for its pictures, from the hair to the hips and without a ground:
// portraits FOLDER NAME-MOOD... NAME-blink...
#include <cstdio>

#include "../Cast.h"

using namespace game;

int main(int count, char** arguments) try {
    if (count < 3) return std::fputs("Usage: portraits FOLDER NAME-MOOD... NAME-blink...\n", stderr), 2;
    constexpr int width = 720, height = 1100;
    Cast cast;
    // Each drawing has a lamp of its own.
    for (const char* const value : {"_Strength", "_Cover"}) Assets::Find<Material>("avatar-edge")->SetFloat(value, 0);
    for (int i = 2; i < count; ++i) {
        const std::string file = arguments[i];
        const size_t dash = file.find('-');
        const bool blinks = file.ends_with("-blink");  // in the middle of a laugh
        const auto avatar = cast.Show(file.substr(0, dash));
        cast.Wait(avatar->ChangeAnimation(blinks ? "happy" : file.substr(dash + 1), PlaybackParameters(true, true)));
        cast.Run(blinks ? 80 : 40);
        const Vec3 head = avatar->GetHeadPosition();
        cast.Look({head.X, head.Y - 0.945f}, 2.895f);
        cast.Eye->Background = {0, 0, 0, 0};
        WriteFile(std::filesystem::path(arguments[1]) / (file + ".png"),
                  cast.Eye->Render(width, height)->Read().ToPng());
        cast.Avatars->DestroyAvatar(Cast::TRN(file.substr(0, dash)));
    }
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
