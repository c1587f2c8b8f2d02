#include <cstdio>
#include <ctime>
#include <execinfo.h>

#include "../Cast.h"
#include "avatar/model/Avatar.h"
#include "avatar/IAvatarDisplayer.h"
#include "avatar/photos/IAvatarScreenshotService.h"
#include "engine/skeletal/SkeletonRenderer.h"

using namespace game;

static bool counting = false;
static long allocations = 0;
void* operator new(size_t n) {
    if (counting) {
        ++allocations;
        if (getenv("TRACE")) {
            counting = false;
            void* frames[24];
            int c = backtrace(frames, 24);
            backtrace_symbols_fd(frames + 1, c - 1, 2);
            write(2, "\n", 1);
            counting = true;
        }
    }
    return malloc(n);
}
void operator delete(void* p) noexcept { free(p); }
void operator delete(void* p, size_t) noexcept { free(p); }

static double Now() {
    timespec t;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &t);
    return t.tv_sec * 1e3 + t.tv_nsec / 1e6;
}

int main() {
    Cast cast(360, 640, 1.0 / 60, {"AvatarScreenshots"});
    for (const char* name : {"robin", "oksana", "robin", "oksana"}) {
        std::printf("== %s\n", name);
        const auto task = cast.Avatars->DisplayAvatar(Cast::TRN(name), {}, false, false, true);
        double first = Now();
        while (!task.IsDone()) {
            double t = Now();
            cast.Run(1);
            if (Now() - t > 1) std::printf("create frame %.2f\n", Now() - t);
        }
        std::printf("create %.2f\n", Now() - first);
        const auto avatar = task.Result();
        double t = Now();
        cast.Run(1);
        std::printf("first frame %.2f\n", Now() - t);
        t = Now();
        cast.Run(1);
        std::printf("next frame %.2f\n", Now() - t);
        for (int size : {256, 512, 640}) {
            cast.Run(2);
            t = Now();
            auto texture = cast.Eye->Render(size, size);
            const double rendered = Now();
            auto picture = texture->Read();
            std::printf("%d render %.2f read %.2f\n", size, rendered - t, Now() - rendered);
            Assets::Destroy(texture);
        }
        cast.Avatars->DestroyAvatar(Cast::TRN(name));
        cast.Run(3);
    }
    const auto photos = Locator::Get<IAvatarScreenshotService>();
    const Avatar oksana = *Locator::Get<IDataManager>()->GetByTRN<Avatar>(Cast::TRN("oksana"));
    for (int i = 0; i < 2; ++i) {
        std::printf("== photos\n");
        const auto task = photos->TakeAndSaveScreenshots(oksana, "Default", true, {});
        int frame = 0;
        while (!task.IsDone()) {
            double t = Now();
            cast.Run(1);
            if (Now() - t > 1) std::printf("frame %d: %.2f\n", frame, Now() - t);
            ++frame;
        }
    }
    cast.Show("robin");
    cast.Show("mira", {2, 0});
    cast.Run(100);
    counting = true;
    cast.Run(10);
    counting = false;
    std::printf("allocations in 10 frames: %ld\n", allocations);
}
