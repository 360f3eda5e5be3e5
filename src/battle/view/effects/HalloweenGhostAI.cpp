#include "battle/view/effects/HalloweenGhostAI.h"

#include "engine/core/Sequence.h"
#include "engine/data/Random.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<HalloweenGhostAI> registered;

constexpr const char* refereesTrigger = "AnimationTrigger";
constexpr double WalkSpeed = 10, RunSpeed = 5;  // seconds for the whole way
constexpr double fadeTime = 0.5, FadeInDelay = 0.8;
constexpr double MinScaredTimeout = 4, MaxScaredTimeout = 6;
}  // namespace

void HalloweenGhostAI::Bind(Binder& bind) {
  bind("ghostImage", ghostImage);
  bind.Value("happyGhost", happyGhost).Value("scaredGhost", scaredGhost);
  bind.Value("turnTriggerName", turnTriggerName).Value("willStartGoingLeft", willStartGoingLeft);
  ghostAnimator = object().Get<Clips>();
}

void HalloweenGhostAI::Start() {
  leftPatrolPoint = object().Parent()->Child("leftPatrolPoint");
  rightPatrolPoint = object().Parent()->Child("rightPatrolPoint");
  refereeTransform = world().Find(refereesTrigger);
  behind = object().Parent();
  inFront = world().Find("ghostsInFront");
  if (!inFront) inFront = behind;
  object().Get<TriggerVolume>()->entered.Add(this, [this](TriggerVolume& other) { OnTriggerEnter(other); });
  headsLeft = willStartGoingLeft;
  BeginJourney();
}

void HalloweenGhostAI::BeginJourney() {
  constexpr double shortest = 0.001;  // part of the way
  currentStartPoint = object().rect.Position();
  currentJourneyStartTime = world().clock.time;
  const auto distance = [](Vec3 from, Vec3 to) { return (to - from).Flat().Length(); };
  const double part =
      distance(currentStartPoint, Target().rect.Position()) /
      std::max(1.0f, distance(leftPatrolPoint->rect.Position(), rightPatrolPoint->rect.Position()));
  currentTravelTime = (isScared ? RunSpeed : WalkSpeed) * std::clamp(part, shortest, 1.0);
}

void HalloweenGhostAI::Update() {
  WatchReferee();
  const auto part = static_cast<float>((world().clock.time - currentJourneyStartTime) / currentTravelTime);
  const Vec3 target = Target().rect.Position();
  object().rect.SetPosition(currentStartPoint + (target - currentStartPoint) * std::min(part, 1.0f));
  if (part >= 1) Turn();
}

void HalloweenGhostAI::Turn() {
  ghostAnimator->SetTrigger(turnTriggerName);
  headsLeft = !headsLeft;
  BeginJourney();
}

void HalloweenGhostAI::WatchReferee() {
  if (!refereeTransform) return;
  const Vec3 referee = refereeTransform->rect.Position();
  refereeWalks = std::abs(std::exchange(refereeX, referee.x) - referee.x) > 0.1f;
  // Behind all cards either way.
  Object& layer = object().rect.Position().y < referee.y ? *inFront : *behind;
  if (object().Parent() != &layer) object().SetParent(layer);
}

void HalloweenGhostAI::OnTriggerEnter(const TriggerVolume& other) {
  if (isScared || other.object().name != refereesTrigger) return;
  if (!isInvisible) Fade();
  if (refereeWalks) ScareGhost();
}

void HalloweenGhostAI::ScareGhost() {
  isScared = true;
  ghostImage->SetSprite(scaredGhost);
  BeginJourney();
  After(Chance().Between(MinScaredTimeout, MaxScaredTimeout), [this] {
    isScared = false;
    ghostImage->SetSprite(happyGhost);
    BeginJourney();
  });
}

void HalloweenGhostAI::Fade() {
  isInvisible = true;
  Sequence(this)
      .Append(TweenTo(ghostImage, Property::Opacity, 0, fadeTime))
      .Interval(FadeInDelay)
      .Append(TweenTo(ghostImage, Property::Opacity, 1, fadeTime))
      .Call([this] { isInvisible = false; });
}
