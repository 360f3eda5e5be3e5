#include "engine/draw/AlphaMap.h"

AlphaMap::AlphaMap(const Texture& picture)
    : width(picture.Width()), height(picture.Height()), columns((width + Side - 1) / Side) {
  for (int top = 0; top < height; top += Side) {
    for (int left = 0; left < width; left += Side) {
      const int bottom = std::min(height, top + Side), count = std::min(Side, width - left);
      uint32_t all = ~0u, any = 0;  // bits that every pixel has, and that one has
      for (int y = top; y < bottom; y++) {
        const uint32_t* row = picture.Pixels() + static_cast<size_t>(y) * width + left;
        for (int x = 0; x < count; x++) all &= row[x], any |= row[x];
      }
      squares.push_back(all >> 24 == 255 ? Alpha::Opaque : any ? Alpha::Mixed : Alpha::Clear);
    }
  }
}

AlphaMap::Alpha AlphaMap::Within(const Rect& uv, const Texture::Level& level) const {
  const auto across = static_cast<float>(width), down = static_cast<float>(height);
  const float reach = 2 * across / static_cast<float>(level.width) + 1;
  const auto pixels =
      PixelRect::Touched(Rect{uv.x * across, uv.y * down, uv.width * across, uv.height * down}.Grown(reach));
  const auto square = [](int place, int size) { return std::clamp(place, 0, size - 1) / Side; };
  const int left = square(pixels.left, width), right = square(pixels.right - 1, width);
  const int top = square(pixels.top, height), bottom = square(pixels.bottom - 1, height);
  const auto at = [this](int column, int row) {
    return squares[static_cast<size_t>(row) * columns + column];
  };
  for (int row = top; row <= bottom; row++) {
    for (int column = left; column <= right; column++)
      if (at(column, row) != at(left, top)) return Alpha::Mixed;
  }
  return at(left, top);
}
