#include "battle/view/effects/VFXLockCard.h"

#include "engine/core/Sequence.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/audio/Sounds.h"

namespace {
Registered<VFXLockCard> registered;

constexpr float shackleRotationAmount = 15;  // degrees
constexpr double shackleOpenTime = 0.2, shackleCloseTime = 0.1;
constexpr float chainFallDistance = 460;

Tween Turn(Object& part, float degrees, double seconds) {
  return TweenTo(part, Property::RotationLongWay, degrees, seconds).Relative();
}
Tween Fall(Object& part, double seconds) {
  return TweenTo(part, Property::LocalY, -chainFallDistance, seconds).Relative();
}
}  // namespace

void VFXLockCard::Bind(Binder& bind) {
  ParticleHandler::Bind(bind);
  bind("chain", chainImages)("upperChain", upperChain)("lowerChain", lowerChain);
  bind("padlock", padlock)("padlockBody", padlockBody)("padlockShackle", padlockShackle);
  bind("lock", lockCanvasGroup)("lock", still)("chains", chainsMask)("chainParticles", chainParticles);
  bind.Value("duration", duration);
}

void VFXLockCard::PlayEffect() {
  isPlaying = true;
  for (const auto& chain : chainImages) chain->fillAmount = 0;
  padlock->opacity = 0;
  StartRoutine(DrawChains());
  Sounds::Play("Lock");
}

Routine VFXLockCard::DrawChains() {
  float totalLength = 0;
  for (const auto& chain : chainImages) totalLength += chain->object().rect.Width();
  chainParticles->Play();
  size_t drawn = 0;
  float progress = 0;  // along the chain that is being drawn
  for (double time = 0; time < duration && drawn < chainImages.size(); time += world().clock.delta) {
    Image& chain = *chainImages[drawn];
    const float length = chain.object().rect.Width();
    progress += totalLength * static_cast<float>(world().clock.delta / duration);
    chain.fillAmount = std::min(progress / length, 1.0f);
    MoveSparks(chain);
    if (progress >= length) progress -= length, drawn++;
    padlock->opacity = std::pow(static_cast<float>(time / duration), 25.0f);  // only at the very end
    co_await NextFrame();
  }
  for (const auto& chain : chainImages) chain->fillAmount = 1;
  padlock->opacity = 1;
  ClosePadlock();
  chainParticles->Stop();
  co_await Seconds(0.3);
  still->SetEnabled(true);
  isPlaying = false;
}

void VFXLockCard::MoveSparks(const Image& chain) const {
  const Rect area = chain.object().rect.LocalRect();
  chainParticles->object().rect.SetPosition(
      chain.object().rect.ToWorld().Point({area.x + area.width * chain.fillAmount, area.Center().y, 0}));
}

void VFXLockCard::ClosePadlock() {
  constexpr float closed = -30;
  Sequence(padlockShackle)
      .Append(Turn(*padlockShackle, shackleRotationAmount, shackleOpenTime).Ease(Easing::OutSine))
      .Append(Turn(*padlockShackle, -shackleRotationAmount, shackleCloseTime).Ease(Easing::Linear))
      .Join(TweenTo(padlockShackle, Property::LocalY, closed, 0.2).Relative().Ease(Easing::Linear));
}

void VFXLockCard::UnlockCardAnimation() {
  still->SetEnabled(false);
  chainsMask->SetEnabled(false);
  Sequence(lowerChain)
      .Append(Turn(*lowerChain, 90, 0.5).Ease(Easing::InOutSine))
      .Append(Fall(*lowerChain, 1).Ease(Easing::OutSine));
  Sequence(upperChain)
      .Interval(0.2)
      .Append(Turn(*upperChain, -90, 0.5).Ease(Easing::InOutSine))
      .Append(Fall(*upperChain, 1).Ease(Easing::OutSine));
  Sequence(padlockBody)
      .Append(Turn(*padlockShackle, shackleRotationAmount, shackleOpenTime).Ease(Easing::OutSine))
      .Append(Fall(*padlockBody, 0.5).Ease(Easing::InSine));
  TweenTo(lockCanvasGroup, Property::Opacity, 0, 0.5).Delay(0.5);
}
