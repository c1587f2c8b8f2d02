#include "avatar/AvatarDisplayer.h"
#include "avatar/AvatarElementStateService.h"
#include "avatar/AvatarManager.h"
#include "avatar/model/AvatarsModel.h"
#include "content/data/ContentModule.h"
#include "engine/draw/Display.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Scenes.h"
#include "framework/models/Store.h"

namespace game {

namespace {

/** The settings in the data file, or default ones. */
template <class T, FixedText File>
Task<std::shared_ptr<T>> LoadSettings(CancellationToken token) {
    if (DataFilePath<File>().empty()) co_return std::make_shared<T>();
    const auto loading = LoadDataFile<T, File>(token);
    co_await loading.End();
    const auto loaded = loading.Failed() ? nullptr : loading.Result();
    co_return loaded ? std::make_shared<T>(*loaded) : std::make_shared<T>();
}

/**
 * Draws once with every shader that avatars need: drivers finish a shader only then, and that takes long. Some do so
 * anew for pictures whose sides are no powers of two, as those of avatars are.
 */
void PrepareDrawing(const Material& sheet, const Material& paint, const Ref<Material>& light) {
    const Texture picture(Picture(3, 3, Color32()));
    // Like the real ones: as wide as a power of two, but not as high.
    Texture nowhere(2, 3);
    const Ref<Material> paints = Material::CopyOf(paint), near = Material::CopyOf(sheet), far = Material::CopyOf(sheet);
    paints->SetTexture("_PaintsTex", &nowhere);
    far->SetKeyword("SMALL", true);
    DrawList list;
    const auto add = [&](const DrawStyle& style, Color32 color) {
        list.AddQuad(style, {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)}, DrawList::WholeTexture, color);
    };
    add({&picture, {}, BlendMode::Replace}, {});
    add({&picture, {}, BlendMode::Atop}, {});
    add({&picture, light, BlendMode::Replace}, {});
    for (const Color32 color : {Color32(), Color32(255, 255, 254)}) {
        add({&picture, paints, BlendMode::Replace}, color);
        for (const auto& material : {near, far}) add({&picture, material}, color);
    }
    {
        Texture target(1, 1);
        const Renderer::Into into(target);
        Display::Get()->GetRenderer().Draw(list, View::OfPixels(1, 1));
    }
    for (const auto& material : {paints, near, far}) Assets::Destroy(material);
}

}  // namespace

/** Loads every skeleton, and lets avatars be displayed, those of the saved game in place of the content's. */
class AvatarManagerInitializer : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    /** The material that all avatars are drawn with. */
    Ref<Material> SourceMaterial;
    /** The material that gives avatars' pictures the colours of the paints. */
    Ref<Material> PaintMaterial;
    /** The material that makes a lamp's light on their outline. */
    Ref<Material> LightMaterial;
    /** The material's names of the paints, in the order in which drawings count them. */
    std::vector<std::string> Paints;
    Vec3 SpawnPosition{-300, 0, 0};

    Task<> Init(CancellationToken token) override;
    void Shutdown() override;

  private:
    std::shared_ptr<AvatarManager> avatars_;
    Ref<SceneObject> spawnObject_;
};
BOOST_DESCRIBE_STRUCT(AvatarManagerInitializer, (Component),
                      (SourceMaterial, PaintMaterial, LightMaterial, Paints, SpawnPosition))

REGISTER_COMPONENT(AvatarManagerInitializer)

Task<> AvatarManagerInitializer::Init(CancellationToken token) {
    LogLifeCycle(*this, "Init");
    const auto catalogue = Locator::Get<IDataManager>();
    const auto loadingRelationships = LoadSettings<AvatarRelationships, "AvatarRelationshipsFilePath">(token);
    const auto loadingRandomizer = LoadSettings<RandomizerConfig, "RandomizerConfigFilePath">(token);
    const auto loadingAnimations = LoadSettings<AvatarAnimationSettings, "AvatarAnimationSettingsFilePath">(token);
    const auto skeletons = std::make_shared<SkeletonDataService>(catalogue->GetByType<SpineAsset>(), SourceMaterial);
    co_await skeletons->PreloadAllSkeletonDataAssets(token);
    const auto relationships = co_await loadingRelationships;
    const auto randomizer = co_await loadingRandomizer;
    const auto animations = co_await loadingAnimations;
    if (token.IsCancelled()) co_return;

    PrepareDrawing(*SourceMaterial, *PaintMaterial, LightMaterial);
    spawnObject_ = SceneObject::Create("AvatarSpawnObject");
    Scenes::Keep(*spawnObject_);
    spawnObject_->SetPosition(SpawnPosition);
    const auto displayer = std::make_shared<AvatarDisplayer>(
        skeletons, spawnObject_,
        std::make_shared<const RuntimeAvatar::Settings>(RuntimeAvatar::Settings{
            {SourceMaterial, PaintMaterial, LightMaterial, Paints}, relationships, *animations}));
    avatars_ = std::make_shared<AvatarManager>(displayer);
    Model<AvatarsModel>().PutIntoCatalogue();

    Locator::Register(randomizer);
    Locator::Register<IAvatarElementStateService, AvatarElementStateService>();
    Locator::Register<IAvatarManager>(avatars_);
    Locator::Register<IAvatarDisplayer>(displayer);
    Locator::Register(relationships);
}

void AvatarManagerInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    if (!avatars_) return;
    std::exchange(avatars_, nullptr)->DestroyAllAvatars();
    if (spawnObject_) spawnObject_->Destroy();
    Locator::Unregister<RandomizerConfig>();
    Locator::Unregister<IAvatarElementStateService>();
    Locator::Unregister<IAvatarManager>();
    Locator::Unregister<IAvatarDisplayer>();
    Locator::Unregister<AvatarRelationships>();
}

}  // namespace game
