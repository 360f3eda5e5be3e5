#pragma once
#include "engine/draw/PixelRect.h"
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

// Paints the rows of a part of the screen.
class RowPainter {
 public:
  RowPainter(const Shape& shape, const Matrix& toLocal, float pixelsPerUnit, float opacity,
             const PixelRect& part);

  void Paint(int x, int y, int count, uint32_t* pixels) const;
  bool RowsAreAlike() const;

 private:
  using Pixel = std::array<float, 4>;  // as the channels of a pixel, premultiplied, 0 to 255

  Pixel UniformColor(int y) const;
  void PaintRim(int x, int y, int count, uint32_t* pixels) const;
  void PaintInner(int x, int y, int count, uint32_t* pixels) const;

  const Shape& shape;
  const Matrix& toLocal;
  const float pixelsPerUnit, opacity, reach;  // of the softness, in pixels
  const float rim;
  const bool plain, uniform;  // one colour everywhere, or all along each row
  const Pixel top, bottom;
  const bool dithered;
  bool inside;  // no pixel of the part lies near the outline
};

}  // namespace ShapeSpans
