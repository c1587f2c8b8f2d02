#include <filesystem>

#include "DrawingTest.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/draw/Material.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct MaterialTest : DrawingTest {
    MaterialTest() {
        SetDirectories({.Assets = folder});
        SetConsole([this](const LogMessage& message) { messages.push_back(message.Text); });
        WriteFile(folder / "shaders/mix.json",
                  R"({"floats": {"_Amount": 0}, "textures": {"_Other": ""}, "keywords": ["SWAP"]})");
        WriteFile(folder / "shaders/mix.glsl", R"(vec4 Shade() {
            vec4 texel = mix(texture(_MainTex, uv), texture(_Other, uv), _Amount);
            #ifdef SWAP
            texel.rgb = texel.bgr;
            #endif
            return Tinted(texel);
        })");
    }
    ~MaterialTest() {
        SetDirectories({});
        SetConsole(nullptr);
        std::filesystem::remove_all(folder);
    }
    Color32 Show(const Ref<Material>& material, const Ref<Texture>& texture = {}) {
        DrawList list;
        Fill(list, 0, 0, 100, 100, White, {texture, material});
        return Draw(list).At(50, 50);
    }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "engine-draw-materials";
    std::vector<std::string> messages;
};

}  // namespace

TEST_F(MaterialTest, TellsTheShaderItsValues) {
    WriteFile(folder / "materials/card.json",
              R"({"shader": "mix", "floats": {"_Amount": 0.25}, "colors": {"_OverlayColor": "#0000FF80"}})");
    const auto card = Assets::Find<Material>("card");
    const auto red = Plain(Red);
    EXPECT_THAT(Show(card, red), IsNear(Color32(127, 32, 160), 1));

    card->SetColor("_OverlayColor", {0, 0, 0, 0});
    card->SetTexture("_Other", Plain(Blue));
    card->SetTexture("_MainTex", red);
    const auto copy = Material::CopyOf(*card);
    copy->SetFloat("_Amount", 1);
    copy->SetKeyword("SWAP", true);
    copy->SetFloat("_OfAnotherShader", 7);
    EXPECT_THAT(Show(card), IsNear(Color32(191, 0, 64), 1));
    EXPECT_EQ(Show(copy), Red);

    const auto plain = Assets::Add(std::make_unique<Material>());
    plain->CopyValues(*copy);
    plain->SetColor("_Color", {1, 1, 1, 0.5f});
    EXPECT_THAT(Show(plain), IsNear(Color32(255, 0, 0, 128), 1));
    EXPECT_EQ(plain->GetFloat("_OfAnotherShader"), 7);
    EXPECT_THAT(messages, ElementsAre());
}

TEST_F(MaterialTest, OfTheGameAreFine) {
    SetDirectories({});
    for (const auto& entry : std::filesystem::directory_iterator("assets/materials")) {
        Assets::Find<Material>(entry.path().stem().string());
    }
    EXPECT_THAT(messages, ElementsAre());

    // On avatars, greys take the paint whose row the vertex names.
    const auto avatar = Assets::Find<Material>("avatar-paint");
    Picture paints(256, 3, {});
    std::fill(&paints.At(0, 2), &paints.At(0, 2) + 256, Color32(200, 100, 0));
    avatar->SetTexture("_PaintsTex", Assets::Add(std::make_unique<Texture>(paints)));
    DrawList list;
    Fill(list, 0, 0, 50, 100, {255, 255, 253}, {Plain({90, 90, 90}), avatar});
    Fill(list, 50, 0, 100, 100, {255, 255, 253}, {Plain(Blue), avatar});
    const Picture picture = Draw(list);
    EXPECT_THAT(picture.At(20, 50), IsNear(Color32(200, 100, 0), 1));
    EXPECT_THAT(picture.At(70, 50), IsNear(Blue, 1));
}

TEST_F(MaterialTest, ShowsMistakes) {
    const Color32 magenta(255, 0, 255);
    WriteFile(folder / "shaders/typo.glsl", "vec4 Shade() {\n    return vec5(1);\n}\n");
    const struct {
        const char *Material, *Message;
    } cases[] = {
        {R"({"shader": "typo"})", "shaders/typo.glsl:2: "},
        {R"({"shader": "absent"})", "materials/wrong.json: Shader: there is no shader \"absent\""},
        {R"({"shader": "mix", "floats": {"_Amuont": 1}})", "wrong.json: Floats._Amuont: "},
        {R"({"shader": "mix", "keywords": ["SWOP"]})", "\"SWOP\""},
        {R"({"colours": {}})", "\"colours\""},
        {R"({"textures": {"_MainTex": "absent"}})", "Textures._MainTex: "},
        {R"({"blend": )", "wrong.json"},
    };
    for (const auto& [content, message] : cases) {
        SCOPED_TRACE(content);
        messages.clear();
        WriteFile(folder / "materials/wrong.json", content);
        const auto material = Assets::Find<Material>("wrong");
        EXPECT_EQ(Show(material), magenta);
        EXPECT_EQ(Show(material), magenta);
        EXPECT_THAT(messages, ElementsAre(HasSubstr(message)));
        Assets::Destroy(material);
    }
}

TEST_F(MaterialTest, ProcessesTextures) {
    const auto swap = Assets::Add(std::make_unique<Material>(Assets::Find<Shader>("mix")));
    swap->SetKeyword("SWAP", true);
    Picture picture(4, 2, {200, 100, 0, 100});
    picture.At(0, 0) = Red;
    const auto result = Display::Get()->GetRenderer().Process(Texture(picture), *swap, {.Mipmaps = true});
    const Picture processed = result->Read();
    ASSERT_EQ(processed.Width(), 4);
    EXPECT_EQ(processed.At(0, 0), Blue);
    EXPECT_THAT(processed.At(3, 1), IsNear(Color32(0, 100, 200, 100), 2));
}
