#pragma once
#include "battle/engine/rules/AbilityEffect.h"

class GameCard;
class PlayerValues;

// Anything that an ability can act on: a card, a play slot, a deck, or a side's power or energy per turn.
class BaseTargetable {
 public:
  enum class ITargetableType : int {
    GameCard = 0,
    PlaySlot = 1,
    Deck = 2,
    Hand = 3,
    PPT = 4,
    EPT = 5,
    Avatar = 6,
    Base = 7,
  };

  struct TargetingLine {
    bool isDrawn = false;
    bool isPositive = false;
  };

  BaseTargetable(PlayerValues& side, ITargetableType type, int slot = -1)
      : side(&side), type(type), slot(slot) {}
  BaseTargetable(PlayerValues& side, GameCard& card)
      : side(&side), type(ITargetableType::GameCard), card(&card) {}

  ITargetableType GetTargetType() const { return type; }
  PlayerValues& Side() const { return *side; }
  GameCard* GetGameCard() const { return card; }
  int Slot() const { return slot; }

  void ApplyAbilityEffect(const AbilityEffect& effect);
  void RemoveAbilityEffect(const Ability& ability, const GameAgent& origin, bool previewOnly);
  // Whether the view draws a line from the effect's origin to this, and in which colour.
  TargetingLine LineFor(const AbilityEffect& effect) const;

 private:
  PlayerValues* side;
  ITargetableType type;
  GameCard* card = nullptr;
  int slot = -1;  // of a play slot
};
