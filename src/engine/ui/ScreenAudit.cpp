#include "engine/ui/ScreenAudit.h"

#include "engine/core/World.h"
#include "engine/ui/Control.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Screen.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace {

std::string PathOf(const Object& object) {
  const Object* parent = object.Parent();
  return parent && parent->Parent() ? PathOf(*parent) + "/" + object.name : object.name;
}

bool Seen(const Object& object) {
  for (const Object* one = &object; one; one = one->Parent()) {
    const auto* group = one->Get<CanvasGroup>();
    if (group && group->opacity == 0) return false;
  }
  return true;
}

// Every word whole, within the box.
bool Fits(const Text& text) {
  constexpr float freeRim = 0.5f;  // of the size: what most letters leave free above and below them
  constexpr char32_t dots = 0x2026;
  const TextLayout& layout = text.Layout();
  const Vec2 box = text.object().rect.Size();
  if (layout.extent.x > box.x + 1 || layout.extent.y - freeRim * layout.size > box.y + 1) return false;
  const auto breaksWord = [&](const TextLayout::Line& line) {
    if (line.first == 0 || line.first >= layout.characters.size()) return false;
    const TextLayout::Character& before = layout.characters[line.first - 1];
    return !before.blank && before.code != U'-';
  };
  if (std::ranges::any_of(layout.lines, breaksWord)) return false;
  const bool shortened = !layout.characters.empty() && layout.characters.back().code == dots;
  return !shortened || text.PlainText().ends_with("…");
}

// Some of its letters lie beyond the screen's edge, and nothing brings them into view.
bool IsCutByScreen(const Text& text) {
  const Rect screen = World::Current().Root().rect.WorldRect();
  const Placement toWorld = text.object().rect.ToWorld();
  const auto count = static_cast<size_t>(text.CharacterCount());
  size_t seen = 0;
  for (size_t i = 0; i < count; ++i) seen += screen.Contains(toWorld.Point(text.Caret(i).Center()).Flat());
  return seen > 0 && seen < count && !text.object().GetInParent<ScrollView>();
}

// All texts as they read when there are so many seconds to tell of.
std::vector<std::string> TextFaults(int64_t seconds) {
  World& world = World::Current();
  const std::vector<Text*> texts = world.FindAll<Text>();
  std::vector<std::pair<Text*, TimedText>> shown;
  for (Text* text : texts) {
    const TimedText& now = text->Timed();
    if (!now.words) continue;
    std::string then = now.words(std::min(seconds, now.longest));
    std::ranges::replace_if(
        then, [](char letter) { return letter >= '1' && letter <= '9'; }, '0');  // the widest digit
    shown.emplace_back(text, now);
    text->SetText(std::move(then));
  }
  Layout::RebuildNow(world.Root());
  std::vector<std::string> faults;
  for (const Text* text : texts) {
    if (text->GetText().empty() || !Seen(text->object())) continue;
    const char* fault = !Fits(*text)           ? "doesn't fit"
                        : IsCutByScreen(*text) ? "leaves the screen in"
                                               : nullptr;
    if (fault) faults.push_back(fmt::format("'{}' {} {}", text->PlainText(), fault, PathOf(text->object())));
  }
  for (auto& [text, now] : shown) text->SetText(std::move(now));
  Layout::RebuildNow(world.Root());
  return faults;
}

// What the masks around an object leave of the screen.
Rect WindowOf(const Object& object) {
  Rect window = World::Current().Root().rect.WorldRect();
  for (const Object* one = object.Parent(); one; one = one->Parent()) {
    if (one->Get<MaskArea>()) window = window.Intersection(one->rect.WorldRect());
  }
  return window;
}

// Touched from its middle to the four sides, as far as it has to reach.
std::string MissedSide(const Control& control) {
  constexpr float reach = DrawOrder::fingerSize / 2 - 1;
  auto& screen = World::Current().Get<Screen>();
  const Vec2 middle = control.object().rect.WorldRect().Center();
  const Rect window = WindowOf(control.object());
  const auto touches = [&](Vec2 place) {
    const Object* hit = screen.ObjectAt(place);
    return hit && hit->IsInside(control.object());
  };
  if (!window.Contains(middle) || !touches(middle)) return "";  // out of view, or behind something
  constexpr std::pair<const char*, Vec2> sides[]{
      {"left", {-reach, 0}}, {"right", {reach, 0}}, {"top", {0, reach}}, {"bottom", {0, -reach}}};
  for (const auto& [side, away] : sides)
    if (window.Contains(middle + away) && !touches(middle + away)) return side;
  return "";
}

bool HearsTouches(const Object& object) {
  for (const Object* one = &object; one; one = one->Parent())
    for (const auto& component : one->Components())
      if (dynamic_cast<ClickHandler*>(component.get()) || dynamic_cast<DragHandler*>(component.get()))
        return true;
  return false;
}

// What keeps touches from the button below it and does nothing with them itself. A panel with buttons of its
// own is a window, and means to. They are let through on the way down.
Graphic* DeadCover(Vec2 place, std::vector<Graphic*>& passed) {
  auto& screen = World::Current().Get<Screen>();
  const size_t first = passed.size();
  Object* hit = screen.ObjectAt(place);
  for (; hit && !HearsTouches(*hit); hit = screen.ObjectAt(place)) {
    auto* graphic = hit->Get<Graphic>();
    if (!graphic || !graphic->takesTouches || hit->GetInChildren<Control>(false)) return nullptr;
    graphic->takesTouches = false;
    passed.push_back(graphic);
  }
  return hit && hit->GetInParent<Control>() && passed.size() > first ? passed[first] : nullptr;
}

std::vector<std::string> DeadCovers() {
  std::vector<std::string> faults;
  std::vector<Graphic*> passed;
  const Rect whole = World::Current().Root().rect.WorldRect();
  for (const Graphic* graphic : World::Current().FindAll<Graphic>()) {
    const Vec2 middle = graphic->object().rect.WorldRect().Center();
    if (!graphic->takesTouches || !whole.Contains(middle)) continue;
    if (const Graphic* cover = DeadCover(middle, passed))
      faults.push_back(PathOf(cover->object()) + " takes the touches of what it covers");
  }
  for (Graphic* graphic : passed) graphic->takesTouches = true;
  return faults;
}

}  // namespace

std::vector<std::string> ScreenAudit::CutTexts() {
  std::vector<std::string> faults;
  // Two digits in each unit. As a date the last one lies in September, the month with the longest name.
  constexpr int64_t minute = 60, hour = 60 * minute, day = 24 * hour;
  constexpr int64_t moments[]{10, 10 * minute + 10, 10 * hour + 10 * minute, 6 * day + 10 * hour, 260 * day};
  for (const int64_t seconds : moments)
    for (std::string& fault : TextFaults(seconds))
      if (std::ranges::find(faults, fault) == faults.end()) faults.push_back(std::move(fault));
  return faults;
}

std::vector<std::string> ScreenAudit::Faults() {
  std::vector<std::string> faults = CutTexts();
  for (const Control* control : World::Current().FindAll<Control>()) {
    const std::string side = MissedSide(*control);
    if (!side.empty())
      faults.push_back(fmt::format("{} is hard to touch at its {}", PathOf(control->object()), side));
  }
  std::ranges::move(DeadCovers(), std::back_inserter(faults));
  return faults;
}
