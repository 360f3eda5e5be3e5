#include "engine/draw/Blur.h"

#include "engine/draw/Workers.h"

namespace {

constexpr int Strip = 32;  // columns that go through the processor's fastest memory together

// One box pass down some columns, all at once; the first and last row repeat outwards.
void BlurDown(const uint32_t* from, uint32_t* to, int columns, int height, int reach) {
  constexpr int Channels = 4 * Strip;
  const int channels = 4 * columns;
  const auto row = [&](int y) {
    return reinterpret_cast<const uint8_t*>(from +
                                            static_cast<size_t>(std::clamp(y, 0, height - 1)) * columns);
  };
  const int window = 2 * reach + 1;
  const auto half = static_cast<uint16_t>(reach);
  const auto factor = static_cast<uint16_t>((65536 + window - 1) / window);
  uint16_t sums[Channels] = {};
  for (int y = -reach; y < reach; y++) {
    const uint8_t* added = row(y);
    for (int i = 0; i < channels; i++) sums[i] = static_cast<uint16_t>(sums[i] + added[i]);
  }
  for (int y = 0; y < height; y++) {
    const uint8_t *added = row(y + reach), *left = row(y - reach);
    auto* __restrict out = reinterpret_cast<uint8_t*>(to + static_cast<size_t>(y) * columns);
    for (int i = 0; i < channels; i++) {
      const auto sum = static_cast<uint16_t>(sums[i] + added[i]);
      out[i] = static_cast<uint8_t>(static_cast<uint32_t>(static_cast<uint16_t>(sum + half)) * factor >> 16);
      sums[i] = static_cast<uint16_t>(sum - left[i]);
    }
  }
}

// Blurs a picture downwards and writes it lying on its side, so that the next call does the other direction.
void BlurAndTurn(const uint32_t* from, uint32_t* to, int width, int height, int reach) {
  Workers::Shared().ForEach((width + Strip - 1) / Strip, [&](int strip) {
    const int first = strip * Strip, columns = std::min(Strip, width - first);
    std::vector<uint32_t> one(static_cast<size_t>(columns) * height), other(one.size());
    for (int y = 0; y < height; y++) {
      std::copy_n(from + static_cast<size_t>(y) * width + first, columns,
                  one.data() + static_cast<size_t>(y) * columns);
    }
    BlurDown(one.data(), other.data(), columns, height, reach);
    BlurDown(other.data(), one.data(), columns, height, reach);
    BlurDown(one.data(), other.data(), columns, height, reach);
    for (int top = 0; top < height; top += Strip) {
      for (int x = 0; x < columns; x++) {
        uint32_t* out = to + static_cast<size_t>(first + x) * height;
        for (int y = top; y < std::min(height, top + Strip); y++)
          out[y] = other[static_cast<size_t>(y) * columns + x];
      }
    }
  });
}

}  // namespace

void BlurPicture(Texture& picture, float radius) {
  constexpr int Longest = 63;  // as far as the sums are exact
  const int reach = std::min(static_cast<int>(std::round(radius / 2)), Longest);
  if (reach < 1) return;
  const int width = picture.Width(), height = picture.Height();
  std::vector<uint32_t> turned(static_cast<size_t>(width) * height);
  BlurAndTurn(picture.Pixels(), turned.data(), width, height, reach);
  BlurAndTurn(turned.data(), picture.Pixels(), height, width, reach);
  picture.Changed();
}
