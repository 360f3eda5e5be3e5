#pragma once
#include "engine/draw/Shape.h"
#include "engine/draw/Spans.h"

// Rounded rectangles, computed pixel by pixel from the distance to their outline.
namespace ShapeSpans {

// Screen pixels from the outline to each place, negative inside.
void Distance(const Rect& rect, const Corners& radii, float pixelsPerUnit, const Spans::Places& places,
              int count, float* distance);

// The pixels of a row that lie well inside a rounded rectangle, `rim` units from its outline.
struct Inner {
  int first, end;
};
Inner InnerOf(const Rect& rect, const Corners& radii, float rim, const Matrix& toLocal, int x, int y,
              int count);

void Paint(const Shape& shape, const Matrix& toLocal, float pixelsPerUnit, float opacity, int x, int y,
           int count, uint32_t* pixels);

}  // namespace ShapeSpans
