/*
 * Brings the avatar's record onto its two renderers, body and head. Refresh raises wanted_, and a
 * single running Follow loads pictures, prepares and paints a draft on the sheet, and puts the
 * finished skins on in one go. As the record can change during any wait, Follow compares its
 * target with wanted_ afterwards and starts over when they differ. Clear and Shutdown use the same
 * counters to make a running pass give up, and TryAgain asks for further passes while pictures are
 * missing.
 */
#include "avatar/look/AvatarLook.h"

#include <algorithm>

#include "avatar/look/Loans.h"
#include "avatar/model/AvatarExtensions.h"
#include "content/assets/LaterTries.h"
#include "content/data/DataManager.h"
#include "engine/core/Time.h"
#include "engine/draw/Display.h"
#include "engine/draw/Renderer.h"
#include "framework/Debug.h"

namespace game {

namespace {

/** The picture after the program has worked on it; none, with a warning in the log, when there is no such program. */
std::shared_ptr<const Texture> Process(const Texture& picture, const TexturePreProcessParameters& parameters,
                                       const Loans::Textures& textures) {
    const Ref<Shader> program = Assets::Find<Shader>(parameters.ComputeShaderIdentifier);
    if (!program) {
        Debug::LogWarning("Program for preprocessing '" + parameters.ComputeShaderIdentifier +
                              "' not found, using texture without changes.",
                          "AvatarPainting");
        // Null tells the sheet's input that there is no processed version; Follow still passes the
        // plain picture beside it.
        return nullptr;
    }
    Material material(program);
    // The textures must already be in the map: Follow borrows those named by PreProcess together
    // with the picture itself.
    for (const auto& [name, trn] : parameters.Textures) material.SetTexture(name, textures.at(trn));
    return Display::Get()->GetRenderer().Process(picture, material);
}

/**
 * Whether to go on in the next frame. Drivers may compile a program when it first draws, which takes as long as a frame
 * has.
 */
bool IsFrameFull() {
    constexpr double most = 0.008;
    // The limit is 8 ms: at 9 ms into the frame the work waits, at 5 ms it goes on. Stepped time
    // never asks for a wait.
    return !Time::IsStepped() && Time::SinceFrame() > most;
}

}  // namespace

AvatarLook::AvatarLook(const Avatar& avatar, std::shared_ptr<const BodyType> bodyType, Ref<AvatarRenderer> body,
                       Ref<AvatarRenderer> head, const Settings& settings)
    : avatar_(avatar),
      bodyType_(std::move(bodyType)),
      parts_{std::move(body), std::move(head)},
      material_(Material::CopyOf(*settings.SourceMaterial)),
      paintMaterial_(Material::CopyOf(*settings.PaintMaterial)),
      lightMaterial_(settings.LightMaterial),
      paints_(settings.PaintNames) {
    material_->Name = avatar.TRN + "-baseMaterial";
    for (const auto& part : parts_) part->Material = material_;
    parts_[0]->DrawWith(parts_[1]);
    Clear();
    losing_ = Display::MemoryLost().Subscribe([this] {
        // Clear makes a running pass stale before Refresh asks for a new one, so that nothing from
        // before the loss is put on.
        if (!sheet_.IsForgotten()) return;
        Clear();
        Refresh().Forget();
    });
}

AvatarLook::~AvatarLook() {
    // Only the two copies made in the constructor are destroyed; lightMaterial_ is the one from
    // the settings and not ours.
    Assets::Destroy(material_);
    Assets::Destroy(paintMaterial_);
}

Task<> AvatarLook::Refresh() {
    ++wanted_;
    // One Follow at a time. A call during its work only raises wanted_, say from 4 to 5; the pass
    // for 4 is then dropped, the loop goes on with 5, and both callers wait for the same task.
    if (following_.IsDone()) following_ = Follow();
    return following_;
}

Task<> AvatarLook::Follow() {
    while (!isOver_ && shown_ != wanted_) {
        const int64_t target = wanted_;
        const Avatar seen = AvatarExtensions::AsSeen(avatar_);
        SkeletonLook looks[] = {SkeletonLook::Of(seen, AvatarPart::Body, parts_[0]->GetAsset()->Data()),
                                SkeletonLook::Of(seen, AvatarPart::Head, parts_[1]->GetAsset()->Data())};
        PaintValues values = PaintValues::Of(PaintsOf(seen, *bodyType_));

        std::set<std::string> pictureTRNs, paintTRNs;
        // Keyed by picture, so that one shared by several parts is prepared once. The pointers
        // lead into looks, whose parts must not be added to or removed during this pass.
        std::map<std::string, const WornPart*> lacking;
        for (auto& look : looks) {
            Paint(look, values);
            for (const WornPart& part : look.Parts) {
                if (!sheet_.Lacks(part)) continue;
                lacking.emplace(AvatarSheet::PictureOf(part), &part);
                pictureTRNs.insert(part.PictureTRN);
                if (!part.PreProcess) continue;
                for (const auto& texture : part.PreProcess->Textures) pictureTRNs.insert(texture.TextureTRN);
            }
        }
        for (const auto& [name, trn] : values.Textures) paintTRNs.insert(trn);
        // Both are locals of the pass and so outlast the painting and Finish below.
        Loans pictureLoans, paintLoans;
        const auto loadingPictures = pictureLoans.Borrow(pictureTRNs), loadingPaints = paintLoans.Borrow(paintTRNs);
        const Loans::Textures pictures = co_await loadingPictures, paints = co_await loadingPaints;
        // Needed after each wait here: Shutdown may have been called or a renderer destroyed
        // meanwhile. That ends the work, while a changed record only starts it over.
        if (isOver_ || !parts_[0] || !parts_[1]) co_return;
        if (target != wanted_) continue;

        // Built anew in each pass, so that pictures which have arrived drop out. The old set is
        // still needed below, to log an error only for those not missing before.
        std::set<std::string> missing;
        for (const auto* const loaded : {&pictures, &paints}) {
            for (const auto& [trn, picture] : *loaded) {
                if (picture) continue;
                missing.insert(trn);
                if (missing_.contains(trn)) continue;
                Debug::LogError("There is no picture " + trn + " for " + avatar_.TRN, "AvatarEquipment");
            }
        }
        missing_ = std::move(missing);
        // Missing textures are left out of the values, so that parts without their colours are painted again later.
        for (const auto& [name, trn] : OrderedMap(values.Textures)) {
            // The loop walks a copy, because Remove changes the map itself.
            if (missing_.contains(trn)) values.Textures.Remove(name);
        }
        for (auto& look : looks) Paint(look, values);

        // Counts the pictures that are there now. If 7 were there at the start and 6 are later,
        // one was unloaded during a wait.
        const auto countThose = [&] {
            const auto isThere = [](const auto& entry) { return bool(entry.second); };
            return std::count_if(pictures.begin(), pictures.end(), isThere) +
                   std::count_if(paints.begin(), paints.end(), isThere);
        };
        // The draft is stale when the record has changed, a picture was unloaded, or the GPU has lost what was painted.
        const auto isStale = [this, target, countThose, count = countThose(), display = Display::Number()] {
            return target != wanted_ || countThose() != count || Display::Number() != display;
        };
        AvatarSheet::Pictures prepared;
        for (const auto& [name, part] : lacking) {
            if (part->PreProcess && IsFrameFull()) co_await WaitFrame();
            if (isOver_ || !parts_[0] || !parts_[1]) co_return;
            // This leaves only the inner loop; the check behind it starts the pass over.
            if (isStale()) break;
            const Ref<Texture> picture = pictures.at(part->PictureTRN);
            if (!picture) continue;
            prepared[name] = {picture, part->PreProcess ? Process(*picture, *part->PreProcess, pictures) : nullptr};
        }
        if (isStale()) continue;
        const auto draft =
            co_await sheet_.Prepare({std::begin(looks), std::end(looks)}, std::move(prepared), material_);
        if (isOver_ || !parts_[0] || !parts_[1]) co_return;
        if (isStale()) continue;
        paints_.Apply(values, paints, paintMaterial_);
        if (IsFrameFull()) co_await WaitFrame();
        if (isOver_ || !parts_[0] || !parts_[1]) co_return;
        if (isStale()) continue;
        // False before the first Wear, since Clear sets the tint's alpha to 0 and Wear sets it to
        // 1.
        const bool isSeen = parts_[0]->Skeleton().Tint.A > 0 && parts_[0]->Object().IsActive();
        // Paint is called once a frame until it reports that it is done, and the draft is given up
        // if it goes stale in between.
        while (!AvatarSheet::Paint(*draft, paintMaterial_, lightMaterial_, isSeen)) {
            co_await WaitFrame();
            if (isOver_ || !parts_[0] || !parts_[1]) co_return;
            if (isStale()) break;
        }
        if (isStale()) continue;
        // Nothing waits between the last check and here, so the target is still the newest. Until
        // this line the renderers keep their former skins.
        Wear(sheet_.Finish(*draft, material_));
        shown_ = target;
    }
    // TryAgain calls Refresh itself and so comes back here; as it is not done then, no second one
    // is started.
    if (!isOver_ && !missing_.empty() && tryingAgain_.IsDone()) tryingAgain_ = TryAgain();
}

Task<> AvatarLook::TryAgain() {
    for (LaterTries tries; !missing_.empty();) {
        co_await tries.Next(missing_);
        // Asked again because another Refresh or a Clear may have emptied the set during the wait.
        if (!missing_.empty()) co_await Refresh();
    }
}

void AvatarLook::Paint(SkeletonLook& look, const PaintValues& values) const {
    for (WornPart& part : look.Parts) {
        // The Light colour of the slot in the setup pose decides which row of paints the part
        // gets.
        part.PaintRow = paints_.RowOf(look.Data->Setup.Colors[part.Slot].Light);
        part.Paint = paints_.Describe(part.PaintRow, values);
    }
}

void AvatarLook::Wear(const std::vector<std::shared_ptr<skeleton::Skin>>& skins) {
    for (size_t i = 0; i < skins.size(); ++i) {
        skeleton::Skeleton& pose = parts_[i]->Skeleton();
        pose.Wear(skins[i]);
        pose.SetupSlots();
        // The animations' own attachments count more than those of the setup pose.
        parts_[i]->Animations().Apply(pose);
        pose.Update();
        pose.Tint.A = 1;
    }
}

void AvatarLook::Clear() {
    // Both counters move to a new number: with 4 shown and 5 wanted, both become 6. A pass for 5
    // is then stale, and its loop ends because nothing is left to do.
    shown_ = ++wanted_;
    missing_.clear();
    for (const auto& part : parts_) {
        if (!part) continue;
        part->Skeleton().Tint.A = 0;
        part->Skeleton().Wear(nullptr);
        part->Skeleton().SetupSlots();
    }
    sheet_.Clear();
    paints_.Clear();
}

void AvatarLook::Shutdown() {
    // Set before Clear, and for good: a later Refresh starts a Follow that leaves its loop at
    // once.
    isOver_ = true;
    Clear();
}

void PreparePatterns() {
    // Nobody else keeps them.
    static std::map<std::string, Ref<Shader>> programs;
    // Stands in for all textures of a program and must outlive the calls of Process. Only the
    // drawing counts, the result is thrown away.
    Texture cloth(Picture(4, 4, Color32()));
    for (const auto& [trn, paint] : Locator::Get<IDataManager>()->GetByType<FloatParametersPaint>()) {
        for (const auto& work : paint->PreProcessParameters) {
            Ref<Shader>& program = programs[work.ComputeShaderIdentifier];
            // One drawing per program is enough, however many paints share it. A program not found
            // stays empty and is looked for again.
            if (program) continue;
            program = Assets::Find<Shader>(work.ComputeShaderIdentifier);
            if (!program) continue;
            Loans::Textures textures;
            for (const auto& texture : work.Textures) textures[texture.TextureTRN] = &cloth;
            Process(Texture(Picture(9, 9, Color32())), work, textures);
        }
    }
}

}  // namespace game
