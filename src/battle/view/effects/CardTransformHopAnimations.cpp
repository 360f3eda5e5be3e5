#include "battle/view/effects/CardTransformHopAnimations.h"

#include "battle/view/GameCardManagerView.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<CardTransformHopAnimations> registered;

using Type = CardTransformHopAnimations::HopAnimationType;

constexpr std::pair<std::string_view, Type> albumStyles[] = {
    {"SPA", Type::LiftTop},  {"SEA", Type::LiftBottom}, {"SCI", Type::LiftBottom},  {"ARTS", Type::SmallHop},
    {"PAL", Type::BigStomp}, {"EXP", Type::BigStomp},   {"LOL", Type::SwipeForward}};

// One movement of a hop: to a turn in degrees, a height, or a size as if it came nearer.
struct Step {
  enum { Turn, Height, Size } kind;
  double at, seconds;
  Vec3 to;
  Easing ease;
};
struct Style {
  float pivot;  // it turns about its bottom, 0, to its top, 1
  std::vector<Step> steps;
};

Style Lift(float pivot, float degrees) {
  return {pivot,
          {{Step::Turn, 0, 0.35, {degrees, 0, 0}, Easing::InSine},
           {Step::Turn, 0.425, 0.075, {}, Easing::InSine}}};
}
Style Hop(float size) {
  return {0.5f,
          {{Step::Turn, 0, 0.2, {10, 0, 0}, Easing::InSine},
           {Step::Size, 0, 0.5, {size, size, 1}, Easing::OutSine},
           {Step::Turn, 0.2, 0.4, {-10, 0, 0}, Easing::InSine},
           {Step::Size, 0.6, 0.5, {1, 1, 1}, Easing::InSine},
           {Step::Turn, 0.6, 0.2, {}, Easing::InSine}}};
}
const Style styles[] = {  // by HopAnimationType
    Lift(1, 50),
    Lift(0, -50),
    Hop(1.09f),
    Hop(1.2f),
    {0.5f,
     {{Step::Height, 0, 0.5, {0, 160, 0}, Easing::OutBack},
      {Step::Turn, 0, 0.45, {0, 0, 15}, Easing::OutSine},
      {Step::Turn, 0.5, 0.4, {}, Easing::InSine},
      {Step::Height, 0.6, 0.5, {}, Easing::OutCubic}}}};

Tween Play(Object& card, const Step& step) {
  switch (step.kind) {
    case Step::Turn:
      return TweenTo(card, Property::Rotation, step.to, step.seconds);
    case Step::Height:
      return TweenTo(card, Property::AnchoredY, step.to.y, step.seconds);
    default:
      return TweenTo(card, Property::Scale, step.to, step.seconds);
  }
}
}  // namespace

void CardTransformHopAnimations::Bind(Binder& bind) {
  bind.Choice("hopType", hopType, {"liftTop", "liftBottom", "smallHop", "bigStomp", "swipeForward"});
}

void CardTransformHopAnimations::InitialiseAnimationTypeFromAlbum(const std::string& albumKey) {
  for (const auto& [album, style] : albumStyles)
    if (album == albumKey) hopType = style;
}

bool CardTransformHopAnimations::IsInPlaySlot() const {
  const auto* view = object().GetInParent<GameCardManagerView>();
  return view && view->gameCard && view->gameCard->position == CardPosition::IN_PLAY;
}

void CardTransformHopAnimations::PlayCardHop() {
  if (!IsInPlaySlot()) return;
  ResetPosition();
  const Style& style = styles[static_cast<size_t>(hopType)];
  object().rect.SetPivot({0.5f, style.pivot});
  Sequence steps(object());
  for (const Step& step : style.steps) steps.Insert(step.at, Play(object(), step).Ease(step.ease));
  hop = steps;
}
