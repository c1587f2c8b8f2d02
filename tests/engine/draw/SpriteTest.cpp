#include <filesystem>

#include "DrawingTest.h"
#include "engine/core/Files.h"
#include "engine/draw/SpriteRenderer.h"

using namespace engine;

using SpriteTest = DrawingTest;

TEST_F(SpriteTest, IsAPartOfATextureOrAllOfIt) {
    const auto folder = std::filesystem::temp_directory_path() / "engine-draw-sprites";
    SetDirectories({.Assets = folder});
    WriteFile(folder / "textures/icons.png", Picture(100, 50, Red).ToPng());
    WriteFile(folder / "sprites/star.json",
              R"({"texture": "icons", "area": [20, 10, 40, 20], "pivot": [0.5, 0], "border": [1, 2, 3, 4]})");
    WriteFile(folder / "templates/card.json",
              R"({"components": {"SpriteRenderer": {"Sprite": "star", "Color": "#FF000080", "Order": 3}}})");
    const auto star = Assets::Find<Sprite>("star"), icons = Assets::Find<Sprite>("icons");
    const auto* card = Instantiate<SpriteRenderer>(std::string("card"));
    SetDirectories({});
    std::filesystem::remove_all(folder);

    EXPECT_EQ(card->Sprite, star);
    EXPECT_EQ(card->Order, 3);
    EXPECT_EQ(card->Bounds(), star->Bounds());
    EXPECT_EQ(star->Bounds(), (Rect{{-0.2f, 0}, {0.2f, 0.2f}}));
    EXPECT_EQ(star->Uv(), (Rect{{0.2f, 0.6f}, {0.6f, 0.2f}}));
    EXPECT_EQ(star->Border.Top, 4);
    EXPECT_EQ(icons->Bounds(), (Rect{{-0.5f, -0.25f}, {0.5f, 0.25f}}));
    EXPECT_EQ(icons->Texture, star->Texture);
    EXPECT_FALSE(Assets::Find<Sprite>("absent"));
}
