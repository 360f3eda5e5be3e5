#include "engine/ui/Line.h"

namespace {
Vec2 Unit(Vec2 way) {
  const float length = way.Length();
  return length > 0 ? way / length : Vec2{};
}
}  // namespace

void Line::Bind(Binder& bind) {
  Graphic::Bind(bind);
  std::vector<float> places;
  bind.Value("points", places).Value("lineWidth", width).Value("colors", colors).Value("closed", closed);
  if (places.size() % 2) throw std::runtime_error("points are pairs of numbers");
  if (!places.empty()) points.clear();
  for (size_t i = 0; i < places.size(); i += 2) points.push_back({places[i], places[i + 1]});
}

Rect Line::DrawnArea() const {
  if (points.empty()) return {};
  Vec2 low = points[0], high = points[0];
  for (const Vec2 point : points) {
    low = {std::min(low.x, point.x), std::min(low.y, point.y)};
    high = {std::max(high.x, point.x), std::max(high.y, point.y)};
  }
  return Rect{low.x, -high.y, high.x - low.x, high.y - low.y}.Grown(width);
}

void Line::Draw(DrawContext& context) {
  std::vector<Vec2> path;  // y down, without repeated points
  for (const Vec2 point : points) {
    const Vec2 place{point.x, -point.y};
    if (path.empty() || path.back() != place) path.push_back(place);
  }
  if (closed && path.size() > 2 && path.front() != path.back()) path.push_back(path.front());
  if (path.size() < 2) return;
  const bool joined = closed && path.size() > 3;

  float length = 0, passed = 0;
  for (size_t i = 1; i < path.size(); ++i) length += (path[i] - path[i - 1]).Length();
  std::vector<Vertex> vertices;
  std::vector<uint32_t> triangles;
  for (size_t i = 0; i < path.size(); ++i) {
    const size_t last = path.size() - 1;
    const Vec2 into = i > 0 ? path[i] - path[i - 1] : joined ? path[0] - path[last - 1] : path[1] - path[0];
    const Vec2 out = i < last ? path[i + 1] - path[i] : joined ? path[1] - path[0] : into;
    if (i > 0) passed += into.Length();
    // The corner lies on the middle between both directions, further out the sharper it is, up to a limit.
    const Vec2 way = Unit(Unit(into) + Unit(out));
    const Vec2 side = way == Vec2{} ? Vec2{-Unit(into).y, Unit(into).x} : Vec2{-way.y, way.x};
    const float slant = std::abs(side.x * -Unit(into).y + side.y * Unit(into).x);
    const Vec2 reach = side * (width / 2 / std::max(slant, 0.4f));
    const float part = passed / length;
    const Color tone = Along(colors, part, Color::White()) * color;
    vertices.push_back({path[i] - reach, {part, 0}, tone});
    vertices.push_back({path[i] + reach, {part, 1}, tone});
    if (i == 0) continue;
    const auto end = static_cast<uint32_t>(vertices.size());
    triangles.insert(triangles.end(), {end - 4, end - 3, end - 2, end - 3, end - 1, end - 2});
  }
  context.list.AddMesh(MakePaint(context), vertices, triangles);
}
