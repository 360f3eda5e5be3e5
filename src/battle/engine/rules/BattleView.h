#pragma once
#include "battle/engine/rules/BaseTargetable.h"
#include "engine/core/Routine.h"

struct RoundLozenge;

// What a battle shows. The rules never read anything back from it: they tell it the news and wait for its
// animations. This base shows nothing and takes no time, so a match runs without a screen.
class BattleView {
 public:
  virtual ~BattleView() = default;

  // Whether the match's own pauses last. Without them a turn is over as soon as both sides have played.
  virtual bool HasPauses() const { return false; }

  // The match goes on when these end.
  virtual Routine StartRound(const RoundLozenge&, int) { return {}; }  // with the number of the round
  virtual Routine RevealCard(GameCard&) { return {}; }
  virtual Routine ShowAbility(GameCard&) { return {}; }  // before its effects are applied
  virtual Routine ShowArenaAbilities() { return {}; }
  virtual Routine PlayCombo(bool, const ComboTrigger&) { return {}; }  // whether it is the player's
  virtual Routine ShowTurnScore(PlayerValues&) { return {}; }          // its round score includes it already
  virtual Routine RoundEnd(const RoundLozenge&, bool) { return {}; }   // whether won

  // News.
  virtual void CardMoved(GameCard&) {}
  virtual void UpdateOverlay(GameCard&) {}  // power, energy, lock or burn may have changed
  virtual void ShowEffect(AbilityEffect&, BaseTargetable&) {}
  virtual void ShowTargetingLine(const AbilityEffect&, BaseTargetable&) {}  // see BaseTargetable::LineFor
  virtual void TargetingLinesDone(GameAgent&, bool) {}     // whether only those of cards being placed
  virtual void AbilityActive(GameAgent&, bool, double) {}  // on or off, after so many seconds
  virtual void ShowBurn(GameCard&, int, bool) {}           // damage; whether all its power is burnt
  virtual void UpdateManaBar() {}                          // energy, energy per turn, power per turn
  virtual void PlayScoreAnimations(PlayerValues&, AbilityEffectEnum, int) {}  // a counter changed by so much
  virtual void PlayCapEffect(PlayerValues&, int, bool) {}  // energy was set to a limit; whether raised
  virtual void UpdateLockStatusUI() {}
  virtual void ShowCardsUnlockedMessage(bool) {}  // whether the player's
  virtual void UpdateTurnScores() {}
  virtual void UpdateHistory() {}
  virtual void SetTurn(const RoundLozenge&, int) {}         // the turn about to begin
  virtual void SetResult(const RoundLozenge&, int, int) {}  // a round's scores: player, opponent
  virtual void InteractionStarted() {}                      // the player may place cards
  virtual void InteractionEnded() {}
  virtual void MatchResumed() {}  // a match was taken up where it stood: show everything anew
  virtual void ShowAbortGamePopup(const std::string&) {}  // the key of the text that says why
  virtual void ShowWaiting(std::string_view) {}           // for the other player; empty when that is over
  virtual void ShowOpponentTaunt(const std::string&) {}   // its key
  virtual void GameOver() {}
};
