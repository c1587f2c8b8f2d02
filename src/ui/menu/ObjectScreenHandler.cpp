#include "ui/menu/ObjectScreenHandler.h"

#include "engine/core/Files.h"
#include "engine/scene/Template.h"

namespace game {

static constexpr auto CHANNEL = "Screen";

ScreenDatabase ScreenDatabase::Load(const std::string& path) {
    const auto file = GetDirectories().Assets / (path + ".json");
    const auto text = ReadFile(file);
    if (!text) throw FileError("There is no screen database " + file.string());
    return FromJsonText<ScreenDatabase>(*text, file.string());
}

Ref<IScreen> ObjectScreenHandler::GetScreen(const std::string& id, SceneObject& parent) {
    const std::string* const name = database_.screens.Find(id);
    const auto source = name ? Assets::Find<Template>(*name) : nullptr;
    if (!source) {
        Debug::LogError("There is no template for the screen " + id, CHANNEL);
        return {};
    }
    SceneObject* const instance = Instantiate(source, &parent);
    IScreen* const screen = instance->Get<IScreen>();
    if (!screen) {
        Debug::LogError("No component is an IScreen on the template of the screen " + id, CHANNEL);
        instance->Destroy();
        return {};
    }
    instances_.Set(id, instance);
    return screen;
}

void ObjectScreenHandler::DisposeScreen(const std::string& id) {
    const Ref<SceneObject>* const found = instances_.Find(id);
    if (!found) {
        return Debug::LogWarning("Unable to dispose the screen instance with the id " + id, CHANNEL);
    }
    const Ref<SceneObject> instance = *found;
    instances_.Remove(id);
    if (instance) instance->Destroy();
}

}  // namespace game
