#include "engine/draw/TileMemory.h"

#include "engine/draw/Hash.h"

namespace {

using Piece = TilePainter::Piece;

uint64_t HashOf(std::span<const Piece> pieces) {
  Hash hash;
  for (const Piece& piece : pieces) hash.Add(piece.hash);
  return pieces.empty() ? 0 : hash.Value();
}

TilePixels PixelsOf(std::vector<uint32_t>& memory, const PixelRect& place) {
  const int width = place.right - place.left;
  memory.resize(static_cast<size_t>(width) * (place.bottom - place.top));
  return {place, memory.data(), width};
}

PixelRect RoundBoth(const PixelRect& a, const PixelRect& b) {
  if (a.Empty() || b.Empty()) return a.Empty() ? b : a;
  return {std::min(a.left, b.left), std::min(a.top, b.top), std::max(a.right, b.right),
          std::max(a.bottom, b.bottom)};
}

void Copy(const TilePixels& from, const TilePixels& to) {
  const PixelRect& place = from.place;
  for (int y = place.top; y < place.bottom; y++)
    std::copy_n(from.At(place.left, y), place.right - place.left, to.At(place.left, y));
}

void Clear(const TilePixels& pixels, uint32_t color) {
  const PixelRect& place = pixels.place;
  for (int y = place.top; y < place.bottom; y++)
    std::fill_n(pixels.At(place.left, y), place.right - place.left, color);
}

}  // namespace

void TileMemory::Paint(const FramePlan& plan, Pieces pieces, uint32_t background, const TilePixels& frame) {
  size_t resting = 0;  // pieces below the lowest one that changed
  while (resting < std::min(pieces.size(), shown.size()) && pieces[resting].hash == shown[resting]) resting++;
  const Pieces top = pieces.last(std::min(RestingAbove(pieces), pieces.size() - resting));
  const bool topKept = KeepAbove(plan, top, frame.place);
  shown.clear();
  for (const Piece& piece : pieces) shown.push_back(piece.hash);
  if (topKept && hidesAll) return Copy(PixelsOf(above.pixels, frame.place), frame);

  const size_t end = pieces.size() - (topKept ? top.size() : 0);
  size_t next = 0;  // to paint
  Hash hash;
  for (size_t i = 0; i < end; i++) {
    hash.Add(pieces[i].hash);
    if (hash.Value() == below.hash) next = i + 1;
  }
  if (next > 0) {
    Copy(PixelsOf(below.pixels, frame.place), frame);
  } else if (pieces.empty() || !pieces[0].hides) {
    Clear(frame, background);
  }
  TilePainter painter(plan, frame);
  while (next < end) {
    painter.Paint(pieces[next++]);
    if (next != resting) continue;
    Copy(frame, PixelsOf(below.pixels, frame.place));
    below.hash = HashOf(pieces.first(resting));
  }
  if (!topKept) return;
  const TilePixels kept = PixelsOf(above.pixels, frame.place);
  const PixelRect& area = drawnAbove;
  for (int y = area.top; y < area.bottom; y++)
    Spans::Blend(frame.At(area.left, y), kept.At(area.left, y), area.right - area.left);
}

size_t TileMemory::RestingAbove(Pieces pieces) const {
  size_t count = 0;
  while (count < std::min(pieces.size(), shown.size())) {
    const Piece& piece = pieces[pieces.size() - 1 - count];
    // Light that is added can't be laid over what comes later.
    const bool mixes = !piece.hides && piece.command->source->blend == Blend::Normal;
    if (!mixes || piece.hash != shown[shown.size() - 1 - count]) break;
    count++;
  }
  return count;
}

// False when it isn't worth it: they rest only now.
bool TileMemory::KeepAbove(const FramePlan& plan, Pieces top, const PixelRect& place) {
  const uint64_t hash = HashOf(top);
  const bool restedBefore = std::exchange(restedAbove, hash) == hash;
  if (top.empty()) return false;
  if (above.hash == hash) return true;
  if (!restedBefore) return false;
  const TilePixels picture = PixelsOf(above.pixels, place);
  Clear(picture, 0);
  TilePainter painter(plan, picture);
  drawnAbove = {};
  for (const Piece& piece : top) {
    painter.Paint(piece);
    drawnAbove = RoundBoth(drawnAbove, piece.command->bounds.Intersection(place));
  }
  above.hash = hash;
  hidesAll = std::ranges::all_of(above.pixels, [](uint32_t pixel) { return pixel >> 24 == 255; });
  return true;
}
