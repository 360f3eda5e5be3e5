#include "onboarding/games/TeachingStep.h"

#include "battle/view/Draggable.h"
#include "engine/core/Easing.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "onboarding/games/TeachingGame.h"

namespace {
Registered<TeachingStep> registered;

constexpr float margin = 8;  // of what is lit
Rect PlaceOf(const Object& object) { return object.rect.WorldRect().Grown(margin); }
Rect Mix(const Rect& from, const Rect& to, float part) {
  const auto between = [part](float a, float b) { return a + (b - a) * part; };
  return {between(from.x, to.x), between(from.y, to.y), between(from.width, to.width),
          between(from.height, to.height)};
}
}  // namespace

void TeachingStep::Bind(Binder& bind) {
  bind("spotlight", spotlight)("dark", dark)("goal", goal)("pointer", pointer);
  bind("mainPanel", mainPanel)("mainText", mainText)("guide", guide);
  bind.Value("shows", shows).Value("says", says).Value("seconds", seconds);
  bind.Value("gentle", gentle).Value("darkens", isDark);
}

void TeachingStep::Awake() { game = object().GetInParent<TeachingGame>(); }

void TeachingStep::OnEnable() {
  shownSince = world().clock.time;
  target = slot = nullptr;
  saidOfCards = false;
  for (const auto& part : {spotlight, goal, pointer, mainPanel}) part->SetActive(false);
  if (game) guide->SetSprite("Game/Referee/" + game->CurrentAlbum());
  if (seconds > 0) After(seconds, [this] { GoOn(); });
  Update();  // no frame is bright between two steps
}

// While it has nothing to point at, it is in nobody's way.
bool TeachingStep::Hit(Vec2 place) const {
  if (gentle || !target) return false;
  const Vec2 touched = object().rect.ToWorld().Point(place).Flat();
  return !IsToBeTouched() || !(lit.Contains(touched) || game->MayTakeAt(touched));
}

void TeachingStep::OnPointerClick(Pointer&) {
  constexpr double leastToRead = 0.8;
  if (seconds > 0 && world().clock.time - shownSince > leastToRead) GoOn();
}

void TeachingStep::GoOn() {
  if (!object().ActiveInHierarchy() || object().Fire("click")) return;
  Object& step = *object().Parent();
  const size_t next = object().SiblingIndex() + 1;
  object().SetActive(false);
  if (step.name != "step") return;
  next < step.ChildCount() ? step.Child(next).SetActive(true) : step.SetActive(false);
}

void TeachingStep::PointAt(Object* newTarget) {
  constexpr float farAway = 400;
  constexpr double justNow = 0.2;
  const bool follows = game->litAt > world().clock.time - justNow;
  litBefore = follows ? game->lit : newTarget ? PlaceOf(*newTarget).Grown(farAway) : Rect();
  target = newTarget;
  slot = newTarget && IsToBeTouched() ? game->SlotFor(*newTarget) : nullptr;
  targetSince = world().clock.time;
  spotlight->SetActive(target && !gentle);
  dark->SetActive(isDark);
  pointer->SetActive(target && IsToBeTouched());
  goal->SetActive(slot && !gentle);
  if (!target) return mainPanel->SetActive(false);
  const bool isCard = target->Get<GameCardManagerView>();
  saidOfCards |= isCard;
  mainPanel->SetActive(!says.empty() && (isCard || !saidOfCards));
  mainText->Show(says);
  PlaceText();
}

void TeachingStep::Update() {
  constexpr double glide = 0.35;
  if (!game) return;
  Object* now = IsToBeTouched() ? game->NextTouch() : game->PartOf(shows);
  if (now != target) PointAt(now);
  if (!target) return;
  const double part = std::min((world().clock.time - targetSince) / glide, 1.0);
  lit = Mix(litBefore, PlaceOf(*target), Easing::InOutSine(static_cast<float>(part)));
  spotlight->rect.SetPosition(lit.Center());
  spotlight->rect.SetSize(lit.Size());
  if (!gentle) game->lit = lit, game->litAt = world().clock.time;
  if (slot) {
    goal->rect.SetPosition(slot->rect.WorldRect().Center());
    goal->rect.SetSize(slot->rect.WorldRect().Size());
  }
  if (IsToBeTouched()) MovePointer();
}

// Where it covers neither what is lit nor where that is to go: between the two rows of cards, else over one.
// While there is nothing to touch, it lies over the hand: the cards on the table are looked at then.
void TeachingStep::PlaceText() const {
  const Rect place = PlaceOf(*target);
  for (const float y : {game->NextTouch() ? 300.0f : -560.0f, 300.0f, 520.0f, -60.0f, -420.0f}) {
    mainPanel->rect.SetAnchoredPosition({mainPanel->rect.AnchoredPosition().x, y});
    const Rect text = mainPanel->rect.WorldRect().Grown(20);
    if (!text.Overlaps(place) && !(slot && text.Overlaps(slot->rect.WorldRect()))) return;
  }
}

// Again and again from the card to its slot, or tapping on the button. It doesn't get in the way of a finger.
void TeachingStep::MovePointer() const {
  constexpr double way = 1.1, round = 1.7, fading = 0.25;
  const auto* card = target->Get<Draggable>();
  const double time = std::fmod(world().clock.time - targetSince, round);
  const auto part = static_cast<float>(std::min(time / way, 1.0));
  const Vec2 from = target->rect.WorldRect().Center();
  const Vec2 to = slot ? slot->rect.WorldRect().Center() : from;
  pointer->rect.SetPosition(from + (to - from) * Easing::InOutSine(part) + Vec2{60, -70});
  pointer->rect.SetScale(slot ? 1 : 1 - 0.12f * std::sin(part * std::numbers::pi_v<float>));
  const double fade = std::min({time / fading, (round - time) / fading, 1.0});
  pointer->GetOrAdd<CanvasGroup>().opacity = card && card->dragBegan ? 0
                                             : slot                  ? static_cast<float>(fade)
                                                                     : 1;
}
