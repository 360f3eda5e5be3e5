#include "engine/draw/ConvexArea.h"

ConvexArea::ConvexArea(std::span<const Vec2> corners, unsigned soft) {
  // Corners on a fine grid: what two areas share then compares equal.
  constexpr float Grid = 256;
  std::array<Vec2, 4> points;
  int size = static_cast<int>(corners.size());
  float area = 0;
  Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  for (int i = 0; i < size; i++) {
    points[i] = {std::round(corners[i].x * Grid) / Grid, std::round(corners[i].y * Grid) / Grid};
    low = {std::min(low.x, points[i].x), std::min(low.y, points[i].y)};
    high = {std::max(high.x, points[i].x), std::max(high.y, points[i].y)};
  }
  for (int i = 0; i < size; i++) {
    Vec2 a = points[i] - points[0], b = points[(i + 1) % size] - points[0];
    area += a.x * b.y - b.x * a.y;
  }
  if (area == 0 || !std::isfinite(area)) return;
  float inwards = area > 0 ? 1.0f : -1.0f;
  for (int i = 0; i < size; i++) {
    // Measured from the same end by both areas that share it: what lies on it belongs to one of them.
    Vec2 from = points[i], to = points[(i + 1) % size];
    const bool turned = std::pair(to.x, to.y) < std::pair(from.x, from.y);
    if (turned) std::swap(from, to);
    const Vec2 along = to - from;
    const float length = along.Length();
    if (length == 0) continue;
    const float side = turned ? -inwards : inwards;
    const float a = -along.y / length * side, b = along.x / length * side;
    edges[count++] = {a, b, -a * from.x - b * from.y, (soft >> i & 1) != 0, a > 0 || (a == 0 && b > 0)};
  }
  bounds = PixelRect::Touched(Rect{low.x, low.y, high.x - low.x, high.y - low.y}.Grown(soft ? 0.5f : 0));
}

bool ConvexArea::Holds(const PixelRect& pixels) const {
  for (int i = 0; i < count; i++) {
    const Edge& edge = edges[i];
    // The corner that lies farthest out decides.
    const int x = edge.a > 0 ? pixels.left : pixels.right - 1,
              y = edge.b > 0 ? pixels.top : pixels.bottom - 1;
    const float distance =
        edge.a * (static_cast<float>(x) + 0.5f) + edge.b * (static_cast<float>(y) + 0.5f) + edge.c;
    if (distance < 0.5f) return false;
  }
  return count > 0;
}

ConvexArea::Row ConvexArea::RowAt(int y, int left, int right) const {
  Row row{left, right, left, right};
  float centerY = static_cast<float>(y) + 0.5f;
  auto pixel = [&](float x) {
    return static_cast<int>(std::min(static_cast<float>(right), std::max(static_cast<float>(left), x)));
  };
  for (int i = 0; i < count; i++) {
    const Edge& edge = edges[i];
    // Distance at pixel x is a x + base; it fades out at -0.5 and is full from 0.5 on.
    float base = edge.a * 0.5f + edge.b * centerY + edge.c;
    constexpr float Slack = 1.0f / 64;
    float none = edge.soft ? -0.5f : -Slack, full = edge.soft ? 0.5f : Slack;
    if (std::abs(edge.a) < 1e-6f) {
      if (base < none) return {left, left, left, left};
      if (base < full) row.innerRight = left;
    } else if (edge.a > 0) {
      row.left = std::max(row.left, pixel(std::floor((none - base) / edge.a)));
      row.innerLeft = std::max(row.innerLeft, pixel(std::ceil((full - base) / edge.a)));
    } else {
      row.right = std::min(row.right, pixel(std::ceil((none - base) / edge.a) + 1));
      row.innerRight = std::min(row.innerRight, pixel(std::floor((full - base) / edge.a) + 1));
    }
  }
  row.innerLeft = std::clamp(row.innerLeft, row.left, std::max(row.left, row.right));
  row.innerRight = std::max(row.innerLeft, std::min(row.innerRight, row.right));
  return row;
}

uint8_t ConvexArea::Coverage(int x, int y) const {
  float coverage = 1;
  for (int i = 0; i < count; i++) {
    const Edge& edge = edges[i];
    float distance =
        edge.a * (static_cast<float>(x) + 0.5f) + edge.b * (static_cast<float>(y) + 0.5f) + edge.c;
    if (edge.soft) {
      coverage *= std::clamp(distance + 0.5f, 0.0f, 1.0f);
    } else if (distance < 0 || (distance == 0 && !edge.owner)) {
      return 0;
    }
  }
  return static_cast<uint8_t>(coverage * 255 + 0.5f);
}
