// Draws whom the dice make of one player, roll after roll, with one body after the other:
// strangers OUT.png [ROLLS]
#include <cstdio>

#include "../Cast.h"
#include "avatar/AvatarRandomizer.h"
#include "engine/core/Random.h"

using namespace game;

int main(int count, char** arguments) try {
    if (count < 2) return std::fputs("Usage: strangers OUT.png [ROLLS]\n", stderr), 2;
    constexpr int width = 150, height = 330, columns = 10;
    // The first rolls are prepared looks, the next ones are put together piece by piece.
    const int rolls = count > 2 ? std::atoi(arguments[2]) : 30, rows = (rolls + columns - 1) / columns;
    Cast cast(width, height);
    cast.Look({0, 5.4f}, 5.8f);
    const auto catalogue = Locator::Get<IDataManager>();
    const auto randomizer = std::make_shared<AvatarRandomizer>(Locator::Get<RandomizerConfig>());
    const AvatarRandomizer::Offer offer{.IncludeEquipmentTags = {"wardrobe", "look"},
                                        .ExcludeEquipmentTags = {"underwear"},
                                        .AvailableEquipments = catalogue->GetByType<Equipment>()};
    const std::vector<std::string> people = {"player", "rafael", "mira"};
    Picture sheet(width * columns, height * rows * static_cast<int>(people.size()), {});
    Random::Seed(1);
    for (int body = 0; const auto& name : people) {
        const auto avatar = cast.Show(name);
        for (int i = 0; i < rolls; ++i) {
            cast.Wait(randomizer->RandomizeAvatar(avatar, offer, RandomizeGarmentMode::All, {}));
            cast.Run(2);
            const Picture shown = cast.Screen().Capture();
            const int left = i % columns * width, top = (body * rows + i / columns) * height;
            for (int y = 0; y < height; ++y) {
                for (int x = 0; x < width; ++x) sheet.At(left + x, top + y) = shown.At(x, y);
            }
        }
        cast.Avatars->DestroyAllAvatars();
        ++body;
    }
    WriteFile(arguments[1], sheet.ToPng());
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
