#include "engine/ui/TextShadows.h"

namespace {

constexpr int PageSize = 1024;

// Averages each value with its neighbours up to `reach` away, along one line of the picture.
void BlurLine(float* values, int count, int stride, int reach, std::vector<float>& copy) {
  copy.resize(count);
  for (int i = 0; i < count; ++i) copy[i] = values[i * stride];
  float sum = 0;
  for (int i = 0; i < std::min(reach, count); ++i) sum += copy[i];
  for (int i = 0; i < count; ++i) {
    if (i + reach < count) sum += copy[i + reach];
    if (i - reach > 0) sum -= copy[i - reach - 1];
    values[i * stride] = sum / static_cast<float>(2 * reach + 1);
  }
}

}  // namespace

const Glyph& TextShadows::Find(const FontFacePtr& face, char32_t character, int radius) {
  const auto [slot, isNew] = glyphs.try_emplace({face, character, radius});
  if (isNew) slot->second = Blur(face->Find(character), radius);
  return slot->second;
}

Glyph TextShadows::Blur(const Glyph& glyph, int radius) {
  Glyph blurred{.advance = glyph.advance};
  if (!glyph.atlas || glyph.rect.Empty()) return blurred;
  // Two passes of half the radius each are close to a Gaussian.
  const int reach = std::max(1, radius / 2), margin = 2 * reach + 1;
  const int innerWidth = static_cast<int>(std::lround(glyph.rect.width));
  const int innerHeight = static_cast<int>(std::lround(glyph.rect.height));
  const int width = innerWidth + 2 * margin, height = innerHeight + 2 * margin;
  const Rect place = Reserve(width, height);
  if (place.Empty()) return blurred;

  std::vector<float> alpha(static_cast<size_t>(width) * height), line;
  const auto left = static_cast<int>(std::lround(glyph.uv.x * static_cast<float>(glyph.atlas->Width())));
  const auto top = static_cast<int>(std::lround(glyph.uv.y * static_cast<float>(glyph.atlas->Height())));
  for (int row = 0; row < innerHeight; ++row) {
    for (int column = 0; column < innerWidth; ++column) {
      alpha[static_cast<size_t>(row + margin) * width + column + margin] =
          static_cast<float>(glyph.atlas->At(left + column, top + row) >> 24);
    }
  }
  for (int pass = 0; pass < 2; ++pass) {
    for (int row = 0; row < height; ++row) BlurLine(&alpha[row * width], width, 1, reach, line);
    for (int column = 0; column < width; ++column) BlurLine(&alpha[column], height, width, reach, line);
  }
  const int toX = static_cast<int>(place.x), toY = static_cast<int>(place.y);
  for (int row = 0; row < height; ++row) {
    for (int column = 0; column < width; ++column) {
      page->At(toX + column, toY + row) =
          static_cast<uint32_t>(std::lround(alpha[row * width + column])) * 0x01010101u;
    }
  }
  page->Extended();

  blurred.atlas = page;
  blurred.rect = glyph.rect.Grown(static_cast<float>(margin));
  blurred.uv = {place.x / PageSize, place.y / PageSize, place.width / PageSize, place.height / PageSize};
  return blurred;
}

Rect TextShadows::Reserve(int width, int height) {
  if (width > PageSize || height > PageSize) return {};
  if (x + width > PageSize) {
    x = 0;
    y += rowHeight + 1;
    rowHeight = 0;
  }
  if (!page || y + height > PageSize) {
    page = Texture::Create(PageSize, PageSize);
    x = y = rowHeight = 0;
  }
  const Rect place{static_cast<float>(x), static_cast<float>(y), static_cast<float>(width),
                   static_cast<float>(height)};
  x += width + 1;
  rowHeight = std::max(rowHeight, height);
  return place;
}
