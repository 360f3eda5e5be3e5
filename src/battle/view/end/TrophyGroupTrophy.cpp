#include "battle/view/end/TrophyGroupTrophy.h"

#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/audio/Sounds.h"

namespace {
Registered<TrophyGroupTrophy> registered;
}

void TrophyGroupTrophy::Bind(Binder& bind) {
  bind("trophyImage", trophyImage)("newTrophyParticles", newTrophyParticles);
}

void TrophyGroupTrophy::SetFilled(bool filled) {
  KillTweens(trophyImage->object());
  trophyImage->object().SetActive(filled);
  trophyImage->object().rect.SetScale(0);
}

void TrophyGroupTrophy::PlayTrophyPopAnimation(double delay) {
  After(delay, [this] {
    SetFilled(true);
    trophyImage->color = Color::White();
    TweenTo(trophyImage->object(), Property::Scale, 1, 0.35).Ease(Easing::OutBack);
  });
}

void TrophyGroupTrophy::PlayTrophyWonAnimation(double delay) {
  PlayTrophyPopAnimation(delay);
  After(delay, [this] {
    newTrophyParticles->Play();
    Sounds::Play("Collect");
  });
}

void TrophyGroupTrophy::PlayTrophyLostAnimationAfterDelay() {
  constexpr double lostDelay = 1, lostAnimationTime = 1;
  After(lostDelay, [this] {
    Object& trophy = trophyImage->object();
    TweenTo(trophyImage, Property::Color, Color{1, 0, 0, 0}, lostAnimationTime);
    Shake(trophy, Property::AnchoredPosition, {8, 8, 0}, lostAnimationTime);
    TweenTo(trophy, Property::Scale, 2, lostAnimationTime).OnComplete([&trophy] { trophy.SetActive(false); });
  });
}
