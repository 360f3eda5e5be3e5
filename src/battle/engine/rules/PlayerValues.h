#pragma once
#include "battle/engine/records/PlayerData.h"
#include "battle/engine/rules/GameCard.h"
#include "engine/core/Routine.h"

struct MatchState;

using GameCards = std::vector<GameCard*>;

// One side of a running match: its cards, its energy, its scores, and the effects on the side itself.
class PlayerValues {
 public:
  MatchState& match;
  std::string customerID;
  std::deque<GameCard> playerCards;  // in the order of their creation, the same on both devices
  std::vector<AbilityEffect> playerAbilityEffects;
  int energyStartOfTurn = 0;  // the pool; what cards in play cost is still in it
  int basePowerPerTurn = 0;   // without effects
  int baseEnergyPerTurn = 7;
  std::deque<std::string> deckList;  // the draw pile, top first
  int turnScore = 0;
  int roundScore = 0;
  int roundsWon = 0;
  int turnsWon = 0;
  int comboCount = 0;
  int comboCountStartOfTurn = 0;
  int cardsPlayed = 0;
  int bigshot = 0;  // the best turn score of the match
  GameCards newlyDrawnCards;
  GameRulesAgent rulesAgent{*this};

  std::array<BaseTargetable, 3> playSlotTargets;  // by CardInPlaySlot
  BaseTargetable deckTarget;
  BaseTargetable pptTarget;
  BaseTargetable eptTarget;

  explicit PlayerValues(MatchState& match);
  PlayerValues(const PlayerValues&) = delete;

  bool IsOpponents() const;
  PlayerValues& Opponent() const;

  int CurrentEnergyCost(bool includeNotVisible) const;
  int CurrentEnergy() const { return energyStartOfTurn - CurrentEnergyCost(false); }
  int DeltaPowerPerTurn() const;
  int DeltaEnergyPerTurn() const;

  GameCard* FindCard(std::string_view code);
  GameCards AllCards() const;
  GameCards CardsAt(CardPosition position) const;  // in the order of their creation
  GameCards CardsInHand() const;
  GameCards CardsInPlay() const;
  GameCards CardsInDeck() const { return CardsAt(CardPosition::IN_DECK); }
  GameCards CardsNotInDeck() const;
  int DeckAlbumCount() const;
  int DeckCollectionCount() const;
  int DeckCardCountFromEveryAlbum() const;
  CardPositionCodes NetworkCardData() const;

  GameCard& CreateGameCard(std::shared_ptr<const RWCardModel> cardModel);
  // Changes a card's place. With `checkAbilities` the abilities that answer the change act at once.
  void MoveCard(GameCard& card, CardPosition newPosition, CardInPlaySlot slot, bool checkAbilities);
  static AbilityTrigger GetTriggerFromPositionChange(CardPosition from, CardPosition to, bool otherSlot);
  // Lets a card's abilities answer, shows them, and goes on when they have been seen.
  Routine TriggerAbilities(GameCard& card, AbilityTrigger trigger);
  // As many as the pile still holds.
  void DrawCards(int count);
  Routine CheckDrawnCardsAbilities();
  void RecycleCards();
  bool CheckLockedCardCount();
  void UpdateBurns();

  void ApplyCounterEffect(const AbilityEffect& effect);
  void RemoveEffect(const Ability& ability, const GameAgent& agent, bool previewOnly);
  // While the previews of a turn are taken back, to be worked out anew, the side's numbers are no news.
  bool AwaitsPreviews() const;
  void UpdateEffectsAfterEnergyGain();
  void UpdateEffectsEndOfTurn();
  void UpdateEffectsEndOfRound();
  // Whether the cards just paid for were more than the player could pay as far as he could know. A negative
  // pool alone can be fair.
  bool HasOverspent() const;

 private:
  // An immediate change of the pool, remembered for as long as its card can still be taken back.
  struct PoolChange {
    const Ability* ability;
    const GameAgent* agent;
    int value;
    bool isPreview;
  };

  void WithdrawOnPlayEffects(GameCard& card, bool positionDependentOnly);
  void EnterHand(GameCard& card);
  template <class Condition>
  void RemovePlayerEffects(Condition hasEnded);

  std::vector<PoolChange> poolChanges;  // of this turn
  int energyLostSincePlacing = 0;
};
