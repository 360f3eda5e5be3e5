#include "home/HomeAnimatorController.h"

#include "account/Customer.h"
#include "app/AppStaticData.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Particles.h"
#include "engine/ui/Text.h"
#include "home/HomeUnlocks.h"

namespace {
Registered<HomeAnimatorController> registered;
}

void HomeAnimatorController::Bind(Binder& bind) {
  bind("lock", lock)("levelLabel", levelLabel)("sparks", sparks);
}

void HomeAnimatorController::Show(const HomeUnlock& unlock, const Customer& player) {
  if (AppStaticData::Get().activePopup || !object().ActiveInHierarchy()) return;  // nobody would see it
  if (unlock.HasJustOpened(player)) {
    lock->SetActive(true);
    StartRoutine(StartUnlockAnimation());
  }
  if (unlock.isOpen(player)) return;
  lock->SetActive(true);
  const int level = unlock.level();
  levelLabel->object().SetActive(player.custProfile.level < level);
  levelLabel->SetText(std::to_string(level));
}

Routine HomeAnimatorController::StartUnlockAnimation() {
  levelLabel->object().SetActive(false);
  co_await Seconds(0.6);
  Punch(lock, Property::Scale, 0.5f, 0.5);
  co_await TweenTo(lock, Property::Rotation, 24, 0.07).Loops(6, Loop::ThereAndBack);
  sparks->Play();
  Punch(object().Parent(), Property::Scale, 0.18f, 0.6);
  TweenTo(lock, Property::AnchoredY, -260, 0.5).Ease(Easing::InQuad);
  TweenTo(lock, Property::Rotation, -70, 0.5);
  co_await TweenTo(lock, Property::Scale, 0, 0.5).Ease(Easing::InQuad);
  lock->SetActive(false);
}
