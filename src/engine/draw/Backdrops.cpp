#include "engine/draw/Backdrops.h"

#include "engine/draw/Blur.h"
#include "engine/draw/Hash.h"
#include "engine/draw/Spans.h"
#include "engine/draw/TileGrid.h"

std::span<const BackdropPicture> Backdrops::Prepare(const DisplayList& list, const Rect& screen,
                                                    const Color& background, int patience) {
  pictures.resize(list.backdrops.size());
  beneath.resize(list.backdrops.size());
  for (size_t i = 0; i < list.commands.size(); i++) {
    if (list.commands[i].kind == DisplayList::Kind::Backdrop) Prepare(list, i, screen, background, patience);
  }
  return pictures;
}

void Backdrops::Prepare(const DisplayList& list, size_t command, const Rect& screen, const Color& background,
                        int patience) {
  size_t index = list.commands[command].first;
  const DisplayList::Backdrop& backdrop = list.backdrops[index];
  BackdropPicture& picture = pictures[index];
  Rect visible = backdrop.area.Intersection(screen).Intersection(list.commands[command].clip);
  if (visible.Empty()) {
    picture.texture = nullptr;
    beneath[index] = {};
    return;
  }
  // A blur, however faint, hides that its picture is small; colour from outside the area bleeds in. Few
  // sizes: while a blur grows, what lies beneath it needn't be drawn anew.
  const float shrink = backdrop.blurRadius < 12 ? 2 : backdrop.blurRadius < 24 ? 4 : 8;
  Rect area = visible.Grown(backdrop.blurRadius).Intersection(screen);
  int width = std::max(1, static_cast<int>(std::ceil(area.width / shrink)));
  int height = std::max(1, static_cast<int>(std::ceil(area.height / shrink)));
  Matrix view =
      Matrix::Scale({static_cast<float>(width) / area.width, static_cast<float>(height) / area.height}) *
      Matrix::Move(-area.Position());
  Beneath& under = beneath[index];
  const bool asBefore = picture.texture && picture.area == area && under.blurRadius == backdrop.blurRadius &&
                        under.tint == backdrop.tint;
  if (asBefore && under.age++ < patience) return;

  FramePlan plan(list, command, view, width, height, pictures);
  const TileGrid grid(plan);
  Hash hash;
  for (const TileGrid::Tile& tile : grid.Tiles()) hash.Add(tile.hash);
  hash.AddBytes(area);
  hash.AddBytes(background);
  const bool changed = !under.picture || under.hash != hash.Value();
  if (changed) {
    under = {.hash = hash.Value(), .picture = Texture::Create(width, height)};
    grid.Paint(under.picture->Pixels(), background.Premultiplied());
  }
  if (!changed && asBefore) return;
  under.blurRadius = backdrop.blurRadius;
  under.tint = backdrop.tint;

  picture = {Texture::Create(width, height), area};
  std::copy_n(under.picture->Pixels(), static_cast<size_t>(width) * height, picture.texture->Pixels());
  BlurPicture(*picture.texture, backdrop.blurRadius / shrink);
  uint32_t tint = backdrop.tint.Premultiplied();
  std::vector<uint32_t> tints(width, tint);
  for (int y = 0; y < height; y++) Spans::Blend(&picture.texture->At(0, y), tints.data(), width);
  picture.texture->Changed();
}
