#include "battle/view/effects/CardConditions.h"

#include "account/Customer.h"
#include "battle/view/GameCardManagerView.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"

namespace {
Registered<CardConditions> registered;

// What has ended leaves with an animation of its own.
void DestroySoon(Component& effect) {
  effect.After(1, [&effect] { effect.object().Destroy(); });
}
}  // namespace

void CardConditions::Bind(Binder& bind) {
  bind("lockMark", lockMark)("burnMark", burnMark);
  bind("lockEffectLayer", lockEffectLayer)("burnEffectLayer", burnEffectLayer);
}

void CardConditions::Start() { view = object().GetInParent<GameCardManagerView>(); }

void CardConditions::Update() {
  const GameCard* card = view->gameCard;
  if (!card) return;  // on its way to the deck, as it was
  const bool animated = !Customer::Instance() || Customer::Instance()->vfxEnabled;
  // No secret, even of a hidden card.
  const bool locked = card->IsShownWith(AbilityEffectEnum::LOCK);
  const bool burning = card->IsShownWith(AbilityEffectEnum::BURN);
  lockMark->SetActive(locked && !animated);
  burnMark->SetActive(burning && !animated);
  if (bool(cardLockedAnim) != (locked && animated)) cardLockedAnim ? DestroyLockedObject() : PlayLockAnim();
  if (bool(cardBurningAnim) != (burning && animated))
    cardBurningAnim ? DestroyBurningObject() : PlayBurnAnim();
}

void CardConditions::PlayLockAnim() {
  cardLockedAnim = Templates::Create<VFXLockCard>("Game/VFX_LockCard", *lockEffectLayer);
  cardLockedAnim->PlayEffect();
}

void CardConditions::LockAgain() {
  if (!cardLockedAnim || cardLockedAnim->IsPlaying()) return;
  cardLockedAnim->object().Destroy();
  PlayLockAnim();
}

void CardConditions::DestroyLockedObject() {
  cardLockedAnim->UnlockCardAnimation();
  DestroySoon(*std::exchange(cardLockedAnim, {}));
}

void CardConditions::PlayBurnAnim() {
  cardBurningAnim = Templates::Create<VFXBurnCard>(burnLayout, *burnEffectLayer);
  cardBurningAnim->PlayEffect();
}

void CardConditions::DestroyBurningObject() {
  cardBurningAnim->StopEffect();
  cardBurningAnim->ExtinguishFlames();
  DestroySoon(*std::exchange(cardBurningAnim, {}));
}

void CardConditions::ShowBurnDamage(bool allBurnt) {
  if (!cardBurningAnim) return;
  if (allBurnt) cardBurningAnim->SwitchToSmolderingSmoke();
  cardBurningAnim->FlareUpFlamesWhenDamageApplied();
}
