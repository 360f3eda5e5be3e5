/*
 * Does the arithmetic of rectangles and of 3 x 3 matrices, stored row by row, that map a plane to
 * the screen. In a product the right-hand matrix applies first, so chains read from right to left.
 * Points are divided by their depth unless the matrix is affine, so in perspective callers must
 * make sure that the depth is not near zero.
 */
#include "engine/draw/Geometry.h"

Rect Rect::Intersection(const Rect& other) const {
  float left = std::max(x, other.x), top = std::max(y, other.y);
  // Rectangles that don't meet give size 0, not a negative one: 0 to 10 and 20 to 30 give x = 20,
  // width 0.
  return {left, top, std::max(0.0f, std::min(Right(), other.Right()) - left),
          std::max(0.0f, std::min(Bottom(), other.Bottom()) - top)};
}

Matrix Matrix::Move(Vec2 offset) { return {{1, 0, offset.x, 0, 1, offset.y, 0, 0, 1}}; }

Matrix Matrix::Scale(Vec2 factors) { return {{factors.x, 0, 0, 0, factors.y, 0, 0, 0, 1}}; }

Matrix Matrix::Turn(float radians) {
  float cosine = std::cos(radians), sine = std::sin(radians);
  return {{cosine, -sine, 0, sine, cosine, 0, 0, 0, 1}};
}

Matrix Matrix::ToCorners(const Rect& from, const std::array<Vec2, 4>& corners) {
  Vec2 across = corners[1] - corners[2], down = corners[3] - corners[2];
  // Zero for a parallelogram. Then g and h are 0 too and the matrix stays affine.
  Vec2 rest = corners[0] - corners[1] + corners[2] - corners[3];
  float scale = across.x * down.y - down.x * across.y;
  float g = scale == 0 ? 0 : (rest.x * down.y - down.x * rest.y) / scale;
  float h = scale == 0 ? 0 : (across.x * rest.y - rest.x * across.y) / scale;
  Vec2 right = corners[1] - corners[0] + corners[1] * g, bottom = corners[3] - corners[0] + corners[3] * h;
  Matrix unit{{right.x, bottom.x, corners[0].x, right.y, bottom.y, corners[0].y, g, h, 1}};
  // `unit` maps the square from 0 to 1, so `from` is first brought to that size. Its width and
  // height must not be 0.
  return unit * Scale({1 / from.width, 1 / from.height}) * Move(-from.Position());
}

Matrix Matrix::operator*(const Matrix& inner) const {
  Matrix product;
  for (int row = 0; row < 3; row++) {
    for (int column = 0; column < 3; column++) {
      product.m[row * 3 + column] = m[row * 3] * inner.m[column] + m[row * 3 + 1] * inner.m[3 + column] +
                                    m[row * 3 + 2] * inner.m[6 + column];
    }
  }
  return product;
}

Vec2 Matrix::operator*(Vec2 point) const {
  Vec2 mapped{m[0] * point.x + m[1] * point.y + m[2], m[3] * point.x + m[4] * point.y + m[5]};
  return IsAffine() ? mapped : mapped / Depth(point);
}

float Matrix::Determinant() const {
  return m[0] * (m[4] * m[8] - m[5] * m[7]) - m[1] * (m[3] * m[8] - m[5] * m[6]) +
         m[2] * (m[3] * m[7] - m[4] * m[6]);
}

Matrix Matrix::Inverse() const {
  // In doubles, because the differences of products would lose too many digits in floats.
  std::array<double, 9> d;
  std::copy(m.begin(), m.end(), d.begin());
  std::array<double, 9> adjoint{
      d[4] * d[8] - d[5] * d[7], d[2] * d[7] - d[1] * d[8], d[1] * d[5] - d[2] * d[4],
      d[5] * d[6] - d[3] * d[8], d[0] * d[8] - d[2] * d[6], d[2] * d[3] - d[0] * d[5],
      d[3] * d[7] - d[4] * d[6], d[1] * d[6] - d[0] * d[7], d[0] * d[4] - d[1] * d[3]};
  double determinant = d[0] * adjoint[0] + d[1] * adjoint[3] + d[2] * adjoint[6];
  Matrix inverse{{}};
  if (std::abs(determinant) < 1e-12 || !std::isfinite(determinant)) return inverse;
  for (int i = 0; i < 9; i++) inverse.m[i] = static_cast<float>(adjoint[i] / determinant);
  // Written out exactly, so that the inverse of an affine matrix passes the exact test in
  // IsAffine.
  if (IsAffine()) inverse.m[6] = inverse.m[7] = 0, inverse.m[8] = 1;
  return inverse;
}

Rect Matrix::Bounds(const Rect& rect) const {
  // Straight sides stay straight, so the corners hold the extremes, provided that all four lie in
  // front of the viewer.
  Vec2 low = *this * rect.Position(), high = low;
  for (Vec2 corner : {Vec2{rect.Right(), rect.y}, {rect.x, rect.Bottom()}, {rect.Right(), rect.Bottom()}}) {
    Vec2 mapped = *this * corner;
    low = {std::min(low.x, mapped.x), std::min(low.y, mapped.y)};
    high = {std::max(high.x, mapped.x), std::max(high.y, mapped.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}
