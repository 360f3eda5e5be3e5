#include "ui/widgets/Carry.h"

#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Control.h"
#include "engine/ui/ScrollView.h"
#include "ui/widgets/CarryTarget.h"

namespace {

Registered<Carry> registered;

constexpr double flight = 0.2;        // seconds
constexpr float quickness = 18;       // with which it comes under the finger
constexpr float partOfTarget = 0.8f;  // that it may cover while it is held over one

// Also above the popup that it lies in.
void RaiseAboveAll(Object& thing) {
  auto& canvas = thing.GetOrAdd<Canvas>();
  canvas.SetSorting(0, "Carried");
  for (const Object* around = thing.Parent(); around; around = around->Parent()) {
    const auto* layer = around->Get<Canvas>();
    if (!layer || !layer->sorts || layer->layer <= canvas.layer) continue;
    canvas.layer = layer->layer;
    canvas.order = layer->order + 1;
  }
}

}  // namespace

void Carry::Bind(Binder& bind) { bind.Value("holdTime", holdTime).Value("carriedScale", carriedScale); }

void Carry::Awake() {
  world().paused.Add(this, [this](bool) { PutBack(); });
}

// --- Taking it up ---

void Carry::OnPointerDown(Pointer& pointer) {
  if (holdTime > 0 && !Carried()) hold = After(holdTime, [this, pointer] { Lift(pointer); });
}

void Carry::OnPointerUp(Pointer& pointer) {
  hold.Cancel();
  if (pointer.id != finger) return;
  pointer.clickAllowed = false;
  if (!pointer.dragging) PutBack();  // held, but never moved
}

bool Carry::FreeToGo(Vec2 way) const {
  const bool sideways = std::abs(way.x) > std::abs(way.y);
  for (const Object* around = &object(); around; around = around->Parent()) {
    const auto* list = around->Get<ScrollView>();
    if (list && (sideways ? list->horizontal : list->vertical)) return false;
  }
  return true;
}

bool Carry::OnBeginDrag(Pointer& pointer) {
  if (!Carried() && FreeToGo(pointer.position - pointer.pressPosition)) Lift(pointer);
  return pointer.id == finger;
}

void Carry::Lift(const Pointer& pointer) {
  hold.Cancel();
  if (Carried() || !ActiveAndEnabled() || (allowed && !allowed())) return;
  for (Control* control : object().GetAllInChildren<Control>()) control->LetGo();
  if (!aloft) {
    restPlace = object().rect.AnchoredPosition3D();
    restScale = object().rect.LocalScale();
    home = object().Parent();
  }
  KillTweens(*this);
  aloft = true;
  finger = pointer.id;
  place = pointer.position;
  shownPlace = object().rect.AnchoredPosition3D();
  grip = object().rect.WorldRect().Center() - place;
  // Out of every list that would cut it off. What lies below it is to see the finger.
  RaiseAboveAll(object());
  object().GetOrAdd<CanvasGroup>().blocksTouches = false;
  lifted();
}

// --- On the way ---

void Carry::OnDrag(Pointer& pointer) {
  if (pointer.id != finger) return;
  place = pointer.position;
  LookAt(TargetUnder(pointer));
  if (target) target->heldOver(*this);
}

CarryTarget* Carry::TargetUnder(const Pointer& pointer) const {
  auto* found = pointer.hovered ? pointer.hovered->GetInParent<CarryTarget>() : nullptr;
  return found && (!found->takes || found->takes(*this)) ? found : nullptr;
}

void Carry::LookAt(CarryTarget* next) {
  if (target.Get() == next) return;
  if (target) target->Light(false);
  target = next;
  if (target) target->Light(true);
}

void Carry::Update() {
  if (!Carried()) return;
  const float part = 1 - std::exp(-quickness * static_cast<float>(world().clock.delta));
  grip = grip * (1 - part);
  RectTransform& rect = object().rect;
  // Its list has moved it meanwhile.
  if (rect.AnchoredPosition3D() != shownPlace && object().Parent() == home)
    restPlace = rect.AnchoredPosition3D();
  float wanted = carriedScale;
  if (target) {  // the player is to see where it would go
    const Rect room = target->object().rect.WorldRect();
    const Vec2 size = rect.Size() * object().Parent()->rect.ToWorld().right.Length();
    wanted = std::min({wanted, partOfTarget * room.width / size.x, partOfTarget * room.height / size.y});
  }
  const float scale = rect.LocalScale().x;
  rect.SetScale(scale + (restScale.x * wanted - scale) * part);
  const Vec2 way = place + grip - rect.WorldRect().Center();
  const Vec3 now = rect.Position();
  rect.SetPosition({now.x + way.x, now.y + way.y, now.z});
  shownPlace = rect.AnchoredPosition3D();
}

// --- Letting go ---

void Carry::OnEndDrag(Pointer& pointer) {
  if (pointer.id != finger) return;
  LookAt(TargetUnder(pointer));
  const Ref<CarryTarget> taker = target;
  LetGo();
  if (!taker) return Settle();
  taker->dropped(*this);
  if (!aloft) return;  // it was hidden there
  object().Parent() == home ? Rest() : Settle();
}

void Carry::LetGo() {
  LookAt(nullptr);
  if (std::exchange(finger, -1) >= 0) released();
}

bool Carry::IsOver(const Object& thing) const {
  return thing.rect.WorldRect().Contains(object().rect.WorldRect().Center());
}

void Carry::PutBack() {
  if (!Carried()) return;
  LetGo();
  Settle();
}

void Carry::Settle() {
  if (object().Parent() != home) restPlace = {};
  TweenTo(
      *this, [this] { return object().rect.LocalScale(); },
      [this](Vec3 scale) { object().rect.SetScale(scale); }, restScale, flight);
  TweenTo(
      *this, [this] { return object().rect.AnchoredPosition3D(); },
      [this](Vec3 now) { object().rect.SetAnchoredPosition3D(now); }, restPlace, flight)
      .OnComplete([this] { Rest(); });
}

void Carry::Rest() {
  if (!std::exchange(aloft, false)) return;
  KillTweens(*this);
  object().rect.SetAnchoredPosition3D(object().Parent() == home ? restPlace : Vec3{});
  object().rect.SetScale(restScale);
  object().Get<Canvas>()->FollowTree();
  object().Get<CanvasGroup>()->blocksTouches = true;
  object().MarkLayout();
  settled();
}

void Carry::OnDisable() {
  hold.Cancel();
  LetGo();
  Rest();
}
