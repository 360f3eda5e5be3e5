/*
 * Shrinks frames to one width and lays them out in a grid, row by row in the order they were
 * added. Add renders the small picture right away, so the full frames needn't be kept; Picture
 * then draws the small ones onto one sheet.
 */
#include "engine/platform/FilmSheet.h"

#include "engine/draw/Rasterizer.h"

namespace {
constexpr int columns = 10;
constexpr float pictureWidth = 216, gap = 6;

void AddPicture(DisplayList& list, const TexturePtr& picture, Vec2 place) {
  Quad quad{.rect = {place.x, place.y, static_cast<float>(picture->Width()),
                     static_cast<float>(picture->Height())}};
  quad.SetColor(Color::White());
  list.AddQuad({.texture = picture}, quad);
}
}  // namespace

void FilmSheet::Add(const FrameBuffer& frame) {
  const TexturePtr whole = Texture::Create(frame.width, frame.height);
  std::copy(frame.pixels.begin(), frame.pixels.end(), whole->Pixels());
  whole->Changed();
  DisplayList list;
  AddPicture(list, whole, {});
  const auto width = static_cast<float>(frame.width), height = static_cast<float>(frame.height);
  // The proportions stay: a frame of 1080 x 1920 is scaled by 0.2 to 216 x 384.
  pictures.push_back(Rasterizer::Render(list, {0, 0, width, height}, pictureWidth / width));
}

TexturePtr FilmSheet::Picture() const {
  float height = 0;
  // Frames may differ in shape, so the tallest picture sets the height of all rows.
  for (const TexturePtr& picture : pictures) height = std::max(height, static_cast<float>(picture->Height()));
  // Rounds up: 10 pictures take one row, 11 take two.
  const size_t rows = (pictures.size() + columns - 1) / columns;
  DisplayList list;
  for (size_t i = 0; i < pictures.size(); ++i) {
    AddPicture(list, pictures[i],
               {static_cast<float>(i % columns) * (pictureWidth + gap),
                static_cast<float>(i / columns) * (height + gap)});
  }
  return Rasterizer::Render(
      list, {0, 0, columns * (pictureWidth + gap), static_cast<float>(rows) * (height + gap)});
}
