#include "engine/ui/RectAttributes.h"

#include "engine/core/Binder.h"

namespace {
struct Anchor {
  const char* name;
  Vec2 min, max, pivot;
};
constexpr Anchor anchors[] = {
    {"stretch", {0, 0}, {1, 1}, {0.5f, 0.5f}},
    {"center", {0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}},
    {"top", {0.5f, 1}, {0.5f, 1}, {0.5f, 1}},
    {"bottom", {0.5f, 0}, {0.5f, 0}, {0.5f, 0}},
    {"left", {0, 0.5f}, {0, 0.5f}, {0, 0.5f}},
    {"right", {1, 0.5f}, {1, 0.5f}, {1, 0.5f}},
    {"topLeft", {0, 1}, {0, 1}, {0, 1}},
    {"topRight", {1, 1}, {1, 1}, {1, 1}},
    {"bottomLeft", {0, 0}, {0, 0}, {0, 0}},
    {"bottomRight", {1, 0}, {1, 0}, {1, 0}},
    {"wideTop", {0, 1}, {1, 1}, {0.5f, 1}},
    {"wideMiddle", {0, 0.5f}, {1, 0.5f}, {0.5f, 0.5f}},
    {"wideBottom", {0, 0}, {1, 0}, {0.5f, 0}},
    {"tallLeft", {0, 0}, {0, 1}, {0, 0.5f}},
    {"tallCenter", {0.5f, 0}, {0.5f, 1}, {0.5f, 0.5f}},
    {"tallRight", {1, 0}, {1, 1}, {1, 0.5f}},
};

class Taker {
 public:
  explicit Taker(Markup& element) : element(element) {}

  bool Has(const char* name) const { return element.Find(name); }
  // Empty when it isn't given; another count of numbers than those allowed is an error.
  std::vector<float> Numbers(const char* name, std::initializer_list<size_t> counts) {
    std::vector<float> numbers;
    if (!Has(name)) return numbers;
    const std::string text = element.Take(name);
    try {
      Binder::Parse(name, text, numbers);
    } catch (const std::exception& error) {
      element.Fail(error.what());
    }
    if (std::find(counts.begin(), counts.end(), numbers.size()) == counts.end()) {
      element.Fail(fmt::format("{}=\"{}\" has {} numbers", name, text, numbers.size()));
    }
    return numbers;
  }
  void Pair(const char* name, Vec2& value) {
    if (const auto numbers = Numbers(name, {1, 2}); !numbers.empty()) value = {numbers[0], numbers.back()};
  }
  void One(const char* name, float& value) {
    if (const auto numbers = Numbers(name, {1}); !numbers.empty()) value = numbers[0];
  }

 private:
  Markup& element;
};

void TakeAnchor(Markup& element, Taker& take, RectAttributes& rect) {
  const std::string* text = element.Find("anchor");
  if (!text) {
    const bool placed = take.Has("position") || take.Has("size") || take.Has("width") || take.Has("height");
    if (placed) rect.anchorMin = rect.anchorMax = {0.5f, 0.5f};
    return;
  }
  for (const Anchor& anchor : anchors) {
    if (*text != anchor.name) continue;
    rect.anchorMin = anchor.min;
    rect.anchorMax = anchor.max;
    rect.pivot = anchor.pivot;
    element.Take("anchor");
    return;
  }
  const auto numbers = take.Numbers("anchor", {2, 4});
  rect.anchorMin = {numbers[0], numbers[1]};
  rect.anchorMax = numbers.size() == 4 ? Vec2{numbers[2], numbers[3]} : rect.anchorMin;
}
}  // namespace

RectAttributes RectAttributes::Take(Markup& element) {
  RectAttributes rect;
  Taker take(element);
  TakeAnchor(element, take, rect);
  take.Pair("pivot", rect.pivot);

  const bool stretchX = rect.anchorMin.x != rect.anchorMax.x, stretchY = rect.anchorMin.y != rect.anchorMax.y;
  rect.sizeDelta = {stretchX ? 0.0f : 100.0f, stretchY ? 0.0f : 100.0f};
  take.Pair("size", rect.sizeDelta);
  take.One("width", rect.sizeDelta.x);
  take.One("height", rect.sizeDelta.y);
  if (const auto place = take.Numbers("position", {2, 3}); !place.empty()) {
    rect.position = {place[0], place[1], place.size() == 3 ? place[2] : 0};
  }
  if (take.Has("margin")) {
    if (!stretchX && !stretchY) element.Fail("a margin needs an anchor that stretches");
    const auto m = take.Numbers("margin", {1, 2, 4});  // all; sides and ends; left, top, right, bottom
    const float left = m[0], top = m.size() > 1 ? m[1] : m[0];
    const float right = m.size() == 4 ? m[2] : left, bottom = m.size() == 4 ? m[3] : top;
    if (stretchX) {
      rect.sizeDelta.x = -left - right;
      rect.position.x = left + rect.sizeDelta.x * rect.pivot.x;
    }
    if (stretchY) {
      rect.sizeDelta.y = -top - bottom;
      rect.position.y = bottom + rect.sizeDelta.y * rect.pivot.y;
    }
  }
  if (const auto scale = take.Numbers("scale", {1, 2}); !scale.empty()) {
    rect.scale = {scale[0], scale.back(), 1};
  }
  if (const auto angle = take.Numbers("angle", {1, 3}); !angle.empty()) {
    rect.rotation =
        angle.size() == 1 ? Rotation::Angle(angle[0]) : Rotation::Angles({angle[0], angle[1], angle[2]});
  }
  return rect;
}

void RectAttributes::ApplyTo(RectTransform& rect) const {
  rect.SetAnchors(anchorMin, anchorMax);
  rect.SetPivot(pivot);
  rect.SetSizeDelta(sizeDelta);
  rect.SetAnchoredPosition3D(position);
  rect.SetScale(scale);
  rect.SetRotation(rotation);
}
