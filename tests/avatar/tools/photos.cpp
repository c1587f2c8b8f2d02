// Takes an outfit's pictures of one of the season's people, and those of all moods: photos FOLDER NAME
#include <cstdio>

#include "../Cast.h"
#include "avatar/photos/IAvatarScreenshotService.h"

using namespace game;

int main(int count, char** arguments) try {
    if (count != 3) return std::fputs("Usage: photos FOLDER NAME\n", stderr), 2;
    Cast cast(300, 600, 1.0 / 60, {"AvatarScreenshots"});
    const auto photos = Locator::Get<IAvatarScreenshotService>();
    const auto avatar = Locator::Get<IDataManager>()->GetByTRN<Avatar>(Cast::TRN(arguments[2]));
    auto taken = cast.Wait(photos->TakeAndSaveScreenshots(*avatar, "Default", true, {}));
    const auto moods = cast.Wait(photos->TakeAndSaveEmoteScreenshots(*avatar, "Default", false, {}));
    taken.insert(taken.end(), moods.begin(), moods.end());
    for (const auto& photo : taken) {
        const auto texture = cast.Wait(
            photos->GetScreenshotTexture(*avatar, photo.CameraType, "Default", photo.AnimationName, {}, false));
        WriteFile(std::filesystem::path(arguments[1]) / (photo.TRN + ".png"), texture->Read().ToPng());
        std::printf("%s\n", photo.TexturePath.c_str());
    }
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
