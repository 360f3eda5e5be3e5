// What the battle screen does when the rules tell it something.
#include "account/Customer.h"
#include "app/LocalisationManager.h"
#include "app/Localised.h"
#include "battle/view/BattlePace.h"
#include "battle/view/GameHistoryScroller.h"
#include "battle/view/IntroTransitionController.h"
#include "battle/view/RoundShieldTweens.h"
#include "battle/view/TugOfWar.h"
#include "battle/view/UIController.h"
#include "battle/view/audio/DynamicAudioMixer.h"
#include "battle/view/effects/BattleEffect.h"
#include "battle/view/effects/CardTransformHopAnimations.h"
#include "battle/view/effects/GameAgentOriginView.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Templates.h"
#include "ui/audio/Sounds.h"

// --- Rounds ---

const Ref<RoundLozengeView>& UIController::CurrentToken() const {
  return tokens[std::min<size_t>(gameMaster->roundNumber, tokens.size() - 1)];
}

void UIController::SetUpTokens() {
  const auto& rounds = gameMaster->roundLozenges;
  for (size_t i = 0; i < tokens.size(); i++) {
    const bool isPlayed = static_cast<int>(i) < gameMaster->numberOfRounds;
    tokens[i]->object().SetActive(isPlayed);
    if (isPlayed) tokens[i]->Setup(rounds[i % rounds.size()]);
  }
}

void UIController::ShowArena(const RoundLozenge& round) {
  introTransition->ChangeScenery(round.albumKey);
  tugOfWar->ChangeArena(round.albumKey);
  for (const auto& side : {playerSide, opponentSide}) side->ShowArena(round);
}

Routine UIController::StartRound(const RoundLozenge& round, int roundNumber) {
  if (roundNumber == 0) SetUpTokens();
  ShowArena(round);
  music->BeginArenaMusic(round.albumKey);
  tugOfWar->ApplyMovementToShieldBars(0, BattlePace::countNumber, false);
  for (const auto& side : {playerSide, opponentSide})
    side->roundScoreLabel->CountTo(0, BattlePace::countNumber);
  CurrentToken()->SetActive(gameMaster->numberOfTurns);
  if (roundNumber > 0) tokens[std::min<size_t>(roundNumber, tokens.size()) - 1]->DisableRound();
  co_await introTransition->AnimateArenaIntroTransition(round, roundNumber);
}

void UIController::SetTurn(const RoundLozenge&, int turnNumber) {
  CurrentToken()->SetTurn(turnNumber, gameMaster->numberOfTurns);
  if (turnNumber >= gameMaster->numberOfTurns) SetStatusLabel(Localised::Of("SUDDEN DEATH"));
}

void UIController::SetResult(const RoundLozenge&, int playerScore, int opponentScore) {
  CurrentToken()->SetResult(playerScore, opponentScore);
}

Routine UIController::RoundEnd(const RoundLozenge&, bool won, bool) {
  if (won) music->PlayEndSting();
  co_await roundShield->Play(won, gameMaster->roundNumber, *CurrentToken());
}

// --- Cards and their abilities ---

void UIController::UpdateOverlay(GameCard& card) {
  if (GameCardManagerView* view = cards->ViewOf(card)) view->UpdateOverlay();
}

Routine UIController::RevealCard(GameCard& card) {
  GameCardManagerView* view = cards->ViewOf(card);
  if (!view) co_return;
  Sounds::Play("Card Flip");
  view->object().SetAsLastSibling();
  view->flippableObject->FlipToFront();
  co_await Seconds(BattlePace::reveal);
  if (GameCardManagerView* shown = cards->ViewOf(card))
    CardTransformHopAnimations::PlayCardHop(shown->object(), card.cardModel->albumKey);
  co_await Seconds(BattlePace::afterReveal);
  UpdateTurnScores();
}

Routine UIController::ShowAbility(GameCard& card) {
  if (GameCardManagerView* view = cards->ViewOf(card)) {
    view->object().SetAsLastSibling();
    Punch(view->object(), Property::Scale, 0.12f, BattlePace::ability, 2, 0.3f);
  }
  co_await Seconds(BattlePace::ability);
}

void UIController::ShowEffect(AbilityEffect& effect, BaseTargetable& target) {
  if (effect.ability->isHiddenSecretAbility != 0 && !effect.animPlayed && !gameMaster->IsPlacingCards())
    SetStatusLabel(Localised::Of(effect.agentResponsible->IsOpponents() ? "Opponent's hidden ability!"
                                                                        : "Hidden ability!"));
  if (std::exchange(effect.animPlayed, true)) return;
  using enum AbilityEffectEnum;
  const bool isPower = IsOneOf(effect.Kind(), POWER, POWER_TURN);
  if (!isPower && !IsOneOf(effect.Kind(), ENERGY, ENERGY_TURN, ENERGY_DRAIN)) return;  // the card shows it
  const int value = effect.abilityEffectValue;
  const bool isGood = target.GetGameCard() && !isPower ? value < 0 : value > 0;  // a cheaper card is good
  const char* ring = isPower ? (isGood ? "powerUp" : "powerDown") : (isGood ? "energyGood" : "energyBad");
  if (!target.GetGameCard()) {
    if (Object* counter = ObjectOf(target)) BattleEffect::Play(ring, *counter, effect.agentResponsible);
    if (target.GetTargetType() == BaseTargetable::ITargetableType::Deck)
      SideOf(target.Side()).HitDeck(value, isPower);
    // What is drained from one side goes to the other.
    if (effect.Kind() == ENERGY_DRAIN)
      BattleEffect::Play("energyGood", SideOf(target.Side().Opponent()).energyPerTurnLabel->object());
    return;
  }
  GameCardManagerView* view = cards->ViewOf(*target.GetGameCard());
  if (!view || !view->gameCard->isFaceUp) return;
  view->PlayEffect(ring, effect.agentResponsible);
  view->ShowBoostAfterDelay(value, isPower, BattlePace::numberAfterRing);
}

void UIController::ShowBurn(GameCard& card, int damage, bool allBurnt) {
  GameCardManagerView* view = cards->ViewOf(card);
  if (!view || !card.isFaceUp || damage <= 0) return;
  view->PlayEffect(allBurnt ? "burnt" : "burn");
  view->ShowBoostAfterDelay(-damage, true, BattlePace::numberAfterRing);
}

Object* UIController::ObjectOf(const BaseTargetable& target) const {
  if (!target.GetGameCard()) return SideOf(target.Side()).ObjectOf(target);
  const GameCardManagerView* view = cards->ViewOf(*target.GetGameCard());
  return view ? &view->object() : nullptr;
}

// From cards that the player can see, and knows to act.
void UIController::ShowTargetingLine(const AbilityEffect& effect, BaseTargetable& target) {
  const GameCard* origin = effect.agentResponsible->Card();
  const GameCardManagerView* from = origin && origin->isFaceUp ? cards->ViewOf(*origin) : nullptr;
  Object* to = ObjectOf(target);
  const BaseTargetable::TargetingLine line = target.LineFor(effect);
  if (!from || !to || to == &from->object() || !line.isDrawn) return;
  if (!Customer::Instance()->targetingLineEnabled) return;
  const bool persists = !target.GetGameCard() && effect.ability->abilityTrigger == AbilityTrigger::ON_PLAY &&
                        effect.ability->abilityTarget.IsTargetPosDependent();
  targetingLines->PlaySimpleTargetingBeamAppearOnly(origin, from->object(), *to, line.isPositive, persists);
}

void UIController::TargetingLinesDone(GameAgent& agent, bool onPlay) {
  targetingLines->ClearWithDelay(agent, onPlay);
}

void UIController::AbilityActive(GameAgent& agent, bool active, double delay) {
  GameCardManagerView* view = agent.Card() ? cards->ViewOf(*agent.Card()) : nullptr;
  if (!view || (active && !view->gameCard->isFaceUp)) return;
  active ? view->ShowActiveOverlay() : view->HideActiveOverlay(delay);
}

Routine UIController::ShowArenaAbilities() {
  applyingArenaAbilitiesPopup->SetActive(true);
  co_await Seconds(BattlePace::arenaAbilities);
  applyingArenaAbilitiesPopup->SetActive(false);
}

Routine UIController::PlayCombo(bool isPlayer, const ComboTrigger&) {
  SetStatusLabel(Localised::Of(isPlayer ? "Combo!" : "Opponent's combo!"));
  Sounds::Play("Reward", 0.6f);
  co_await Seconds(BattlePace::combo);
}

// --- Numbers ---

void UIController::UpdateManaBar() {
  if (!gameMaster) return;  // while the match is being made
  playerSide->UpdateManaBar(gameMaster->myPlayerValues);
  opponentSide->UpdateManaBar(gameMaster->opponentPlayerValues);
}

void UIController::UpdateTurnScores() {
  playerSide->UpdateTurnScore(gameMaster->myPlayerValues);
  opponentSide->UpdateTurnScore(gameMaster->opponentPlayerValues);
}

void UIController::PlayScoreAnimations(PlayerValues& side, AbilityEffectEnum kind, int value) {
  const SideView& view = SideOf(side);
  const bool power = kind == AbilityEffectEnum::POWER_TURN;
  (power ? view.powerEffect : view.energyEffect)->PlayEffect(value, kind != AbilityEffectEnum::ENERGY);
}

void UIController::PlayCapEffect(PlayerValues& side, int limit, bool raised) {
  SideOf(side).energyEffect->PlayCapEffect(
      Localised::Of(raised ? "MIN_EQUALS_[NUMBER]" : "MAX_EQUALS_[NUMBER]", limit));
}

Routine UIController::ShowTurnScore(PlayerValues& side) {
  SideView& view = SideOf(side);
  const bool isPlayer = !side.IsOpponents();
  view.turnScoreLabel->CountTo(0, BattlePace::countNumber);
  view.roundScoreLabel->CountTo(side.roundScore, BattlePace::countNumber);
  view.CollectScore(side.turnScore);
  SideOf(side.Opponent()).TakeHit(side.turnScore);
  if (isPlayer) co_await tugOfWar->AddDelayForRefereeScaredAnimation(side.turnScore, 1);
  co_await Seconds(BattlePace::impact);
  const double moving = TugOfWar::CalculateRefereeMovementTime(side.turnScore);
  // The opponent's score is told first, against what the player had before this turn.
  const PlayerValues& me = gameMaster->myPlayerValues;
  const int lead = me.roundScore - gameMaster->opponentPlayerValues.roundScore;
  tugOfWar->ApplyMovementToShieldBars(lead, moving, true);
  co_await Seconds(moving);
  if (isPlayer) music->ParseScore(lead);
}

void UIController::UpdateLockStatusUI() {
  playerSide->lockStatus->UpdateLockStatus(gameMaster->myPlayerValues);
  opponentSide->lockStatus->UpdateLockStatus(gameMaster->opponentPlayerValues);
}

void UIController::ShowCardsUnlockedMessage(bool isPlayer) {
  SetStatusLabel(
      Localised::Of(isPlayer ? "Your cards are free again!" : "The opponent's cards are free again!"));
  UpdateLockStatusUI();
}

void UIController::UpdateHistory() { gameHistoryScroller->LoadData(*gameMaster); }

// --- The turn and the match ---

void UIController::InteractionStarted() {
  Sounds::Play("Notification", 0.5f);
  SetStatusLabel(Localised::Of("Your turn"));
}

void UIController::InteractionEnded() {
  cards->DropAll();
  DismissAbilityViews();
}

void UIController::ShowAbortGamePopup(const std::string& textKey) {
  resultLabel->SetText(Localised::Of("Match aborted"));
  reasonLabel->SetText(LocalisationManager::GetLocalisedText(textKey));
  resultPanel->SetActive(true);
}

void UIController::ShowWaiting(std::string_view text) {
  waitingForOpponentObject->SetActive(!text.empty());
  if (!text.empty()) waitingText->SetText(Localised::Of(std::string(text)));
}

void UIController::MatchResumed() {
  SetUpTokens();
  const GameOutcome& outcome = *GameStaticData::gameOutcome;
  for (int round = 0; round < gameMaster->roundNumber; round++) {
    const std::string key = std::to_string(round);
    const int score = outcome.roundPlayerScores.at(key);
    tokens[std::min<size_t>(round, tokens.size() - 1)]->SetResult(score, score - outcome.rounds.at(key));
  }
  ShowArena(gameMaster->CurrentArena());
  CurrentToken()->SetActive(gameMaster->numberOfTurns);
  CurrentToken()->SetTurn(gameMaster->turnNumber, gameMaster->numberOfTurns);
  int lead = 0;
  for (PlayerValues* side : gameMaster->SidesInOrder()) {
    for (GameCard& card : side->playerCards) CardMoved(card);
    SideOf(*side).roundScoreLabel->CountTo(side->roundScore, BattlePace::countNumber);
    lead += side->IsOpponents() ? -side->roundScore : side->roundScore;
  }
  tugOfWar->ApplyMovementToShieldBars(lead, BattlePace::countNumber, false);
  music->BeginArenaMusic(gameMaster->CurrentArena().albumKey);
  music->ParseScore(lead);
  UpdateManaBar();
  UpdateTurnScores();
  UpdateLockStatusUI();
  UpdateHistory();
}

void UIController::GameOver() {
  waitingForOpponentObject->SetActive(false);
  music->PlayOutroTrackWithDelay(5.5);
  Templates::Create("GameOutroAnimationViewV3", object());
}
