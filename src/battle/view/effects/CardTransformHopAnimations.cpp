#include "battle/view/effects/CardTransformHopAnimations.h"

#include "engine/core/Tween.h"

namespace {

struct Hop {
  std::string_view albums;
  TurnValue turn;
  float lift;    // upwards
  float nearer;  // grows by this part
};
const Hop hops[] = {
    {"SPA", {35, 0, 0}, 0, 0.04f},     {"SEA SCI", {-35, 0, 0}, 0, 0.04f}, {"ARTS", {10, 0, 0}, 0, 0.12f},
    {"PAL EXP", {10, 0, 0}, 0, 0.22f}, {"LOL", {0, 0, 12}, 70, 0.05f},     {"GEO TECH", {0, 0, 0}, 0, 0.14f},
};

}  // namespace

void CardTransformHopAnimations::PlayCardHop(Object& card, const std::string& albumKey) {
  constexpr double half = 0.17;
  const auto* hop = std::ranges::find_if(
      hops, [&](const Hop& one) { return one.albums.find(albumKey) != std::string_view::npos; });
  if (hop == std::end(hops)) return;
  const auto thereAndBack = [](Tween tween) {
    tween.Relative().Ease(Easing::OutSine).Loops(2, Loop::ThereAndBack);
  };
  thereAndBack(TweenTo(card, Property::Rotation, hop->turn, half));
  thereAndBack(TweenTo(card, Property::AnchoredY, hop->lift, half));
  thereAndBack(TweenTo(card, Property::Scale, hop->nearer, half));
}
