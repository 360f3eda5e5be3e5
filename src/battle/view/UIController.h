#pragma once
#include "battle/engine/match/DatabaseCatalogue.h"
#include "battle/view/AbilityScroller.h"
#include "battle/view/CardTable.h"
#include "engine/ui/Button.h"

class ArenaDressing;
class BaseCameraShakeEffect;
class CardZoomManager;
class ComboView;
class EndTurnButtonTweenController;
class DynamicAudioMixer;
class GameAgentOriginView;
class MultiplayerController;
class GameHistoryScroller;
class IntroTransitionController;
class JumpingLetters;
class RoundLozengeView;
class RoundShieldTweens;
class TauntsPopupController;
class TugOfWar;
struct TQNonCon;

// The battle screen. It runs the match that GameStaticData holds and shows what the rules tell it.
class UIController : public Component, public BattleView {
 public:
  std::unique_ptr<GameMaster> gameMaster;
  Ref<SideView> playerSide, opponentSide;
  Ref<CardTable> cards;
  Ref<TugOfWar> tugOfWar;

  void SetStatusLabel(const std::string& text);
  void ToggleHistorySlider();

  // --- The match waits for these ---
  bool HasPauses() const override { return true; }
  Routine StartRound(const RoundLozenge& round, int roundNumber) override;
  Routine RevealCard(GameCard& card) override;
  Routine ShowAbility(GameCard& card) override;
  Routine ShowArenaAbilities() override;
  Routine PlayCombo(bool isPlayer, const ComboTrigger& combo) override;
  Routine ShowTurnScore(PlayerValues& side) override;
  Routine RoundEnd(const RoundLozenge& round, bool won) override;

  // --- News ---
  void CardMoved(GameCard& card) override { cards->CardMoved(card); }
  void UpdateOverlay(GameCard& card) override;
  void ShowEffect(AbilityEffect& effect, BaseTargetable& target) override;
  void ShowTargetingLine(const AbilityEffect& effect, BaseTargetable& target) override;
  void TargetingLinesDone(GameAgent& agent, bool onPlay) override;
  void ShowBurn(GameCard& card, int damage, bool allBurnt) override;
  void AbilityActive(GameAgent& agent, bool active, double delay) override;
  void UpdateManaBar() override;
  void PlayScoreAnimations(PlayerValues& side, AbilityEffectEnum kind, int value) override;
  void PlayCapEffect(PlayerValues& side, int limit, bool raised) override;
  void UpdateLockStatusUI() override;
  void ShowCardsUnlockedMessage(bool isPlayer) override;
  void UpdateTurnScores() override;
  void UpdateHistory() override;
  void SetTurn(const RoundLozenge& round, int turnNumber) override;
  void SetResult(const RoundLozenge& round, int playerScore, int opponentScore) override;
  void InteractionStarted() override;
  void InteractionEnded() override;
  void ShowAbortGamePopup(const std::string& textKey) override;
  void ShowWaiting(std::string_view text) override;
  void MatchResumed() override;
  void ShowOpponentTaunt(const std::string& tauntID) override;
  void GameOver() override;

  UIController();
  ~UIController() override;
  void Bind(Binder& bind) override;
  void Start() override;
  void Update() override;
  void OnDisable() override;

 private:
  DatabaseCatalogue catalogue;
  std::unique_ptr<MatchServices> services;
  std::unique_ptr<MultiplayerController> link;  // to a live opponent
  std::vector<Ref<RoundLozengeView>> tokens;    // by round
  Ref<DynamicAudioMixer> music;
  Ref<IntroTransitionController> introTransition;
  Ref<ArenaDressing> arenaDressing;
  Ref<GameAgentOriginView> targetingLines;
  Ref<RoundShieldTweens> roundShield;
  Ref<BaseCameraShakeEffect> cameraShakeComponent;
  Ref<CardZoomManager> cardZoomManager;
  Ref<GameHistoryScroller> gameHistoryScroller;
  Ref<ComboView> comboView;
  Ref<AbilityScroller> sideEffects;
  Ref<TauntsPopupController> tauntsPopupController;
  Ref<Object> sideEffectsPanel, besideEffects, settingsPanel, resultPanel, applyingAbilitiesPopup, statusBar;
  Ref<Object> waitingForOpponentObject, batterySaverOptions, targetingLineOption, applyingArenaAbilitiesPopup;
  Ref<EndTurnButtonTweenController> endTurnButtonTweens;
  std::pair<const PlayerValues*, AbilityEffectEnum> shownEffects;  // in the open list
  bool hurries = false;                                            // what can only be watched
  Ref<Text> statusLabel, resultLabel, reasonLabel, quitText;
  Ref<JumpingLetters> waitingText;

  SideView& SideOf(const PlayerValues& side) const {
    return side.IsOpponents() ? *opponentSide : *playerSide;
  }
  Object* ObjectOf(const BaseTargetable& target, const AbilityEffect& effect) const;
  void ShowCardChange(const AbilityEffect& effect, const GameCard& card, bool isPower, bool isGood);
  void ShowCounterChange(const AbilityEffect& effect, BaseTargetable& target, bool isPower, bool isGood);
  void ThrowFireball(const AbilityEffect& effect, BaseTargetable& target);
  void ShowLock(const GameCard& card);
  const Ref<RoundLozengeView>& CurrentToken() const;
  void SetUpTokens();
  void ShowArena(const RoundLozenge& round);
  void KeepPace();
  void SetUpSettings(const GameConfig& config);
  void LinkToOpponent();
  void ShowStatus(const std::string& text, double seconds);
  void ApplyCameraShake(int turnScore, double delay, bool isFromPlayer);
  void ToggleEffects(const PlayerValues& side, AbilityEffectEnum now, AbilityEffectEnum perTurn);
  void DismissAbilityViews();
  void ClearTheWay();
  void BindActions(Binder& bind);
  void ShowMyTaunt(const TQNonCon& taunt);
  void MuteTauntsButtonPressed();
  void LeavePressed();
  void HomePressed();
};
