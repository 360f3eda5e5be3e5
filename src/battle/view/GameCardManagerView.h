#pragma once
#include "battle/view/ArenaBonusController.h"
#include "battle/view/CardBackView.h"
#include "battle/view/CardEffectAnimationController.h"
#include "battle/view/effects/CardConditions.h"
#include "battle/view/effects/CardTransformHopAnimations.h"
#include "battle/view/effects/VFXAbilityActive.h"
#include "cards/views/CardManagerView.h"
#include "cards/views/DragRotator.h"
#include "engine/ui/Canvas.h"

// A card of the match on the table. It shows and moves what the rules say, and decides nothing. All of them
// lie on one layer above the places that they fly to, so whatever moves last is on top.
class GameCardManagerView : public Component {
 public:
  GameCard* gameCard = nullptr;
  bool forceBlackout = false;  // dark in the hand, even if it could be paid
  Ref<CardManagerView> card;
  Ref<FlippableObject> flippableObject;
  Ref<DragRotator> dragRotator;
  Ref<Object> effectLayer;                                       // above the face: what happens to the card
  Ref<CardEffectAnimationController> powerEffect, energyEffect;  // beside the numbers that they change
  Ref<ArenaBonusController> arenaBonus;
  Ref<CardTransformHopAnimations> hop;
  Ref<CardConditions> conditions;
  Ref<VFXAbilityActive> cardActiveAnim;

  void Show(GameCard& shownCard);
  void UpdateOverlay();
  void PlayEffect(std::string_view name, const void* cause = nullptr);  // of BattleEffect
  void ShowBoostAfterDelay(int boostValue, bool power, double delay);

  // To a place of the table, as large as that place.
  Tween FlyTo(Object& place, double seconds);
  // Out of the deck, in the size that it will have: so its picture is drawn only once.
  void ComeFrom(Object& deck, Object& place);
  // The card is in the deck: the view shows it no longer, and fades on its way.
  Tween LeaveTo(Object& deck, double seconds);
  void PutOn(Object& place);  // at once, when the screen has changed

  void ShowActiveOverlay();
  void HideActiveOverlay(double delay = 0);
  void SetBlackoutFilter(bool isFilterShowing);

  void Bind(Binder& bind) override;

 private:
  Ref<CanvasGroup> group;
  Ref<Object> blackout;
  bool cardActiveShowing = false;
  Tween cardActiveTween;
  Ref<CardBackView> cardBack;
  Timer hiding;

  void ShowChanges();
  void PlayArenaBonusAnimation();
  float ScaleFor(const Object& place) const;
};
