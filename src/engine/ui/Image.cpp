/*
 * Draws a sprite or a texture of its own as a plain quad, a level or round fill, or nine slices.
 * Draw gets the place from PictureRect and the picture from TextureFor, then picks the shape;
 * NaturalSize serves both the layout and the aspect ratio. The sprite is looked up when first
 * needed and its texture kept between frames, in mutable fields because const methods such as
 * MaskShape load it too. A texture of its own goes before the sprite.
 */
#include "engine/ui/Image.h"

#include <numbers>

#include "engine/core/World.h"
#include "engine/ui/RadialFill.h"
#include "engine/ui/StandIn.h"

void Image::SetSprite(const std::string& path) {
  if (path == spriteName) return;
  spriteName = path;
  // Both belong to the old path: FindSprite looks up the new one only while `sprite` is null.
  sprite = nullptr;
  shown = nullptr;
  object().MarkLayout();
}

void Image::SetTexture(TexturePtr picture) {
  ownTexture = std::move(picture);
  object().MarkLayout();
}

void Image::Bind(Binder& bind) {
  Graphic::Bind(bind);
  // Bound through a copy, so that SetSprite can compare the paths. Written straight into
  // `spriteName`, a new path would look unchanged and the old picture would stay.
  std::string path = spriteName;
  bind.Value("src", path);
  SetSprite(path);
  bind.Value("fillAmount", fillAmount).Value("clockwise", clockwise).Value("preserveAspect", preserveAspect);
  bind.Value("pixelsWide", pixelsWide);
  bind.Choice("fill", fill, {"whole", "horizontal", "vertical", "quarter", "half", "round"});
  bind.Choice("fillOrigin", origin,
              {"left", "top", "right", "bottom", "topLeft", "topRight", "bottomRight", "bottomLeft"});
  // One number goes for all four sides; with none, `slice` keeps its values.
  std::vector<float> sides;
  bind.Value("slice", sides);
  if (sides.size() == 1) slice.fill(sides[0]);
  if (sides.size() == 4) std::copy(sides.begin(), sides.end(), slice.begin());
  if (!sides.empty() && sides.size() != 1 && sides.size() != 4)
    throw std::runtime_error("slice takes 1 or 4 numbers");
}

const Sprite* Image::FindSprite() const {
  if (!sprite && !spriteName.empty()) sprite = world().Get<Sprites>().Find(spriteName);
  return sprite;
}

Vec2 Image::NaturalSize() const {
  if (ownTexture) return {static_cast<float>(ownTexture->Width()), static_cast<float>(ownTexture->Height())};
  const Sprite* found = FindSprite();
  return found ? found->size : Vec2{};
}

Rect Image::PictureRect() const {
  const Rect rect = DrawRect();
  const Vec2 natural = preserveAspect ? NaturalSize() : Vec2{};
  if (natural.x <= 0 || natural.y <= 0) return rect;
  // The smaller ratio makes the whole picture fit: 50 by 50 in a rectangle of 200 by 100 grows by
  // 2, not 4, and leaves 50 free on the left and right.
  const Vec2 size = natural * std::min(rect.width / natural.x, rect.height / natural.y);
  return {rect.Center().x - size.x / 2, rect.Center().y - size.y / 2, size.x, size.y};
}

TexturePtr Image::TextureFor(const DrawContext& context, Vec2 size) const {
  if (ownTexture) return ownTexture;
  const Sprite* found = FindSprite();
  if (!found) return nullptr;
  // A fixed `pixelsWide` keeps the proportions: 64 for a size of 256 by 128 gives 64 by 32.
  const Vec2 wanted = size * (pixelsWide > 0 ? pixelsWide / size.x : context.pixels);
  // A vector sprite rests when two draws in a row want the same size. Until then the old texture
  // is stretched: one made 100 wide still serves at 140, is made anew at 160, and is made at
  // exactly 140 once that size rests.
  const bool resting = wanted == wantedPixels || context.still || !found->isVector;
  const bool blurred = !shown || wanted.x > shownPixels.x * 1.5f || wanted.y > shownPixels.y * 1.5f;
  // A still picture may have another scale, and must not upset the comparison between frames.
  if (!context.still) wantedPixels = wanted;
  if (blurred || (resting && wanted != shownPixels)) {
    shown = world().Get<Sprites>().Load(*found, wanted);
    shownPixels = wanted;
  }
  return shown;
}

// What a level fill leaves of the picture, from 0 to 1 each way.
Rect Image::FilledPart() const {
  const float part = std::clamp(fillAmount, 0.0f, 1.0f);
  // Places run from the top left, so filling from the right or bottom moves the start: 0.3 from
  // the bottom gives y 0.7 and height 0.3. Any origin but Right counts as left, any but Top as
  // bottom.
  if (fill == Fill::Horizontal) return {origin == Origin::Right ? 1 - part : 0, 0, part, 1};
  if (fill == Fill::Vertical) return {0, origin == Origin::Top ? 0 : 1 - part, 1, part};
  return {0, 0, 1, 1};
}

Rect Image::DrawnArea() const {
  const Rect rect = PictureRect(), part = FilledPart();
  return {rect.x + part.x * rect.width, rect.y + part.y * rect.height, rect.width * part.width,
          rect.height * part.height};
}

void Image::Draw(DrawContext& context) {
  const Rect rect = PictureRect();
  if (rect.Empty() || (fill != Fill::Whole && fillAmount <= 0)) return;
  const bool sliced = slice != std::array<float, 4>{};
  // Sliced corners keep their natural size, so the texture is asked for at that size and not at
  // the stretched one.
  const TexturePtr texture = TextureFor(context, sliced ? NaturalSize() : rect.Size());
  // Without a sprite there is nothing to stand in for: the paint goes on with no texture and the
  // quad shows the plain colour.
  if (!texture && sprite) return DrawStandIn(context, rect, sprite->name);
  const Paint paint = MakePaint(context, texture);
  if (sliced) return DrawSliced(context, paint);
  const float part = fill == Fill::Whole ? 1 : std::clamp(fillAmount, 0.0f, 1.0f);
  // Relies on the order of Fill, where the round kinds come last. A full one needs no mesh and is
  // drawn as a quad.
  if (fill >= Fill::Quarter && part < 1) return DrawRound(context, paint, rect);

  // The same part cuts both the place and the picture, so a level fill uncovers the picture
  // instead of squeezing it.
  Quad quad{.rect = DrawnArea(), .uv = FilledPart()};
  quad.SetColor(color);
  context.list.AddQuad(paint, quad);
}

void Image::DrawRound(DrawContext& context, const Paint& paint, const Rect& rect) const {
  // Places on the picture, from 0 to 1. The order is that of Origin.
  static constexpr Vec2 sides[] = {{0, 0.5f}, {0.5f, 0}, {1, 0.5f}, {0.5f, 1},
                                   {0, 0},    {1, 0},    {1, 1},    {0, 1}};
  const float turns = fill == Fill::Round ? 1 : fill == Fill::Half ? 0.5f : 0.25f;
  const Vec2 from = sides[static_cast<int>(origin)];
  const Vec2 center = fill == Fill::Round ? Vec2{0.5f, 0.5f} : from;
  // A whole turn starts towards the origin's side; the others with the edge of the picture.
  const Vec2 away = fill == Fill::Round ? from - center : Vec2{0.5f, 0.5f} - center;
  float start = std::atan2(away.y, away.x);
  // Steps back half the full sweep from the direction to the middle. With y down, angles grow
  // clockwise: a clockwise quarter from the bottom left looks along -45 degrees, starts at -90,
  // straight up, and sweeps 90 to the bottom edge.
  if (fill != Fill::Round) start -= (clockwise ? 1 : -1) * turns * std::numbers::pi_v<float>;
  const float sweep =
      (clockwise ? 1 : -1) * turns * 2 * std::numbers::pi_v<float> * std::clamp(fillAmount, 0.0f, 1.0f);

  std::vector<Vertex> vertices;
  for (const Vec2 place : RadialFill(center, start, sweep)) {
    vertices.push_back({rect.Position() + place * rect.Size(), place, color});
  }
  std::vector<uint32_t> triangles;
  // A fan around the first point; fewer than three points give no triangles.
  for (uint32_t i = 2; i < vertices.size(); ++i) triangles.insert(triangles.end(), {0, i - 1, i});
  context.list.AddMesh(paint, vertices, triangles);
}

void Image::DrawSliced(DrawContext& context, const Paint& paint) const {
  const Rect rect = DrawRect();
  const Vec2 natural = NaturalSize();
  // The divisions by the natural size below need it above zero.
  if (natural.x <= 0 || natural.y <= 0) return;
  // Corners shrink together when the rectangle is too small for them.
  const float fit = std::min({1.0f, rect.width / std::max(1.0f, slice[0] + slice[2]),
                              rect.height / std::max(1.0f, slice[1] + slice[3])});
  const float x[] = {rect.x, rect.x + slice[0] * fit, rect.Right() - slice[2] * fit, rect.Right()};
  const float y[] = {rect.y, rect.y + slice[1] * fit, rect.Bottom() - slice[3] * fit, rect.Bottom()};
  const float u[] = {0, slice[0] / natural.x, 1 - slice[2] / natural.x, 1};
  const float v[] = {0, slice[1] / natural.y, 1 - slice[3] / natural.y, 1};
  std::vector<Quad> quads;
  for (int row = 0; row < 3; ++row) {
    for (int column = 0; column < 3; ++column) {
      Quad quad{.rect = {x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]},
                .uv = {u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row]},
                .softEdges = 0};
      if (quad.rect.Empty()) continue;
      // Only the outline gets soft edges; between the pieces they would show as seams.
      if (column == 0) quad.softEdges |= Quad::Left;
      if (column == 2) quad.softEdges |= Quad::Right;
      if (row == 0) quad.softEdges |= Quad::Top;
      if (row == 2) quad.softEdges |= Quad::Bottom;
      quad.SetColor(color);
      quads.push_back(quad);
    }
  }
  context.list.AddQuads(paint, quads);
}

// Lends the whole picture as the mask: fill and slices don't count here.
Mask Image::MaskShape(DrawContext& context) const {
  const Rect rect = PictureRect();
  return {.transform = context.transform, .rect = rect, .texture = TextureFor(context, rect.Size())};
}
