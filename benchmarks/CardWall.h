#pragma once
#include "engine/data/Files.h"
#include "engine/draw/Color.h"
#include "engine/draw/Geometry.h"
#include "engine/draw/Texture.h"

// What two libraries draw to be compared: a phone's screen full of cards, each with a rounded frame, a
// picture that is scaled down, and a line of text.
struct CardWall {
  static constexpr int width = 1080, height = 1920, count = 50;
  static constexpr Color sky[] = {{0.17f, 0.13f, 0.38f}, {0.04f, 0.03f, 0.09f}};
  static constexpr Color back[] = {{0.42f, 0.3f, 1}, {0.15f, 0.08f, 0.48f}}, gold{1, 0.83f, 0.42f};
  static constexpr Rect frame{-6, -6, 212, 186}, picture{0, 0, 200, 174};
  static constexpr float radius = 14, border = 3, textSize = 30;
  static constexpr Vec2 textStart{8, 150};
  static constexpr const char* text = "Coral Reef 12";

  static std::string Font() { return (ProjectRoot() / "assets/fonts/Manrope-SemiBold.ttf").string(); }
  // A picture as wide as the screen is high, which turns under some of the cards.
  static constexpr Rect turning{-960, -960, 1920, 1920};
  static constexpr float turningOpacity = 0.4f, turn = 0.01f;
  static bool LiesOnIt(int card) { return card % 3 == 0; }

  static Vec2 PlaceOf(int card) {
    return {static_cast<float>(card % 5) * 212 + 16, static_cast<float>(card / 5) * 190 + 10};
  }

  CardWall() {
    for (int i = 0; i < count; i++) {
      TexturePtr texture = Texture::Create(300, 420);
      for (int p = 0; p < 300 * 420; p++) {
        texture->Pixels()[p] = 0xff000000 | static_cast<uint32_t>(p * (i + 1) * 2654435761u >> 8);
      }
      texture->Changed();
      pictures.push_back(texture);
    }
  }

  std::vector<TexturePtr> pictures;
};
