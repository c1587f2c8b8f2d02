// Draws people of the season in several moments between two moods, side by side: figures CONTENT OUT.png NAME...
#include <cstdio>

#include "engine/core/Files.h"
#include "engine/core/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Display.h"
#include "engine/scene/Engine.h"
#include "engine/skeletal/SkeletonRenderer.h"

using namespace engine;

namespace {

// Set once by main from the first argument, before anything below builds a path from it.
std::filesystem::path content;

json::value Records(const std::string& name) {
    const auto file = content / "data" / (name + ".json");
    return ParseJson(*ReadFile(file), file.string());
}

/** "trn:game:1:asset:characters:page" lies at characters/page.png. */
Ref<Texture> TextureOf(const json::value& trn) {
    // One picture serves every person and part that names it, so it is read and decoded once per
    // run.
    static std::map<std::string, Ref<Texture>> known;
    std::string path(trn.as_string());
    // The prefix is cut by its length, 17 characters, without being compared, so a name has to
    // begin with it.
    path.erase(0, std::string("trn:game:1:asset:").size());
    std::replace(path.begin(), path.end(), ':', '/');
    // Looking up a new path puts an empty entry in the map, and the reference lets the code below
    // fill it. If the picture is not found, the entry stays empty and the next request tries
    // again.
    auto& texture = known[path];
    if (!texture) {
        const auto file = ReadFile(content / (path + ".png"));
        if (!file) throw std::runtime_error("There is no picture " + path);
        texture = Assets::Add(std::make_unique<Texture>(Picture::Decode(*file, path)));
    }
    return texture;
}

// A person is two skeletons. The head's object is a child of the body's, so placing the body
// places both.
struct Person {
    SkeletonRenderer* Body;
    SkeletonRenderer* Head;
};

SkeletonRenderer* Make(const std::string& name, SceneObject* parent, const Ref<Material>& material) {
    const auto folder = content / "characters";
    const auto asset = SkeletonAsset::Make({name,
                                            *ReadFile(folder / (name + ".json")),
                                            *ReadFile(folder / "atlas.txt"),
                                            {TextureOf("trn:game:1:asset:characters:page")}},
                                           material);
    auto* const shown = SceneObject::Create(name, parent)->Add<SkeletonRenderer>();
    shown->Separators = {"face-split"};
    shown->SetAsset(asset);
    shown->Animations().DefaultMix = 0.3f;
    return shown;
}

// Builds one avatar from its records: first the textures of skin and paint go into a shared
// material, then both skeletons are made with it, then each gets a skin put together from the worn
// pieces. The record files are read on the first call, so content must be set by then.
Person MakePerson(const std::string& name) {
    static const json::value avatars = Records("avatars"), equipment = Records("equipment"),
                             types = Records("equipment-types"), paints = Records("texture-paints"),
                             skins = Records("skin-paints"), bodies = Records("body-types");
    const auto& avatar = avatars.at("trn:game:1:data:avatar:" + name);
    const auto material = Assets::Add(std::make_unique<Material>(Assets::Find<Shader>("avatar")));
    for (const auto& parameter : skins.at(avatar.at("SkinColorTRN").as_string()).at("TextureParameters").as_array()) {
        material->SetTexture(std::string(parameter.at("ParameterName").as_string()),
                             TextureOf(parameter.at("TextureTRN")));
    }
    // The body type brings a piece of its own, which comes first in the list, before the avatar's
    // equipment.
    std::vector<std::string> worn{
        std::string(bodies.at(avatar.at("BodyTypeTRN").as_string()).at("BodyTypeEquipmentTRN").as_string())};
    for (const auto& [slot, piece] : avatar.at("Equipments").as_object()) {
        worn.emplace_back(piece.at("EquipmentTRN").as_string());
        const auto& paint = piece.at("PaintTRN").as_string();
        // A piece without paint is still worn: it is already in the list and only adds no texture.
        if (paint.empty()) continue;
        material->SetTexture(std::string(paints.at(paint).at("MaterialPropertyName").as_string()),
                             TextureOf(paints.at(paint).at("TextureTRN")));
    }

    const bool broad = avatar.at("BodyTypeTRN").as_string().ends_with(":b");
    Person person{Make(broad ? "body-b" : "body-a", nullptr, material), nullptr};
    person.Head = Make("head", &person.Body->Object(), material);
    person.Head->Order = 1;
    auto* const follower = person.Head->Object().Add<BoneFollower>();
    follower->Skeleton = person.Body;
    follower->Bone = "head-link";

    // Each skeleton is offered the whole list of pieces, and places that it lacks are skipped
    // below.
    for (SkeletonRenderer* const part : {person.Body, person.Head}) {
        const auto& data = part->Skeleton().Data();
        const auto look = std::make_shared<skeleton::Skin>("look");
        for (const auto& trn : worn) {
            const auto& piece = equipment.at(trn);
            // The count runs on through all groups of a piece, because its sprites are one flat
            // list. With groups of two and three parts, the first takes sprites 0 and 1, the
            // second 2 to 4. If there are only four sprites, the last part gets none.
            size_t picture = 0;
            for (const auto& group : types.at(piece.at("TypeTRN").as_string()).at("EquipmentSkins").as_array()) {
                for (const auto& place : group.at("EquipmentParts").as_array()) {
                    const auto& sprites = piece.at("SpritesTRN").as_array();
                    if (picture >= sprites.size()) break;
                    // The count moves on before the slot is looked up, so a place that this
                    // skeleton lacks still uses up its sprite and the later ones stay matched.
                    const auto texture = TextureOf(sprites[picture++]);
                    const int slot = data.FindSlot(std::string_view(place.at("SpineSlot").as_string()));
                    const std::string key(place.at("SpineAttachment").as_string());
                    const auto skin = data.FindSkin(std::string_view(group.at("Skins").at(0).as_string()));
                    const auto original = slot < 0 || !skin ? nullptr : skin->Find(slot, key);
                    if (!original) continue;
                    // Each place needs its own main texture, while the skin and paint textures set
                    // above are carried over by the copy.
                    const auto own = Material::CopyOf(*material);
                    own->SetTexture("_MainTex", texture);
                    const auto region =
                        skeleton::WholeTexture(SkeletonAsset::Wrap(own), texture->Width(), texture->Height());
                    look->Set(slot, key, skeleton::WithPicture(*original, region, 0.01f));
                }
            }
        }
        // The skin goes on first, so that resetting the slots picks up its attachments.
        part->Skeleton().Wear(look);
        part->Skeleton().SetupSlots();
    }
    return person;
}

}  // namespace

int main(int count, char** arguments) try {
    // Four arguments are the least: the program itself, CONTENT, OUT.png and one name. The exit
    // code is 2 for wrong usage and 1 for an exception.
    if (count < 4) return std::fputs("Usage: figures CONTENT OUT.png NAME...\n", stderr), 2;
    content = arguments[1];
    SetDirectories({.Assets = "build/assets"});
    const int figures = count - 3;
    const auto display = Display::OpenHidden(300 * figures, 900);
    Screen::Set({300.0f * figures, 900});
    Engine engine(1.0 / 60);
    auto* const camera = SceneObject::Create("camera")->Add<Camera>();
    camera->Size = 5.4f;
    camera->Background = *Color::Parse("#6B4A9E");
    camera->Object().SetPosition({0, 5.1f, 0});
    std::vector<Person> people;
    for (int i = 0; i < figures; ++i) {
        people.push_back(MakePerson(arguments[3 + i]));
        // The row is centred on zero: two figures stand at -1.8 and 1.8, three at -3.6, 0 and 3.6.
        // The step fits a column of 300 pixels, since the camera's 2 * 5.4 = 10.8 units fill 900.
        people.back().Body->Object().SetPosition({(i - (figures - 1) / 2.0f) * 3.6f, 0, 0});
    }
    // Each one a little further on its way from neutral to happy and back.
    for (int frame = 0; frame < 240; ++frame) {
        for (int i = 0; i < figures; ++i) {
            // With four figures the shifts are 0, 60, 120 and 180 frames. The first turns happy at
            // frame 230 and is caught 10 frames into the change when the loop ends, the second at
            // frame 170. The third is happy at 110 and neutral again at 210. Frame 0 gives
            // everyone a mood to start from.
            const int moment = frame + i * 240 / figures;
            const char* const mood = moment == 330   ? "neutral"
                                     : moment == 230 ? "happy"
                                     : frame == 0    ? "neutral"
                                                     : nullptr;
            if (!mood) continue;
            people[i].Body->Play(std::string("body-") + mood + "-loop", true);
            people[i].Head->Play(std::string("head-") + mood + "-loop", true);
        }
        engine.RunFrame();
    }
    WriteFile(arguments[2], display->Capture().ToPng());
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
