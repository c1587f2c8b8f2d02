#include <cstdio>
#include <ctime>
#include <unistd.h>
#include <GLES3/gl3.h>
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
    Cast cast(360, 640, getenv("STEPPED") ? 1.0 / 60 : 0, {"AvatarScreenshots"});
    {
        cast.Show("robin");
        const auto wall = [] { timespec t; clock_gettime(CLOCK_MONOTONIC, &t); return t.tv_sec * 1e3 + t.tv_nsec / 1e6; };
        for (int wait : {0, 1, 3, 0, 1, 3, 0, 1, 3}) {
            const double start = wall(), cpu = Now();
            auto texture = cast.Eye->Render(640, 640);
            if (getenv("FLUSH")) glFlush();
            const double rendered = wall(), cpu2 = Now();
            for (int i = 0; i < wait; ++i) { cast.Run(1); usleep(16000); }
            const double waited = wall(), cpu3 = Now();
            texture->Read();
            std::printf("wait %d: render wall %.2f cpu %.2f, read wall %.2f cpu %.2f\n", wait, rendered - start, cpu2 - cpu, wall() - waited, Now() - cpu3);
            Assets::Destroy(texture);
        }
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
            if (Now() - t > 1) std::fprintf(stderr, "frame %d: %.2f\n", frame, Now() - t);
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
