// What people cost: each line beside the plain copying of the same vertices, or in milliseconds and megabytes.
#include <benchmark/benchmark.h>

#include <chrono>
#include <ctime>
#include <thread>

#include "../Cast.h"
#include "avatar/model/Avatar.h"
#include "avatar/photos/IAvatarScreenshotService.h"
#include "content/assets/IAssetManager.h"
#include "engine/skeletal/SkeletonRenderer.h"
#include "skeleton/DrawList.h"

using namespace game;

namespace {

/** There can only be one. It has to go before the program's own objects. */
std::unique_ptr<Cast> cast;

Cast& Stage(double clockStep = 1.0 / 60) {
    static double step = -1;
    if (std::exchange(step, clockStep) != clockStep) {
        cast = nullptr;
        cast = std::make_unique<Cast>(360, 640, clockStep, std::vector<std::string_view>{"AvatarScreenshots"});
    }
    return *cast;
}

const char* const names[] = {"player", "robin", "mira", "tomas", "jun", "oksana", "rafael", "zola"};

std::vector<SkeletonRenderer*> PartsOf(IRuntimeAvatar& avatar) {
    return avatar.AvatarSceneObject()->GetAllInChildren<SkeletonRenderer>();
}

Ref<Texture> SheetOf(IRuntimeAvatar& avatar) {
    for (SkeletonRenderer* const part : PartsOf(avatar)) {
        const auto& skin = part->Skeleton().WornSkin();
        for (int slot = 0; slot < skin->SlotCount(); ++slot) {
            for (const auto& entry : skin->Entries(slot)) {
                if (const auto material = entry.Attachment->Material()) {
                    return SkeletonAsset::Unwrap(material.get())->GetTexture("_MainTex");
                }
            }
        }
    }
    return {};
}

/** Animation and triangles of a dressed person, as in every frame. */
void MoveAndDraw(benchmark::State& state) {
    Cast& cast = Stage();
    const auto avatar = cast.Show("tomas");
    avatar->ChangeAnimation("happy", PlaybackParameters(true, true)).Forget();
    cast.Run(60);
    const auto parts = PartsOf(*avatar);
    DrawList list;
    for (auto _ : state) {
        list.Clear();
        for (SkeletonRenderer* const part : parts) {
            part->OnUpdate();
            part->Draw(list, {});
        }
    }
}
BENCHMARK(MoveAndDraw)->Unit(benchmark::kMicrosecond);

void CopyTheSameVertices(benchmark::State& state) {
    std::vector<skeleton::Vertex> from;
    for (SkeletonRenderer* const part : PartsOf(*Stage().Show("tomas"))) {
        skeleton::DrawList triangles;
        triangles.Fill(part->Skeleton());
        from.insert(from.end(), triangles.Vertices.begin(), triangles.Vertices.end());
    }
    std::vector<skeleton::Vertex> to(from.size());
    for (auto _ : state) {
        std::copy(from.begin(), from.end(), to.begin());
        benchmark::DoNotOptimize(to.data());
        benchmark::ClobberMemory();
    }
    state.counters["vertices"] = static_cast<double>(from.size());
}
BENCHMARK(CopyTheSameVertices)->Unit(benchmark::kMicrosecond);

/** From an avatar's record to its first picture, with the textures in memory. */
void FromRecordToFirstPicture(benchmark::State& state) {
    Cast& cast = Stage();
    const auto assets = Locator::Get<IAssetManager>();
    cast.Wait(assets->LoadAssets<Texture>([] {
        Texts pictures;
        for (const auto& [trn, piece] : Locator::Get<IDataManager>()->GetByType<Equipment>()) {
            pictures.insert(pictures.end(), piece->SpritesTRN.begin(), piece->SpritesTRN.end());
        }
        return pictures;
    }()));
    for (auto _ : state) {
        cast.Show("rafael");
        cast.Run(1);
        state.PauseTiming();
        cast.Avatars->DestroyAvatar(Cast::TRN("rafael"));
        cast.Run(1);
        state.ResumeTiming();
    }
}
BENCHMARK(FromRecordToFirstPicture)->Unit(benchmark::kMillisecond);

/** How long a change takes until it is seen, at 60 frames a second, and how many frames took longer than 33 ms. */
void Change(benchmark::State& state, void (*change)(IRuntimeAvatar& avatar, size_t turn, Task<>& task)) {
    Cast& cast = Stage();
    const auto avatar = cast.Show("robin");
    cast.Run(1);
    double seen = 0;
    size_t turn = 0, frames = 0, late = 0;
    for (auto _ : state) {
        Task<> changing;
        change(*avatar, turn++, changing);
        double taken = 0;
        while (!changing.IsDone()) {
            const auto start = std::chrono::steady_clock::now();
            cast.Run(1);
            ++frames;
            const double frame =
                std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
            late += frame > 33;
            const double rest = 1000.0 / 60 - frame;
            if (rest > 0) std::this_thread::sleep_for(std::chrono::duration<double, std::milli>(rest));
            taken += std::max(frame, 1000.0 / 60);
        }
        seen += taken;
    }
    state.counters["% late"] = 100.0 * static_cast<double>(late) / static_cast<double>(frames);
    state.counters["frames"] = static_cast<double>(frames) / static_cast<double>(turn);
    state.counters["ms until seen"] = seen / static_cast<double>(turn);
}

template <class Record>
std::shared_ptr<const Record> RecordOf(const std::string& name) {
    return Locator::Get<IDataManager>()->GetByTRN<Record>("trn:game:1:data:" + name);
}

BENCHMARK_CAPTURE(Change, garment, [](IRuntimeAvatar& avatar, size_t turn, Task<>& task) {
    task = avatar.Equip(RecordOf<Equipment>(turn % 2 ? "equipment:top-jumper" : "equipment:top-hoodie"), {});
})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Change, colour, [](IRuntimeAvatar& avatar, size_t turn, Task<>& task) {
    task = avatar.PaintSlot(RecordOf<TexturePaint>(turn % 2 ? "texturepaint:top-red" : "texturepaint:top-mint"),
                            RecordOf<EquipmentSlot>("equipmentslot:top"), {});
})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Change, skin, [](IRuntimeAvatar& avatar, size_t turn, Task<>& task) {
    task = avatar.PaintSkin(RecordOf<TexturesFloatParametersPaint>(turn % 2 ? "texturesfloatparameterspaint:skin-fair"
                                                                            : "texturesfloatparameterspaint:skin-deep"),
                            {}, false);
})->Unit(benchmark::kMillisecond);

void Textures(benchmark::State& state) {
    double bytes = 0;
    for (const char* const name : names) {
        const Ref<Texture> sheet = SheetOf(*Stage().Show(name));
        bytes += 4.0 * sheet->Width() * sheet->Height();
    }
    for (auto _ : state) {
    }
    state.counters["MB for 8 people"] = bytes / 1e6;
}
BENCHMARK(Textures);

/** The longest frame while 16 pictures are taken, encoded and written, at the real clock; the main thread's part. */
void Photographs(benchmark::State& state) {
    Cast& cast = Stage(0);
    const auto photos = Locator::Get<IAvatarScreenshotService>();
    const Avatar avatar = *Locator::Get<IDataManager>()->GetByTRN<Avatar>(Cast::TRN("oksana"));
    const auto now = [] {
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
    };
    double longest = 0;
    size_t taken = 0;
    for (auto _ : state) {
        cast.Run(1);
        const auto emotes = photos->TakeAndSaveEmoteScreenshots(avatar, "Default", false, {});
        const auto outfits = photos->TakeAndSaveAllAvatarScreenshots(avatar, {});
        while (!emotes.IsDone() || !outfits.IsDone()) {
            const double start = now();
            cast.Run(1);
            longest = std::max(longest, now() - start);
        }
        taken = emotes.Result().size() + outfits.Result().size();
    }
    state.counters["pictures"] = static_cast<double>(taken);
    state.counters["longest frame in ms"] = longest;
}
BENCHMARK(Photographs)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace

int main(int count, char** arguments) {
    benchmark::Initialize(&count, arguments);
    benchmark::RunSpecifiedBenchmarks();
    cast = nullptr;
}
