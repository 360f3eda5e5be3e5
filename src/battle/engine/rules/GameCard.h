#pragma once
#include "battle/engine/rules/GameAgent.h"
#include "cards/model/RWCardModel.h"

struct RoundLozenge;

enum class CardPosition : int { NONE = 0, IN_DECK = 1, IN_HAND = 2, IN_PLAY = 3 };
enum class CardInPlaySlot : int { NONE = -1, LEFT = 0, MIDDLE = 1, RIGHT = 2 };

// One card of one side, for the whole match.
class GameCard : public GameAgent {
 public:
  const std::shared_ptr<const RWCardModel> cardModel;
  CardPosition position = CardPosition::IN_DECK;
  CardInPlaySlot inPlaySlot = CardInPlaySlot::NONE;
  int positionIndex = -1;  // place in the hand, kept while the card is in play
  bool isFaceUp = false;   // what both players may see
  std::vector<AbilityEffect> effects;
  std::string boostedKey;          // the album or collection that gave the arena bonus
  int shownArenaBonus = 0;         // what the player has been told of it
  bool showingAbility = false;     // the view is showing one of its abilities
  bool requiresHealAnim = false;   // power came back because effects ended
  bool requiresSweepAnim = false;  // power went because effects ended
  int timesPlayed = 0;
  bool wasBurningOnTurnStart = false;
  int totalBurnValue = 0;
  GameCard* original = this;  // of a copy in the match history: the card itself
  BaseTargetable abilityTarget;

  GameCard(PlayerValues& side, std::shared_ptr<const RWCardModel> model);
  // A copy for the match history.
  static std::shared_ptr<GameCard> CloneGameCard(const GameCard& card);

  GameCard* Card() const override { return abilityTarget.GetGameCard(); }
  std::string CodeWithPlayerId() const override;
  std::string ReadableName() const override;

  int GetCurrentPower() const;
  int GetCurrentEnergy() const;
  // What it costs without this turn's rises that nobody knew of when it was placed.
  int ForeseeableEnergy() const;
  int SumOfEffects(AbilityEffectEnum kind) const;
  // What the player sees: with the previews that were taken back, until their cards have acted for good.
  int GetShownPower() const;
  int GetShownEnergy() const;
  bool IsShownWith(AbilityEffectEnum kind) const;
  bool IsLocked() const { return HasEffect(AbilityEffectEnum::LOCK); }
  bool WasLockedBeforePlacing() const;  // for both players to see
  bool IsBurning() const { return HasEffect(AbilityEffectEnum::BURN); }
  int ThisTurnBurnValue() const { return SumOfEffects(AbilityEffectEnum::BURN); }
  bool ShouldAnyAbilitiesWaitUntilEndOfTurn() const;
  bool ShouldThisEffectBeHiddenFromPlayer(const AbilityEffect& effect) const;
  // The same side, effects, power and energy.
  bool DoCardsMatch(const GameCard& other) const;

  void AddAbilityEffect(AbilityEffect effect);
  void RemoveEffectForGameAgent(const Ability& ability, const GameAgent& agent, bool previewOnly);
  void ForgetPreviewsOf(const GameAgent& agent);
  void RemoveLockEffects();
  void UpdateBurn();
  void UpdateEffectsEndOfTurn();
  void UpdateEffectsEndOfRound();
  void RecycleCard();
  void ApplyArenaBoost(const RoundLozenge& round);
  void UpdateOverlay();

 protected:
  std::string SeedName() const override { return std::to_string(cardModel->id); }
  std::string SeedOwner() const override;

 private:
  GameCard(const GameCard& other);
  bool HasEffect(AbilityEffectEnum kind) const;
  int PowerWith(int effects) const;

  std::vector<AbilityEffect> withdrawnPreviews;
  template <class Condition>
  void ExpireEffects(Condition hasEnded);
};
