#pragma once
#include <string>

#include "engine/ui/Graphic.h"
#include "engine/ui/Sprites.h"

// A picture: a sprite by its path below assets/sprites, or any texture.
class Image : public Graphic, public LayoutSource {
 public:
  enum class Fill { Whole, Horizontal, Vertical, Quarter, Half, Round };
  // Where filling starts: a side, or a corner for quarters.
  enum class Origin { Left, Top, Right, Bottom, TopLeft, TopRight, BottomRight, BottomLeft };

  void SetSprite(const std::string& path);  // empty shows the plain colour
  const std::string& SpriteName() const { return spriteName; }
  void SetTexture(TexturePtr picture);  // its owner may write to it; null returns to the sprite
  Vec2 NaturalSize() const;

  float fillAmount = 1;
  Fill fill = Fill::Whole;
  Origin origin = Origin::Left;
  bool clockwise = true;
  bool preserveAspect = false;
  float pixelsWide =
      0;  // of a drawing, however large it is shown: soft lights need few. 0: as many as are shown
  // Corners of that size stay as they are while the rest stretches: left, top, right, bottom of the picture.
  std::array<float, 4> slice{};

  Length Wish(int axis) const override {
    return {.preferred = axis == 0 ? NaturalSize().x : NaturalSize().y};
  }
  void Draw(DrawContext& context) override;
  Rect DrawnArea() const override;
  Mask MaskShape(DrawContext& context) const override;
  void Bind(Binder& bind) override;

 private:
  const Sprite* FindSprite() const;
  TexturePtr TextureFor(const DrawContext& context, Vec2 size) const;
  Rect PictureRect() const;
  Rect FilledPart() const;
  void DrawSliced(DrawContext& context, const Paint& paint) const;
  void DrawRound(DrawContext& context, const Paint& paint, const Rect& rect) const;

  std::string spriteName;
  TexturePtr ownTexture;
  // The sprite as last drawn. While its size changes from frame to frame it is not made anew each time.
  mutable const Sprite* sprite = nullptr;
  mutable TexturePtr shown;
  mutable Vec2 shownPixels, wantedPixels;
};
