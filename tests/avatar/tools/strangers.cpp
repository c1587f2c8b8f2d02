// Draws people whom chance has put together, one for each seed from 1: strangers OUT.png [COUNT]
#include <cstdio>

#include "../Cast.h"
#include "avatar/AvatarRandomizer.h"
#include "engine/core/Random.h"

using namespace game;

int main(int count, char** arguments) try {
    if (count < 2) return std::fputs("Usage: strangers OUT.png [COUNT]\n", stderr), 2;
    constexpr int width = 150, height = 330, columns = 10;
    const int people = count > 2 ? std::atoi(arguments[2]) : 30;
    Cast cast(width, height);
    cast.Look({0, 5.4f}, 5.8f);
    const auto catalogue = Locator::Get<IDataManager>();
    const auto randomizer = std::make_shared<AvatarRandomizer>(Locator::Get<RandomizerConfig>());
    const AvatarRandomizer::Offer offer{.AvailableEquipments = catalogue->GetByType<Equipment>(),
                                        .IsInAvatarEditorMode = true};  // no prepared looks
    Picture sheet(width * columns, height * ((people + columns - 1) / columns), {});
    for (int i = 0; i < people; ++i) {
        Random::Seed(i + 1);
        // Both bodies, each in a plain look to begin with.
        const auto avatar = cast.Show(i % 2 ? "rafael" : "default");
        cast.Wait(randomizer->RandomizeAvatar(avatar, offer, RandomizeGarmentMode::All, {}));
        cast.Run(2);
        const Picture shown = cast.Screen().Capture();
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x) {
                sheet.At(i % columns * width + x, i / columns * height + y) = shown.At(x, y);
            }
        }
        cast.Avatars->DestroyAllAvatars();
    }
    WriteFile(arguments[1], sheet.ToPng());
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
