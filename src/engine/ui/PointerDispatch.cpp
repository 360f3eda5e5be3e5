#include "engine/ui/PointerDispatch.h"

#include "engine/core/World.h"
#include "engine/data/Log.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/SceneChange.h"
#include "engine/ui/Screen.h"
#include "engine/ui/ScrollView.h"

namespace {
// Taps that follow one another within these are a row. Who has tapped on for so long has seen what is there
// by now.
constexpr double rowPause = 0.5, longestRow = 2.1;
constexpr double doubleTap = 0.35;  // whoever waits longer means the second one, too
constexpr float rowWidth = 150;

bool Alive(const Ref<Object>& object) { return object && !object->Destroyed(); }

template <class Handler>
Object* Hearer(Object* from) {
  for (Object* object = from; object; object = object->Parent()) {
    for (auto& component : object->Components()) {
      if (component->Enabled() && dynamic_cast<Handler*>(component.get())) return object;
    }
  }
  return nullptr;
}

// One that fills the screen closes wherever one taps, as a picture does.
bool IsButton(const Object& object) {
  return object.Get<Control>() && object.rect.WorldRect().height < World::Current().ScreenSize().y;
}

// All its handlers of that kind; each may destroy the object.
template <class Handler, class Call>
void Tell(const Ref<Object>& object, Call&& call) {
  if (!Alive(object)) return;
  for (size_t i = 0; i < object->Components().size(); ++i) {
    Component& component = *object->Components()[i];
    auto* handler = dynamic_cast<Handler*>(&component);
    if (handler && component.Enabled()) Guarded(object->name, [&] { call(*handler); });
  }
}
}  // namespace

bool PointerDispatch::IsMeant(const Object& object, Vec2 place) const {
  constexpr float visible = 0.25f;
  const auto& change = World::Current().Get<SceneChange>();
  if (!change.Noticed(object.ShownSince()) || CanvasGroup::OpacityOf(object) < visible) return false;
  for (const Object* around = &object; around; around = around->Parent())
    if (const auto* list = around->Get<ScrollView>(); list && list->Runs()) return false;
  if (WasUncovered(object, place)) return false;
  const auto* control = object.Get<Control>();
  return !control || !control->costs || change.SeenSince(object.ShownSince()) < TappingSince(place);
}

bool PointerDispatch::TooEarly(Vec2 place) const {
  const Object* hearer = Hearer<ClickHandler>(screen.ObjectAt(place));
  return hearer && !IsMeant(*hearer, place);
}

// Now, unless this is one more of a row of taps.
double PointerDispatch::TappingSince(Vec2 place) const {
  const double now = World::Current().clock.time;
  const bool isRow = now - taps.last < rowPause && (place - taps.place).Length() < rowWidth;
  return isRow ? std::max(taps.first, now - longestRow) : now;
}

// It lay unseen behind what was tapped last, which has gone: a second tap still means the one that has gone.
// What costs something also waits for the end of a row of taps, after a button even of a slow one.
bool PointerDispatch::WasUncovered(const Object& object, Vec2 place) const {
  const auto* control = object.Get<Control>();
  const double now = World::Current().clock.time;
  const bool tapsOn = heard.isButton || now - taps.last < doubleTap;
  const double since = control && control->costs && tapsOn ? TappingSince(place) : now - doubleTap;
  if (heard.time < since || (place - heard.place).Length() >= rowWidth) return false;
  const auto isThere = [&](const Object& one) { return one.rect.WorldRect().Contains(heard.place); };
  const bool hasGone = !Alive(heard.by) || !heard.by->ActiveInHierarchy() || !isThere(*heard.by);
  return hasGone && isThere(object) && object.ShownSince() <= heard.time;
}

template <class Handler>
Object* PointerDispatch::Pressable(Object* from, Vec2 place) const {
  Object* object = Hearer<Handler>(from);
  return object && CanvasGroup::InputAllowed(*object) && IsMeant(*object, place) ? object : nullptr;
}

PointerDispatch::Gesture& PointerDispatch::Place(int id, Vec2 place) {
  const bool known = gestures.contains(id);
  Gesture& gesture = gestures[id];
  Pointer& pointer = gesture.pointer;
  pointer.id = id;
  pointer.delta = known ? place - pointer.position : Vec2{};
  pointer.position = place;
  return gesture;
}

void PointerDispatch::Hover(Gesture& gesture, Object* now) {
  gesture.pointer.hovered = now;
  Object* hearer = Hearer<HoverHandler>(now);
  if (hearer == gesture.hoverHearer) return;
  const Ref<Object> before = std::exchange(gesture.hoverHearer, Ref<Object>(hearer));
  Tell<HoverHandler>(before, [&](HoverHandler& handler) { handler.OnPointerExit(gesture.pointer); });
  Tell<HoverHandler>(gesture.hoverHearer,
                     [&](HoverHandler& handler) { handler.OnPointerEnter(gesture.pointer); });
}

void PointerDispatch::Down(int id, Vec2 place) {
  if (const auto found = gestures.find(id); found != gestures.end() && found->second.down) Cancel(id);
  Gesture& gesture = Place(id, place);
  Pointer& pointer = gesture.pointer;
  Object* under = screen.ObjectAt(place);
  pointer.pressPosition = place;
  if (under) gesture.spot = under->rect.ToWorld().InversePoint(place).Flat();
  pointer.pressTime = World::Current().clock.time;
  pointer.pressed = under;
  pointer.dragged = nullptr;
  pointer.dragging = false;
  pointer.clickAllowed = true;
  gesture.down = true;
  gesture.dragDecided = false;
  gesture.pressHearer = Pressable<PressHandler>(under, place);
  gesture.clickHearer = Pressable<ClickHandler>(under, place);
  taps = {place, TappingSince(place), pointer.pressTime};
  if (Object* by = gesture.clickHearer) heard = {by, IsButton(*by), place, pointer.pressTime};
  Hover(gesture, under);
  screen.pressed(pointer);
  Tell<PressHandler>(gesture.pressHearer, [&](PressHandler& handler) { handler.OnPointerDown(pointer); });
}

void PointerDispatch::Move(int id, Vec2 place) {
  Gesture& gesture = Place(id, place);
  Pointer& pointer = gesture.pointer;
  Hover(gesture, screen.ObjectAt(place));
  if (!gesture.down) return;
  if (!gesture.dragDecided && (place - pointer.pressPosition).Length() >= dragThreshold) BeginDrag(gesture);
  if (pointer.dragging)
    Tell<DragHandler>(pointer.dragged, [&](DragHandler& handler) { handler.OnDrag(pointer); });
  TellWatchers(gesture, &DragWatcher::OnDrag);
}

void PointerDispatch::BeginDrag(Gesture& gesture) {
  gesture.dragDecided = true;
  for (Object* from = gesture.pointer.pressed; Object* one = Hearer<DragWatcher>(from); from = one->Parent())
    gesture.watchers.push_back(one);
  OfferDrag(gesture);
  TellWatchers(gesture, &DragWatcher::OnBeginDrag);
}

void PointerDispatch::TellWatchers(Gesture& gesture, void (DragWatcher::*what)(Pointer&)) {
  for (size_t i = 0; i < gesture.watchers.size(); ++i) {
    Tell<DragWatcher>(gesture.watchers[i], [&](DragWatcher& watcher) { (watcher.*what)(gesture.pointer); });
  }
}

void PointerDispatch::OfferDrag(Gesture& gesture) {
  Pointer& pointer = gesture.pointer;
  Ref<Object> candidate = Alive(pointer.pressed) ? Hearer<DragHandler>(pointer.pressed) : nullptr;
  while (Alive(candidate)) {
    const Ref<Object> next = Hearer<DragHandler>(candidate->Parent());
    bool taken = false;
    Tell<DragHandler>(candidate,
                      [&](DragHandler& handler) { taken = handler.OnBeginDrag(pointer) || taken; });
    if (taken) {
      pointer.dragged = candidate;
      pointer.dragging = true;
      pointer.clickAllowed = false;
      // A button inside a list springs back when the list starts to move.
      if (gesture.pressHearer != candidate) Release(gesture);
      return;
    }
    candidate = next;
  }
}

void PointerDispatch::Release(Gesture& gesture) {
  const Ref<Object> hearer = std::exchange(gesture.pressHearer, nullptr);
  Tell<PressHandler>(hearer, [&](PressHandler& handler) { handler.OnPointerUp(gesture.pointer); });
}

void PointerDispatch::Up(int id, Vec2 place) {
  Gesture& gesture = Place(id, place);
  if (!gesture.down) return;
  End(gesture, Over(gesture));
}

// A button shrinks under the finger. One that was pressed at its edge still counts as under it.
Object* PointerDispatch::Over(const Gesture& gesture) {
  const Pointer& pointer = gesture.pointer;
  Object* over = screen.ObjectAt(pointer.position);
  if (gesture.dragDecided || !Alive(pointer.pressed) || over == pointer.pressed) return over;
  Object* now = screen.ObjectAt(pointer.pressed->rect.ToWorld().Point(gesture.spot).Flat());
  return now == pointer.pressed ? now : over;
}

void PointerDispatch::Cancel(int id) {
  const auto found = gestures.find(id);
  if (found == gestures.end() || !found->second.down) return;
  found->second.pointer.clickAllowed = false;
  End(found->second, nullptr);
}

// What has come since the press wasn't meant, though it looks the same.
bool PointerDispatch::IsStillThere(const Gesture& gesture, Object& under) {
  const Ref<Object>& meant = gesture.clickHearer;
  return meant && Hearer<ClickHandler>(&under) == meant && meant->ShownSince() < gesture.pointer.pressTime;
}

void PointerDispatch::End(Gesture& gesture, Object* over) {
  Pointer& pointer = gesture.pointer;
  gesture.down = false;
  const Ref<Object> target = over;
  pointer.hovered = over;
  Release(gesture);
  if (pointer.dragging) {
    if (Alive(target)) {
      Tell<DropHandler>(Hearer<DropHandler>(target), [&](DropHandler& handler) { handler.OnDrop(pointer); });
    }
    pointer.dragging = false;
    Tell<DragHandler>(pointer.dragged, [&](DragHandler& handler) { handler.OnEndDrag(pointer); });
  } else if (pointer.clickAllowed && Alive(target) && IsStillThere(gesture, *target)) {
    Tell<ClickHandler>(gesture.clickHearer, [&](ClickHandler& handler) { handler.OnPointerClick(pointer); });
  }
  TellWatchers(gesture, &DragWatcher::OnEndDrag);
  gesture.watchers.clear();
  pointer.dragged = nullptr;
  pointer.pressed = nullptr;
  if (!gesture.down) Hover(gesture, nullptr);  // a finger that is lifted is over nothing
}

bool PointerDispatch::Touched() const {
  return std::any_of(gestures.begin(), gestures.end(), [](auto& one) { return one.second.down; });
}

bool PointerDispatch::Holds(const Object& area) const {
  const auto isIn = [&](const Ref<Object>& thing) {
    return thing && thing != &area && thing->ActiveInHierarchy() && thing->IsInside(area);
  };
  return std::any_of(gestures.begin(), gestures.end(), [&](auto& one) {
    const Gesture& gesture = one.second;
    return gesture.down && (isIn(gesture.pressHearer) || isIn(gesture.pointer.dragged));
  });
}

void PointerDispatch::Wheel(int id, Vec2 place, Vec2 notches) {
  Gesture& gesture = Place(id, place);
  Tell<WheelHandler>(Hearer<WheelHandler>(screen.ObjectAt(place)),
                     [&](WheelHandler& handler) { handler.OnWheel(gesture.pointer, notches); });
}
