#pragma once
#include "battle/view/effects/VFXBurnCard.h"
#include "battle/view/effects/VFXLockCard.h"

class GameCardManagerView;

// What lasts on a card of the match, shown for as long as it does: chains while it is locked, flames while it
// burns. Without visual effects there are plain signs instead.
class CardConditions : public Component {
 public:
  const char* burnLayout = "Game/VFXBurnV2";

  void PlayLockAnim();
  void LockAgain();  // the chains that lie there close once more
  void DestroyLockedObject();
  void PlayBurnAnim();
  void DestroyBurningObject();
  void ShowBurnDamage(bool allBurnt);

  void Bind(Binder& bind) override;
  void Start() override;
  void Update() override;

 private:
  Ref<GameCardManagerView> view;
  Ref<Object> lockMark, burnMark, lockEffectLayer, burnEffectLayer;
  Ref<VFXLockCard> cardLockedAnim;
  Ref<VFXBurnCard> cardBurningAnim;
};
