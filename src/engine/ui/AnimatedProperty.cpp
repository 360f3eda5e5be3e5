#include "engine/ui/AnimatedProperty.h"

#include <map>
#include <stdexcept>

#include "engine/core/Binder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

namespace {
template <class Change>
AnimatedValue Each(const AnimatedValue& value, Change&& change) {
  AnimatedValue result;
  for (size_t i = 0; i < 4; ++i) result.numbers[i] = change(value.numbers[i], i);
  return result;
}

std::map<std::string, AnimatedProperty, std::less<>>& All() {
  static std::map<std::string, AnimatedProperty, std::less<>> all;
  return all;
}

float Opacity(Object& object) {
  if (const auto* group = object.Get<CanvasGroup>()) return group->opacity;
  const auto* graphic = object.Get<Graphic>();
  return graphic ? graphic->color.a : 1;
}
void SetOpacity(Object& object, float opacity) {
  if (auto* group = object.Get<CanvasGroup>()) {
    group->opacity = opacity;
  } else if (auto* graphic = object.Get<Graphic>()) {
    graphic->color.a = opacity;
  }
}

void AddOwn() {
  const auto add = [](const char* name, auto property) { AnimatedProperty::Add<Object>(name, property); };
  add("position", Property::AnchoredPosition);
  add("x", Property::AnchoredX);
  add("y", Property::AnchoredY);
  add("localPosition", Property::LocalPosition);
  add("size", Property::SizeDelta);
  add("width", Property::Width);
  add("height", Property::Height);
  add("anchorMin", Property::AnchorMin);
  add("anchorMax", Property::AnchorMax);
  add("offsetMin", Property::OffsetMin);
  add("offsetMax", Property::OffsetMax);
  add("pivot", Property::Pivot);
  add("scale", Property::Scale);
  add("scaleX", Property::ScaleX);
  add("scaleY", Property::ScaleY);
  add("rotation", Property::RotationLongWay);
  AnimatedProperty::Add<Graphic>("color", Property::Color);
  AnimatedProperty::Add<Image>("fill", Property::Fill);
  AnimatedProperty::Add<Object>("opacity", Opacity, SetOpacity);
  AnimatedProperty::Add<Object>(
      "active", [](Object& object) { return object.ActiveSelf() ? 1.0f : 0.0f; },
      [](Object& object, float value) { object.SetActive(value >= 0.5f); });
}
}  // namespace

AnimatedValue AnimatedValue::operator+(const AnimatedValue& other) const {
  return Each(*this, [&](float number, size_t i) { return number + other.numbers[i]; });
}
AnimatedValue AnimatedValue::operator-(const AnimatedValue& other) const {
  return Each(*this, [&](float number, size_t i) { return number - other.numbers[i]; });
}
AnimatedValue AnimatedValue::operator*(float factor) const {
  return Each(*this, [&](float number, size_t) { return number * factor; });
}

void AnimatedProperty::Add(AnimatedProperty property) {
  const std::string name = property.name;
  All().insert_or_assign(name, std::move(property));
}

const AnimatedProperty& AnimatedProperty::Named(std::string_view name) {
  static const bool added = (AddOwn(), true);
  const auto found = All().find(name);
  if (!added || found == All().end())
    throw std::runtime_error(fmt::format("nothing named '{}' can be animated", name));
  return found->second;
}

AnimatedValue AnimatedProperty::Parse(std::string_view text) const {
  AnimatedValue value;
  auto& numbers = value.numbers;
  if (size == 4 && text.find('#') != std::string_view::npos) {
    Color color;
    Binder::Parse(name.c_str(), text, color);
    return {{color.r, color.g, color.b, color.a}};
  }
  int count = 0;
  for (size_t start = 0; (start = text.find_first_not_of(' ', start)) != std::string_view::npos; ++count) {
    const size_t end = std::min(text.find(' ', start), text.size());
    if (count == size) throw std::runtime_error(fmt::format("'{}' has {} numbers at most", name, size));
    Binder::Parse(name.c_str(), text.substr(start, end - start), numbers[count]);
    start = end;
  }
  if (count == size) return value;
  if (count == 1 && name == "rotation") return {{0, 0, numbers[0]}};
  if (count == 1 && name == "scale") return {{numbers[0], numbers[0], numbers[0]}};
  if (count == 2 && size == 3) return {{numbers[0], numbers[1], name == "scale" ? 1.0f : 0.0f}};
  throw std::runtime_error(fmt::format("'{}' needs {} numbers: \"{}\"", name, size, text));
}
