#pragma once
#include <cstdint>

#include "engine/draw/Geometry.h"
#include "engine/draw/Texture.h"

// The inner loops: each works on one row of premultiplied pixels and is written so that the compiler turns it
// into vector code.
namespace Spans {

constexpr int MaxLength = 128;

void Blend(uint32_t* frame, const uint32_t* source, int count);
void Add(uint32_t* frame, const uint32_t* source, int count);
void Multiply(uint32_t* pixels, const uint32_t* factors, int count);  // channel by channel
void Multiply(uint32_t* pixels, uint32_t factor, int count);
void Cover(uint32_t* pixels, const uint8_t* coverage, int count);
void Multiply(uint8_t* coverage, const uint8_t* factors, int count);

// Where each pixel's centre lies on a plane: `toPlane` takes screen points there.
struct Places {
  float x[MaxLength], y[MaxLength];
};
void Locate(const Matrix& toPlane, int x, int y, int count, Places& places);

// Reads a texture bilinearly. `toTexels`, from ToTexels, takes screen points to places between texel centres.
Matrix ToTexels(const Texture::Level& texture, const Matrix& toUv);
void Sample(const Texture::Level& texture, const Matrix& toTexels, bool repeat, int x, int y, int count,
            uint32_t* pixels);

}  // namespace Spans
