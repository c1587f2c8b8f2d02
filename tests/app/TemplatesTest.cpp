#include <gmock/gmock.h>

#include <regex>
#include <set>

#include "app/App.h"
#include "engine/core/Files.h"
#include "engine/scene/Builder.h"
#include "engine/scene/World.h"

using namespace game;

namespace {

/** Every component, field and reference of whatever an editor would hold exists. No hook of it runs. */
TEST(TemplatesTest, EverythingInTheAssetsCanBeMade) {
    const auto data = std::filesystem::temp_directory_path() / ("templates-" + std::to_string(getpid()));
    App app({.Headless = true, .Stepped = true, .Width = 100, .Height = 100, .Data = data});
    // Views may look for services as soon as they are made.
    for (int frame = 0; frame < 600; ++frame) app.RunFrame();
    SceneObject* const nowhere = SceneObject::Create("Nowhere");
    nowhere->SetActive(false);
    const auto assets = GetDirectories().Assets;
    std::set<std::string> used;
    for (const auto& file : std::filesystem::recursive_directory_iterator(assets)) {
        if (file.path().extension() != ".json") continue;
        const std::string text = *ReadFile(file.path());
        static const std::regex use(R"re("template"\s*:\s*"([^"]*)")re");
        for (std::sregex_iterator found(text.begin(), text.end(), use), end; found != end; ++found) {
            used.insert((*found)[1]);
        }
    }
    int count = 0;
    const auto check = [&](const char* folder, const std::function<void(const std::filesystem::path&)>& make) {
        for (const auto& file : std::filesystem::recursive_directory_iterator(assets / folder)) {
            if (file.path().extension() != ".json") continue;
            ++count;
            try {
                make(file.path());
            } catch (const std::exception& error) {
                // A part may refer to its neighbours in what it is made for, where it is checked too.
                const bool isPart = std::string(error.what()).find("found \"../") != std::string::npos &&
                                    used.contains(file.path().lexically_relative(assets / folder).replace_extension());
                EXPECT_TRUE(isPart) << file.path() << ": " << error.what();
            }
        }
    };
    check("templates", [&](const std::filesystem::path& file) {
        Instantiate(file.lexically_relative(assets / "templates").replace_extension().string(), nowhere);
    });
    check("scenes", [](const std::filesystem::path& file) {
        auto nodes = FromJson<std::vector<json::value>>(ParseJson(*ReadFile(file), file.string()).at("objects"));
        for (json::value& node : nodes) node = PrepareNode(std::move(node));
        auto roots = Builder::Build(nodes);
        World::Get().DestroyAll(roots);
    });
    EXPECT_GT(count, 20);
    std::filesystem::remove_all(data);
}

}  // namespace
