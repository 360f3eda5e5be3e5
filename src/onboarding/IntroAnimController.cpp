#include "onboarding/IntroAnimController.h"

#include "account/CustomerManager.h"
#include "app/Localised.h"
#include "cards/db/DatabaseManager.h"
#include "cards/views/CardManagerView.h"
#include "cards/views/CardPreloader.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "onboarding/GameIntroController.h"
#include "onboarding/GrowingArrowAnimation.h"
#include "onboarding/OnboardingAudio.h"
#include "ui/audio/Sounds.h"
#include "ui/effects/SpeechBubble.h"

namespace {

Registered<IntroAnimController> registered;

constexpr std::array sentences = {"The whole world is in these cards!",
                                  "Each card has two numbers.",
                                  "Both sides play at once. The stronger one wins!",
                                  "Win packs full of new cards!",
                                  "Fill nine albums with your cards!",
                                  "Ready for your first match?"};
constexpr std::array spinning = {"VIOLIN", "SATURN", "TYRANNOSAURUS"};
constexpr size_t numbersBeat = 1, duelBeat = 2;

}  // namespace

void IntroAnimController::Bind(Binder& bind) {
  bind("stage", stage)("beats", beats)("skipButton", skipButton)("bubbleText", bubbleText)("bubble", bubble);
  bind("tapCard", tapCard)("mine", mine)("theirs", theirs)("balance", balance);
  bind("myTotal", myTotal)("opponentTotal", opponentTotal);
  bind("alreadyHaveAnAccountButton", alreadyHaveAnAccountButton);
  bind.Action("ResumeAnim", &IntroAnimController::ResumeAnim);
  bind.Action("SkipToEnd", &IntroAnimController::SkipToEnd);
}

void IntroAnimController::Start() {
  alreadyHaveAnAccountButton->SetActive(CustomerManager::Instance()->IsGuest());
  for (const char* code : spinning) CardPreloader::PreloadCard(nullptr, code);
  Show(0);
}

Object& IntroAnimController::Beat(size_t number) const { return stage->Child(number); }

void IntroAnimController::ResumeAnim() {
  if (animState + 1 == sentences.size()) return GameIntroController::LoadTutorial();
  if (!isQuick) return Show(animState + 1);
  animState < duelBeat ? Show(duelBeat) : SkipToEnd();
}

void IntroAnimController::LoadAnimByName(const std::string& anim) { isQuick = anim == "quick_intro"; }

void IntroAnimController::SkipToEnd() { Show(sentences.size() - 1); }

void IntroAnimController::Show(size_t beat) {
  playing.Stop();
  if (beat != animState) LetOut(Beat(animState));
  for (size_t i = 0; i <= beat; ++i) beats->Child(i).Find("fill")->SetActive(true);
  animState = beat;
  skipButton->SetActive(beat + 1 < sentences.size());
  bubbleText->Show(sentences[beat]);
  bubble->StartColorSweep();
  object().Get<OnboardingAudio>()->PlayAudioClip(beat);
  LetIn(Beat(beat));
  if (beat == numbersBeat) playing = StartRoutine(SpinThroughCards());
  if (beat == duelBeat) playing = StartRoutine(PlayInPairs());
}

// To both sides, the middle one to the right.
void IntroAnimController::LetOut(Object& beat) {
  const float middle = beat.rect.WorldRect().Center().x;
  for (const auto& part : beat.Children()) {
    const float side = part->rect.WorldRect().Center().x < middle - 1 ? -1500 : 1500;
    KillTweens(*part);
    TweenTo(*part, Property::AnchoredX, side, 0.25).Relative().Ease(Easing::InQuad);
  }
  TweenTo(beat, Property::AnchoredX, 0, 0.25).OnComplete([&beat] { beat.SetActive(false); });
}

void IntroAnimController::LetIn(Object& beat) {
  beat.SetActive(true);
  beat.rect.SetAnchoredPosition({0, -260});
  TweenTo(beat, Property::AnchoredY, 0, 0.4).Ease(Easing::OutBack);
  double delay = 0.12;  // the old ones are on their way out
  for (const auto& part : beat.Children()) {
    const float size = part->rect.LocalScale().x;
    part->rect.SetScale(0);
    TweenTo(*part, Property::Scale, size, 0.35).Ease(Easing::OutBack).Delay(delay);
    delay += 0.06;
  }
}

// Three cards, and then what their numbers are called.
Routine IntroAnimController::SpinThroughCards() {
  Object& card = tapCard->object();
  std::vector<Object*> labels;
  for (const auto& part : Beat(numbersBeat).Children())
    if (part.get() != &card) labels.push_back(part.get());
  for (Object* label : labels) {
    KillTweens(*label);
    label->rect.SetScale(0);
  }
  co_await Seconds(0.5);
  for (const char* code : spinning) {
    co_await TweenTo(card, Property::ScaleX, 0, 0.14).Ease(Easing::InQuad);
    tapCard->LoadCardModel(DatabaseManager::GetCardModelWithCode(code));
    Sounds::Play("Card Draw");
    co_await TweenTo(card, Property::ScaleX, 1, 0.2).Ease(Easing::OutQuad);
    co_await Seconds(0.15);
  }
  for (Object* label : labels) TweenTo(*label, Property::Scale, 1, 0.35).Ease(Easing::OutBack);
  co_await Seconds(0.3);
  for (auto* arrow : Beat(numbersBeat).GetAllInChildren<GrowingArrowAnimation>())
    arrow->StartLineGrowAnimation();
}

Routine IntroAnimController::PlayInPairs() {
  const auto cards = [](Object& row) {
    std::vector<CardManagerView*> views = row.GetAllInChildren<CardManagerView>();
    for (CardManagerView* view : views) view->object().rect.SetScale(0);
    return views;
  };
  const auto own = cards(*mine), other = cards(*theirs);
  int ownPower = 0, otherPower = 0;
  co_await Seconds(0.6);
  for (size_t pair = 0; pair < own.size(); ++pair) {
    for (CardManagerView* view : {own[pair], other[pair]}) {
      view->object().rect.SetScale(1.5f);
      TweenTo(view->object(), Property::Scale, 1, 0.25).Ease(Easing::OutBounce);
    }
    Sounds::Play("Card Draw");
    ownPower += own[pair]->cardModel->power;
    otherPower += other[pair]->cardModel->power;
    myTotal->SetText(std::to_string(ownPower));
    opponentTotal->SetText(std::to_string(otherPower));
    const float share = static_cast<float>(ownPower) / static_cast<float>(ownPower + otherPower);
    TweenValue(this, balance->rect.AnchorMax().x, share, 0.3, [this](float part) {
      balance->rect.SetAnchors({0, 0}, {part, 1});
    });
    co_await Seconds(0.6);
  }
}
