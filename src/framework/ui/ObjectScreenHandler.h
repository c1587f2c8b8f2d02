#pragma once

#include "framework/ui/ScreenManager.h"

namespace game {

/** Which template stands behind each screen id; one file for each orientation: assets/screens. */
struct ScreenDatabase {
    OrderedMap<std::string, std::string> screens;

    /** Throws with the file's name when it is missing or damaged. */
    static ScreenDatabase Load(const std::string& path);
};
BOOST_DESCRIBE_STRUCT(ScreenDatabase, (), (screens))

/** Makes screens of templates that have an IScreen on their root. */
class ObjectScreenHandler : public IScreenHandler {
  public:
    explicit ObjectScreenHandler(ScreenDatabase database) : database_(std::move(database)) {}
    /**
     * Uses other templates from now on, as when the screen turns. Open screens take the new form and keep all else.
     * Only a screen whose new template has another view stays as it is, with what stands on it: whoever opened it has
     * to open it again.
     */
    void Use(ScreenDatabase database);

    void DisposeScreen(const std::string& id) override;
    Ref<IScreen> GetScreen(const std::string& id, SceneObject& parent) override;

  private:
    ScreenDatabase database_;
    OrderedMap<std::string, Ref<SceneObject>> instances_;
};

}  // namespace game
