/*
 * Scrolls a child under a mask by drag, wheel, coasting or tween. Two axes hold the true position;
 * the child's anchored position is only derived from it in Moved, which also tells the listeners.
 * Measure has to refresh the ends before a position is clamped against them, so the entry points
 * call it first. Either a glide or the axes' own Step moves the content in a frame, and a new
 * drag, press or wheel turn ends whatever was running.
 */
#include "engine/ui/ScrollView.h"

#include "engine/core/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Screen.h"

namespace {
constexpr float wheelStep = 160;
}

// A copy takes the settings alone. Content, mask, glide and finger start empty, so it finds its
// own child and never moves that of the original.
ScrollView::ScrollView(const ScrollView& other)
    : Graphic(other),
      horizontal(other.horizontal),
      vertical(other.vertical),
      elastic(other.elastic),
      inertia(other.inertia),
      fade(other.fade) {}

void ScrollView::Bind(Binder& bind) {
  Graphic::Bind(bind);
  std::string direction;
  bind.Value("direction", direction).Value("elastic", elastic).Value("inertia", inertia);
  float length = -1;
  bind.Value("fade", length);
  // A negative length leaves the fade as it was, so 0 can still switch it off.
  if (length >= 0) fade = length;
  if (direction.empty()) return;
  if (direction != "horizontal" && direction != "vertical" && direction != "both")
    throw std::runtime_error("direction is horizontal, vertical or both");
  horizontal = direction != "vertical";
  vertical = direction != "horizontal";
}

void ScrollView::Awake() {
  world().Get<Screen>().pressed.Add(this, &ScrollView::StopUnder);
  mask = object().Get<MaskArea>();
  if (mask) return;
  mask = object().Add<MaskArea>();
  mask->rectangle = true;
}

void ScrollView::FadeEdges() {
  if (!mask) return;
  constexpr float usual = 48;
  const auto length = [](const ScrollAxis& axis, double beyond, float most) {
    return axis.endless ? most : std::clamp(static_cast<float>(beyond), 0.0f, most);
  };
  // Each fade is no longer than what lies hidden there: an upright list at 10 of 200 fades over 10
  // units at the top and 48 at the bottom, and at rest on an end not at all.
  const float across = horizontal ? fade.value_or(0) : 0, up = vertical ? fade.value_or(usual) : 0;
  constexpr float shadows = 48;  // of what lies in it, across the way it scrolls
  mask->overhang = {horizontal ? 0 : shadows, vertical ? 0 : shadows};
  mask->fade = {length(x, x.Position(), across), length(y, y.Position(), up),
                length(x, x.end - x.Position(), across), length(y, y.end - y.Position(), up)};
}

// Hangs the content by its start, so that it stays there when it grows.
void ScrollView::HoldContent() {
  content = object().FirstChild();
  if (!content) return;
  RectTransform& rect = content->rect;
  // The size is taken before the anchors change and set again below, because a stretched rect gets
  // its size from its anchors.
  const Vec2 size = rect.Size();
  Vec2 low = rect.AnchorMin(), high = rect.AnchorMax(), pivot = rect.Pivot();
  if (horizontal) low.x = high.x = pivot.x = 0;
  if (vertical) low.y = high.y = pivot.y = 1;
  rect.SetAnchors(low, high);
  rect.SetPivot(pivot);
  const Vec2 place = rect.AnchoredPosition();
  rect.SetAnchoredPosition({horizontal ? 0 : place.x, vertical ? 0 : place.y});
  if (horizontal) rect.SetWidth(size.x);
  if (vertical) rect.SetHeight(size.y);
}

Vec2 ScrollView::ScrollPosition() const {
  return {static_cast<float>(x.Position()), static_cast<float>(y.Position())};
}

Vec2 ScrollView::ScrollEnd() const { return {static_cast<float>(x.end), static_cast<float>(y.end)}; }

void ScrollView::SetScrollPosition(Vec2 place) {
  StopScrolling();
  Measure();
  const double oldX = x.Position(), oldY = y.Position();
  x.Set(x.Clamped(place.x));
  y.Set(y.Clamped(place.y));
  // Listeners hear nothing when the place stays the same.
  if (x.Position() != oldX || y.Position() != oldY) Moved();
}

Tween ScrollView::GlideBy(double wayX, double wayY, double seconds, Easing easing) {
  StopScrolling();
  const double startX = x.Position(), startY = y.Position();
  // Runs over the part from 0 to 1 with the starts captured, so both axes arrive together. Nothing
  // is clamped on the way; ScrollTo clamps the goal beforehand.
  glide = TweenValue(this, 0.0, 1.0, seconds, [=, this](double part) {
    x.Set(startX + wayX * part);
    y.Set(startY + wayY * part);
    Moved();
  });
  return glide.Ease(std::move(easing));
}

Tween ScrollView::ScrollTo(Vec2 place, double seconds, Easing easing) {
  Measure();
  return GlideBy(x.Clamped(place.x) - x.Position(), y.Clamped(place.y) - y.Position(), seconds,
                 std::move(easing));
}

Tween ScrollView::ScrollIntoView(Object& part, double seconds) {
  const Rect window = object().rect.WorldRect(), wanted = part.rect.WorldRect();
  const auto way = [](float low, float high, float from, float to) {
    // In a window from 0 to 100, a part from 120 to 150 needs 50, just enough to show its end. One
    // that starts before the window, or is longer than it, is aligned by its start.
    return to - from > high - low || from < low ? from - low : to > high ? to - high : 0;
  };
  const float right = way(window.x, window.Right(), wanted.x, wanted.Right());
  // Negated because y points up while positions count downward; the top edge thus serves as the
  // start.
  const float down = way(-window.Bottom(), -window.y, -wanted.Bottom(), -wanted.y);
  return ScrollTo(ScrollPosition() + Vec2{horizontal ? right : 0, vertical ? down : 0}, seconds);
}

void ScrollView::StopScrolling() {
  glide.Kill();
  x.Stop();
  y.Stop();
}

void ScrollView::Measure() {
  // The child is looked up only while none is held. Without one the length is zero and both ends
  // are 0.
  if (!content) HoldContent();
  SetLength(content ? content->rect.Size() : Vec2{});
}

void ScrollView::SetLength(Vec2 size) {
  const Vec2 window = object().rect.Size();
  // At least 1, because the axis divides by its view.
  x.view = std::max(window.x, 1.0f);
  y.view = std::max(window.y, 1.0f);
  x.end = horizontal ? std::max(size.x - window.x, 0.0f) : 0;
  y.end = vertical ? std::max(size.y - window.y, 0.0f) : 0;
  x.elastic = y.elastic = elastic;
  x.inertia = y.inertia = inertia;
}

void ScrollView::Moved() {
  if (content) {
    const Vec2 place = content->rect.AnchoredPosition(), scroll = ScrollPosition();
    // The signs differ because x points right and y up: scrolling on moves the content left, or
    // upward.
    content->rect.SetAnchoredPosition({horizontal ? -scroll.x : place.x, vertical ? scroll.y : place.y});
  }
  scrolled(ScrollPosition());
}

void ScrollView::Update() {
  // Measured every frame, since the content may have grown or shrunk. If the end now lies before
  // the position, Step brings it back.
  Measure();
  const double seconds = world().clock.delta, oldX = x.Position(), oldY = y.Position();
  // A glide sets the positions itself; a Step beside it would move them twice.
  if (!glide.Alive()) {
    x.Step(seconds);
    y.Step(seconds);
  }
  if (x.Position() != oldX || y.Position() != oldY) Moved();
  TellScrolling();
  FadeEdges();
}

void ScrollView::TellScrolling() {
  const bool now = finger >= 0 || glide.Alive() || x.Moving() || y.Moving();
  // Stores the new state before telling, and tells only when it differs from the last.
  if (std::exchange(scrolling, now) != now) scrollingChanged(now);
}

void ScrollView::OnDisable() {
  // A finger still noted here would make OnBeginDrag refuse the next drag.
  finger = -1;
  x.EndDrag();
  y.EndDrag();
  StopScrolling();
}

// --- Fingers ---

bool ScrollView::Runs() const {
  constexpr double visibly = 150;  // units a second
  return std::max(std::abs(x.Velocity()), std::abs(y.Velocity())) > visibly;
}

// Also when what lies there hears the press.
void ScrollView::StopUnder(const Pointer& finger) {
  // Ends the coasting only: a glide runs on, and content beyond an end still springs back.
  if (!finger.pressed || !finger.pressed->IsInside(object())) return;
  x.Stop();
  y.Stop();
}

bool ScrollView::OnBeginDrag(Pointer& pointer) {
  if (finger >= 0) return false;
  const Vec2 way = pointer.position - pointer.pressPosition;
  // The longer part of the way decides: 30 across and 20 down is sideways, which an upright list
  // refuses. Equal parts count as upright.
  const bool sideways = std::abs(way.x) > std::abs(way.y);
  if (sideways ? !horizontal : !vertical) return false;
  StopScrolling();
  Measure();
  finger = pointer.id;
  if (horizontal) x.BeginDrag();
  if (vertical) y.BeginDrag();
  dragBegan();
  return true;
}

void ScrollView::OnDrag(Pointer& pointer) {
  if (pointer.id != finger) return;
  const double oldX = x.Position(), oldY = y.Position();
  // At half scale, a finger's way of 10 becomes 20 units of the content, which so stays under the
  // finger. The lower bound limits the factor to 100.
  const float units = 1 / std::max(object().rect.ToWorld().right.Length(), 0.01f);  // it may be shown scaled
  // An axis that didn't begin a drag ignores this, so neither direction has to be checked.
  x.DragBy(-pointer.delta.x * units);
  y.DragBy(pointer.delta.y * units);
  if (x.Position() != oldX || y.Position() != oldY) Moved();
}

void ScrollView::OnEndDrag(Pointer& pointer) {
  if (pointer.id != finger) return;
  finger = -1;
  x.EndDrag();
  y.EndDrag();
  dragEnded();
}

void ScrollView::OnWheel(Pointer&, Vec2 notches) {
  StopScrolling();
  Measure();
  // A mouse has one wheel: it also moves what only goes sideways.
  const float sideways = vertical ? notches.x : notches.x - notches.y;
  // With notches.y at -1, an upright list moves on by 160, and one that only goes sideways moves
  // 160 to the right.
  const Vec2 way{horizontal ? sideways * wheelStep : 0, vertical ? -notches.y * wheelStep : 0};
  // Clamped, so a wheel never pulls beyond the ends as a finger can.
  x.Set(x.Clamped(x.Position() + way.x));
  y.Set(y.Clamped(y.Position() + way.y));
  Moved();
}
