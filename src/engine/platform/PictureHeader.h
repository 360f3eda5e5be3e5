#pragma once
#include <cstdint>
#include <span>

struct PictureSize {
  int width = 0, height = 0;  // 0: nothing is said of it
};

// What a PNG, JPEG, WebP or SVG picture says of its size, without decoding it.
PictureSize SizeInHeader(std::span<const uint8_t> bytes);
