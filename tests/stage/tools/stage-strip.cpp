// Plays a minute on stage and draws a strip of it, at half size: stage-strip OUT.png [WIDTHxHEIGHT] [KILL]
// With KILL, before the picture of that number everything is saved, thrown away and built anew from what was saved.
#include <cstdio>

#include "../Theatre.h"
#include "stage/effects/IEffectsService.h"

using namespace game;

namespace {

// Takes the upper left pixel of each two by two, without blending. An odd last column or row is
// dropped: a width of 91 gives 45, read from columns 0 to 88.
Picture HalfOf(const Picture& picture) {
    Picture half(picture.Width() / 2, picture.Height() / 2, {});
    for (int y = 0; y < half.Height(); ++y) {
        for (int x = 0; x < half.Width(); ++x) half.At(x, y) = picture.At(2 * x, 2 * y);
    }
    return half;
}

}  // namespace

int main(int count, char** arguments) try {
    if (count < 2) return std::fputs("Usage: stage-strip OUT.png [WIDTHxHEIGHT] [KILL]\n", stderr), 2;
    int width = 720, height = 1280;
    // Text that does not fit leaves the default size, and a single number changes the width alone.
    if (count > 2) std::sscanf(arguments[2], "%dx%d", &width, &height);
    // Counts from 0, as strip.size() does: 3 rebuilds the stage when three pictures are done. 0 or
    // text without a number means no rebuild.
    const size_t kill = count > 3 ? std::strtoul(arguments[3], nullptr, 10) : 0;

    Theatre theatre(width, height);
    const auto show = [&](const char* who, const char* where) {
        theatre.Wait(
            theatre.People->ShowOnscreenCharacter(Theatre::Who(who), where, where != std::string("right"), {}));
    };
    const auto darken = [&](const char* who, bool dark) {
        theatre.People->SetCharacterDarkenedState(Theatre::Who(who), dark);
    };
    // The steps build on each other, so their order matters. They ask theatre or the Locator for a
    // service each time they run, because a rebuild between two steps replaces the services.
    const std::function<void()> minute[] = {
        [&] {},
        [&] { show("robin", "left"); },
        [&] {
            show("mira", "right");
            darken("robin", true);
        },
        [&] { show("jun", "center"); },
        [&] {
            theatre.Wait(theatre.People->HideCharacter(Theatre::Who("jun"), {}));
            // The zoom is not waited for; it goes on in the frames that are run before the
            // picture.
            theatre.View->ZoomToNormalizedValue(0.25f, 0.5f, Ease::InOutQuad, {}, true).Forget();
        },
        [&] {
            theatre.View->ZoomToNormalizedValue(0, 0, Ease::OutQuad, {}, true).Forget();
            theatre.Wait(theatre.Places->SetLocationController(Theatre::Where("platform"), {}));
            theatre.Props->CreateActor("lamp", "prop")
                ->ProcessSignal("picture", "trn:game:1:asset:emojis:sparkles", {})
                .Forget();
            theatre.Props->GetActor("lamp")->SetPosition({-6, 8, 0});
            show("zola", "center");
        },
        [&] { Locator::Get<IEffectsService>()->PlayEffect("Overlay"); },
        [&] {
            Locator::Get<IEffectsService>()->StopAllEffectsWithId("Overlay");
            Locator::Get<IEffectsService>()->PlayEffect("SwipeStart");
            theatre.Run(9);
        },
        [&] {
            Locator::Get<IEffectsService>()->PlayEffect("SwipeEnd");
            theatre.Run(9);
        },
    };
    std::vector<Picture> strip;
    for (const auto& step : minute) {
        if (kill > 0 && strip.size() == kill) {
            // The text is all that passes from the old stage to the new one, so a difference from
            // a strip made without KILL shows something that Save or Restore does not carry.
            const std::string saved = theatre.Save();
            theatre.Strike();
            theatre.Raise();
            theatre.Restore(saved);
        }
        step();
        // The first seven steps get 50 frames, about 0.83 seconds at the default clock step. The
        // two swipes run 9 frames of their own instead, so that they are pictured soon after they
        // start.
        if (strip.size() < 7) theatre.Run(50);
        strip.push_back(HalfOf(theatre.Screen().Capture()));
    }
    // Nine pictures side by side: at 720x1280 the sheet is 3240x640, and picture i begins at
    // column 360 * i.
    Picture sheet(width / 2 * static_cast<int>(strip.size()), height / 2, {});
    for (size_t i = 0; i < strip.size(); ++i) {
        for (int y = 0; y < height / 2; ++y) {
            for (int x = 0; x < width / 2; ++x) sheet.At(static_cast<int>(i) * (width / 2) + x, y) = strip[i].At(x, y);
        }
    }
    // Written only when all steps are through, so an error on the way ends with code 1 before this
    // call.
    WriteFile(arguments[1], sheet.ToPng());
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
