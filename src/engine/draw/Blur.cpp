#include "engine/draw/Blur.h"

#include "engine/draw/Workers.h"

namespace {

// One box pass along a line of pixels `stride` apart; rims repeat outwards.
void BlurLine(const uint32_t* from, uint32_t* to, int length, int stride, int reach) {
  std::array<uint32_t, 4> sum{};
  auto add = [&](int place, uint32_t sign) {
    uint32_t pixel = from[static_cast<size_t>(std::clamp(place, 0, length - 1)) * stride];
    for (int c = 0; c < 4; c++) sum[c] += sign * (pixel >> 8 * c & 255);
  };
  uint32_t window = static_cast<uint32_t>(2 * reach + 1), factor = (1u << 24) / window;
  for (int i = -reach; i <= reach; i++) add(i, 1);
  for (int i = 0; i < length; i++) {
    uint32_t pixel = 0;
    for (int c = 0; c < 4; c++) {
      pixel |= static_cast<uint32_t>((static_cast<uint64_t>(sum[c] + window / 2) * factor) >> 24) << 8 * c;
    }
    to[static_cast<size_t>(i) * stride] = pixel;
    add(i - reach, static_cast<uint32_t>(-1));
    add(i + reach + 1, 1);
  }
}

}  // namespace

void BlurPicture(Texture& picture, float radius) {
  int reach = static_cast<int>(std::round(radius / 2));
  if (reach < 1) return;
  int width = picture.Width(), height = picture.Height();
  std::vector<uint32_t> other(static_cast<size_t>(width) * height);
  // Bands of lines for the threads to share out.
  constexpr int Band = 32;
  auto eachLine = [](int lines, const auto& blur) {
    Workers::Shared().ForEach((lines + Band - 1) / Band, [&](int band) {
      for (int line = band * Band; line < std::min(lines, (band + 1) * Band); line++) blur(line);
    });
  };
  for (int pass = 0; pass < 3; pass++) {
    eachLine(height, [&](int y) {
      size_t row = static_cast<size_t>(y) * width;
      BlurLine(picture.Pixels() + row, other.data() + row, width, 1, reach);
    });
    eachLine(width, [&](int x) { BlurLine(other.data() + x, picture.Pixels() + x, height, width, reach); });
  }
  picture.Changed();
}
