#include "engine/draw/TileMemory.h"

#include <bit>

#include "engine/draw/Hash.h"
#include "engine/draw/Rasterizer.h"

namespace {

template <class Things>
uint64_t HashOf(const Things& things) {
  Hash hash;
  for (const auto& thing : things) hash.Add(thing.hash);
  return things.empty() ? 0 : hash.Value();
}

TilePixels PixelsOf(std::unique_ptr<uint32_t[]>& memory, const PixelRect& place) {
  constexpr size_t most = Rasterizer::TileSize * Rasterizer::TileSize;
  if (!memory) memory = std::make_unique_for_overwrite<uint32_t[]>(most);
  return {place, memory.get(), place.right - place.left};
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

void LayOver(const TilePixels& from, const PixelRect& area, float opacity, const TilePixels& to) {
  if (area.Empty()) return;
  const uint32_t share = static_cast<uint32_t>(std::max(0.0f, opacity) * 255 + 0.5f) * 0x01010101u;
  const int count = area.right - area.left;
  uint32_t row[Spans::MaxLength];
  for (int y = area.top; y < area.bottom; y++) {
    const uint32_t* source = from.At(area.left, y);
    if (opacity < 1) {
      std::copy_n(source, count, row);
      Spans::Multiply(row, share, count);
      source = row;
    }
    Spans::Blend(to.At(area.left, y), source, count);
  }
}

PixelRect RoundBoth(const PixelRect& a, const PixelRect& b) {
  if (a.Empty() || b.Empty()) return a.Empty() ? b : a;
  return {std::min(a.left, b.left), std::min(a.top, b.top), std::max(a.right, b.right),
          std::max(a.bottom, b.bottom)};
}

PixelRect DrawnBy(std::span<const TilePainter::Piece> pieces, const PixelRect& place) {
  PixelRect drawn;
  for (const auto& piece : pieces) drawn = RoundBoth(drawn, piece.command->bounds.Intersection(place));
  return drawn;
}

}  // namespace

void TileMemory::Paint(const FramePlan& plan, Pieces pieces, uint32_t background, const TilePixels& frame) {
  const std::vector<Layer> all = LayersOf(pieces);
  const Layers layers = all;
  size_t resting = 0;  // layers below the lowest one that changed
  while (resting < std::min(layers.size(), shown.size()) && layers[resting].hash == shown[resting]) resting++;
  const Layers top = layers.last(std::min(RestingAbove(layers), layers.size() - resting));
  const bool topKept = KeepAbove(plan, top, frame.place);
  const bool onlyMore = resting > 0 && resting == shown.size();  // the frame shows the others already
  shown.clear();
  for (const Layer& layer : layers) shown.push_back(layer.hash);
  if (topKept && above.opaque) return Copy(PixelsOf(above.pixels, frame.place), frame);
  if (resting == 0) resting = BelowFading(layers);

  const size_t end = layers.size() - (topKept ? top.size() : 0);
  size_t next = 0;  // to paint
  Hash hash;
  for (size_t i = 0; i < end; i++) {
    hash.Add(layers[i].hash);
    if (hash.Value() == below.hash) next = i + 1;
  }
  const auto keepBelow = [&] {
    Copy(frame, PixelsOf(below.pixels, frame.place));
    below.hash = HashOf(layers.first(resting));
  };
  if (onlyMore && next < resting) {
    next = resting;
    keepBelow();
  } else if (next > 0) {
    Copy(PixelsOf(below.pixels, frame.place), frame);
  } else if (layers.empty() || !layers[0].pieces[0].hides || layers[0].opacity < 1) {
    Clear(frame, background);
  }
  while (next < end) {
    PaintLayer(plan, layers[next++], frame);
    if (next == resting) keepBelow();
  }
  if (topKept) LayOver(PixelsOf(above.pixels, frame.place), above.drawn, 1, frame);
}

std::vector<TileMemory::Layer> TileMemory::LayersOf(Pieces pieces) const {
  // One that has just come in whole is still there as a picture.
  const size_t faded =
      fadingCount > 0 && fadingCount <= pieces.size() ? pieces.size() - fadingCount : SIZE_MAX;
  std::vector<Layer> layers;
  for (size_t first = 0, end; first < pieces.size(); first = end) {
    const float opacity = pieces[first].command->opacity;
    const auto isAlike = [&](const TilePainter::Piece& piece) { return piece.command->opacity == opacity; };
    const Pieces rest = pieces.subspan(first);
    end = first + 1;
    while (opacity < 1 && end < pieces.size() && isAlike(pieces[end])) end++;
    if (first == faded && HashOf(rest) == fading.hash && std::ranges::all_of(rest, isAlike))
      end = pieces.size();
    const Pieces some = pieces.subspan(first, end - first);
    Hash hash;
    hash.Add(HashOf(some));
    hash.Add(std::bit_cast<uint32_t>(opacity));
    layers.push_back({some, opacity, hash.Value()});
  }
  return layers;
}

// What appears when something that hid it begins to fade will rest until that is gone.
size_t TileMemory::BelowFading(Layers layers) {
  const auto fades = std::ranges::find_if(layers, [](const Layer& layer) { return layer.opacity < 1; });
  return fades == layers.end() ? 0 : static_cast<size_t>(fades - layers.begin());
}

size_t TileMemory::RestingAbove(Layers layers) const {
  size_t count = 0;
  while (count < std::min(layers.size(), shown.size())) {
    const Layer& layer = layers[layers.size() - 1 - count];
    // Light that is added can't be laid over what comes later.
    const TilePainter::Piece& piece = layer.pieces[0];
    const bool mixes = (!piece.hides || layer.opacity < 1) && piece.command->source->blend == Blend::Normal;
    if (!mixes || layer.hash != shown[shown.size() - 1 - count]) break;
    count++;
  }
  return count;
}

// False when it isn't worth it: they rest only now.
bool TileMemory::KeepAbove(const FramePlan& plan, Layers top, const PixelRect& place) {
  const uint64_t hash = HashOf(top);
  const bool restedBefore = std::exchange(restedAbove, hash) == hash;
  if (top.empty()) return false;
  if (above.hash == hash) return true;
  if (!restedBefore) return false;
  const TilePixels picture = PixelsOf(above.pixels, place);
  Clear(picture, 0);
  above.drawn = {};
  for (const Layer& layer : top) {
    PaintLayer(plan, layer, picture);
    above.drawn = RoundBoth(above.drawn, DrawnBy(layer.pieces, place));
  }
  above.hash = hash;
  const std::span pixels(picture.first, static_cast<size_t>(picture.perRow) * (place.bottom - place.top));
  above.opaque = std::ranges::all_of(pixels, [](uint32_t pixel) { return pixel >> 24 == 255; });
  return true;
}

void TileMemory::PaintLayer(const FramePlan& plan, const Layer& layer, const TilePixels& frame) {
  if (layer.pieces.size() == 1) return TilePainter(plan, frame).Paint(layer.pieces[0]);
  const TilePixels picture = PixelsOf(fading.pixels, frame.place);
  if (const uint64_t hash = HashOf(layer.pieces); fading.hash != hash) {
    if (!layer.pieces[0].hides) Clear(picture, 0);
    TilePainter painter(plan, picture);
    for (const TilePainter::Piece& piece : layer.pieces) painter.PaintWhole(piece);
    fading.hash = hash;
    fadingCount = layer.pieces.size();
    fading.drawn = DrawnBy(layer.pieces, frame.place);
  }
  LayOver(picture, fading.drawn, layer.opacity, frame);
}
