#pragma once
#include "engine/draw/Material.h"
#include "engine/draw/Spans.h"

namespace MaterialSpans {

// Applies a material's effects to a row of a picture; `toUv` takes screen points to the picture's uv.
void Apply(const Material& material, const Matrix& toUv, int x, int y, int count, uint32_t* pixels);

}  // namespace MaterialSpans
