#pragma once
#include "battle/engine/rules/MatchState.h"
#include "battle/view/CardEffectAnimationController.h"
#include "battle/view/LockCardStatusView.h"
#include "battle/view/NumberLabel.h"
#include "battle/view/taunts/TauntBubble.h"
#include "engine/ui/Image.h"
#include "ui/effects/CollectingEffectController.h"
#include "ui/images/TarvoRawImage.h"

// One side of the battle screen: the places of its cards and its numbers. The layout has it twice.
class SideView : public Component {
 public:
  std::vector<Ref<Object>> handSlots, playSlots;  // left to right
  Ref<Object> deckPlace;
  Ref<NumberLabel> energyLabel, energyPerTurnLabel, powerPerTurnLabel, turnScoreLabel, roundScoreLabel;
  Ref<PlayerEffectAnimationController> energyEffect, powerEffect;
  Ref<LockCardStatusView> lockStatus;
  Ref<CardEffectAnimationController> deckPowerEffect, deckEnergyEffect;
  Ref<TauntBubble> tauntSaid;
  Ref<Object> avatar;

  void ShowPlayer(const std::string& nickname, const PlayerData& player);
  // Their picture, or their initial, in a place made of Battle/Avatar.
  static void ShowAvatar(Object& place, const PlayerData& player);
  void ShowArena(const RoundLozenge& round);
  void CollectScore(int score);         // of the turn, into the round's
  void TakeHit(int score);              // the other side has scored
  void HitDeck(int value, bool power);  // by an ability
  void UpdateManaBar(const PlayerValues& values);
  void UpdateTurnScore(const PlayerValues& values);
  void Preview(const GameCard& card);  // what the numbers would be if it were placed
  // What an effect acts on besides cards; null for what isn't on the screen.
  Object* ObjectOf(const BaseTargetable& target, const AbilityEffect& effect) const;
  // Where a card lies now.
  Object& PlaceOf(const GameCard& card) const;

  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  Ref<Image> battery;
  Ref<CollectingEffectController> scoreItems;
  Ref<TarvoRawImage> deckSleeveImage, deckCardBackImage;
  Ref<Text> nameLabel;
  Ref<Text> energyText;
  int cap = 0, floor = 0;

  void ShowEnergy(float energy);
};
