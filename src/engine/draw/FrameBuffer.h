#pragma once
#include <cstddef>
#include <cstdint>
#include <vector>

// What a window shows: opaque 0xFFRRGGBB pixels (or premultiplied ones when drawn into a texture).
struct FrameBuffer {
  int width = 0, height = 0;
  std::vector<uint32_t> pixels;

  void Resize(int newWidth, int newHeight) {
    width = newWidth;
    height = newHeight;
    pixels.assign(static_cast<size_t>(width) * height, 0);
  }
  uint32_t At(int x, int y) const { return pixels[static_cast<size_t>(y) * width + x]; }
};
