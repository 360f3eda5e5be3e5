#include "engine/draw/Backdrops.h"

#include "engine/draw/Blur.h"
#include "engine/draw/Hash.h"
#include "engine/draw/Spans.h"
#include "engine/draw/TileGrid.h"

std::span<const BackdropPicture> Backdrops::Prepare(const DisplayList& list, const Rect& screen,
                                                    const Color& background) {
  pictures.resize(list.backdrops.size());
  hashes.resize(list.backdrops.size());
  for (size_t i = 0; i < list.commands.size(); i++) {
    if (list.commands[i].kind == DisplayList::Kind::Backdrop) Prepare(list, i, screen, background);
  }
  return pictures;
}

void Backdrops::Prepare(const DisplayList& list, size_t command, const Rect& screen,
                        const Color& background) {
  size_t index = list.commands[command].first;
  const DisplayList::Backdrop& backdrop = list.backdrops[index];
  BackdropPicture& picture = pictures[index];
  Rect visible = backdrop.area.Intersection(screen).Intersection(list.commands[command].clip);
  if (visible.Empty()) {
    picture.texture = nullptr;
    return;
  }
  // A blur, however faint, hides that its picture is small; colour from outside the area bleeds in.
  float shrink = std::clamp(backdrop.blurRadius / 4, 2.0f, 8.0f);
  Rect area = visible.Grown(backdrop.blurRadius).Intersection(screen);
  int width = std::max(1, static_cast<int>(std::ceil(area.width / shrink)));
  int height = std::max(1, static_cast<int>(std::ceil(area.height / shrink)));
  Matrix view =
      Matrix::Scale({static_cast<float>(width) / area.width, static_cast<float>(height) / area.height}) *
      Matrix::Move(-area.Position());
  FramePlan plan(list, command, view, width, height, pictures);

  Hash hash;
  std::vector<TileContent> tiles = TileContents(plan);
  for (const TileContent& tile : tiles) hash.Add(tile.hash);
  hash.AddBytes(area);
  hash.AddBytes(background);
  hash.AddBytes(backdrop.tint);
  hash.AddBytes(backdrop.blurRadius);
  if (picture.texture && hashes[index] == hash.Value()) return;
  hashes[index] = hash.Value();

  picture = {Texture::Create(width, height), area};
  PaintTiles(plan, picture.texture->Pixels(), tiles, background.Premultiplied());
  BlurPicture(*picture.texture, backdrop.blurRadius / shrink);
  uint32_t tint = backdrop.tint.Premultiplied();
  for (int i = 0; i < width * height; i++) Spans::Blend(picture.texture->Pixels() + i, &tint, 1);
  picture.texture->Changed();
}
