#include "engine/draw/Texture.h"

#include <atomic>

#include "engine/draw/AlphaMap.h"

namespace {
uint64_t NextVersion() {
  static std::atomic<uint64_t> last{0};
  return ++last;
}

// Averages the two by two pixels under each pixel of the half-sized picture.
std::vector<uint32_t, ClearMemory<uint32_t>> Halve(const uint32_t* from, int width, int height) {
  int halfWidth = std::max(1, width / 2), halfHeight = std::max(1, height / 2);
  std::vector<uint32_t, ClearMemory<uint32_t>> half(static_cast<size_t>(halfWidth) * halfHeight);
  for (int y = 0; y < halfHeight; y++) {
    const uint32_t* upper = from + static_cast<size_t>(std::min(2 * y, height - 1)) * width;
    const uint32_t* lower = from + static_cast<size_t>(std::min(2 * y + 1, height - 1)) * width;
    uint32_t* out = half.data() + static_cast<size_t>(y) * halfWidth;
    for (int x = 0; x < halfWidth; x++) {
      int left = std::min(2 * x, width - 1), right = std::min(2 * x + 1, width - 1);
      uint32_t even = 0x00020002, odd = 0x00020002;
      for (uint32_t pixel : {upper[left], upper[right], lower[left], lower[right]}) {
        even += pixel & 0x00ff00ff;
        odd += pixel >> 8 & 0x00ff00ff;
      }
      out[x] = (even >> 2 & 0x00ff00ff) | (odd >> 2 & 0x00ff00ff) << 8;
    }
  }
  return half;
}
}  // namespace

Texture::Texture(int width, int height)
    : width(std::max(1, width)), height(std::max(1, height)), version(NextVersion()) {
  pixels.resize(static_cast<size_t>(this->width) * this->height);
}

void Texture::Changed() {
  version = NextVersion();
  Extended();
}

void Texture::Take(Texture& other) {
  std::swap(width, other.width);
  std::swap(height, other.height);
  pixels.swap(other.pixels);
  smaller.swap(other.smaller);
  std::swap(smallerStale, other.smallerStale);
  alphas.swap(other.alphas);
  version = NextVersion();
  other.version = NextVersion();
}

void Texture::Extended() {
  smallerStale = true;
  alphas = nullptr;
}

const std::shared_ptr<const AlphaMap>& Texture::Alphas() {
  if (!alphas) alphas = std::make_shared<const AlphaMap>(*this);
  return alphas;
}

void Texture::Prepare() {
  LevelFor(2);
  Alphas();
}

Texture::Level Texture::LevelFor(float texels) {
  int halvings = texels > 1 ? static_cast<int>(std::log2(texels) + 0.4f) : 0;
  if (halvings == 0) return {width, height, pixels.data()};
  if (smallerStale || smaller.empty()) MakeSmaller();
  halvings = std::min(halvings, static_cast<int>(smaller.size()));
  if (halvings == 0) return {width, height, pixels.data()};
  return {std::max(1, width >> halvings), std::max(1, height >> halvings), smaller[halvings - 1].data()};
}

void Texture::MakeSmaller() {
  smaller.clear();
  smallerStale = false;
  const uint32_t* from = pixels.data();
  for (int w = width, h = height; w > 1 || h > 1; w = std::max(1, w / 2), h = std::max(1, h / 2)) {
    smaller.push_back(Halve(from, w, h));
    from = smaller.back().data();
  }
}
