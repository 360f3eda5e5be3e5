// What the battle screen does when the rules tell it something.
#include "account/Customer.h"
#include "app/LocalisationManager.h"
#include "app/Localised.h"
#include "battle/view/BattlePace.h"
#include "battle/view/ComboView.h"
#include "battle/view/GameHistoryScroller.h"
#include "battle/view/IntroTransitionController.h"
#include "battle/view/RoundShieldTweens.h"
#include "battle/view/TugOfWar.h"
#include "battle/view/UIController.h"
#include "battle/view/audio/DynamicAudioMixer.h"
#include "battle/view/effects/ArenaDressing.h"
#include "battle/view/effects/BattleEffect.h"
#include "battle/view/effects/CameraShakeEffect.h"
#include "battle/view/effects/CardAnimation.h"
#include "battle/view/effects/CardTint.h"
#include "battle/view/effects/GameAgentOriginView.h"
#include "battle/view/effects/VFXArrowTarget.h"
#include "battle/view/effects/VFXEnergyOrb.h"
#include "battle/view/effects/VFXPowerRing.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Templates.h"
#include "matches/LoadingScreenVSAnimation.h"
#include "services/Services.h"
#include "ui/audio/Sounds.h"
#include "ui/effects/JumpingLetters.h"

// --- Rounds ---

const Ref<RoundLozengeView>& UIController::CurrentToken() const {
  return tokens[std::min<size_t>(gameMaster->roundNumber, tokens.size() - 1)];
}

void UIController::SetUpTokens() {
  const auto& rounds = gameMaster->roundLozenges;
  for (size_t i = 0; i < tokens.size(); i++) {
    const bool isPlayed = static_cast<int>(i) < gameMaster->numberOfRounds;
    tokens[i]->object().SetActive(isPlayed);
    if (isPlayed) tokens[i]->Setup(rounds[i % rounds.size()], static_cast<int>(i));
  }
}

void UIController::ShowArena(const RoundLozenge& round) {
  introTransition->ChangeScenery(round.albumKey);
  arenaDressing->ChangeArena(round.albumKey);
  tugOfWar->ChangeArena(round.albumKey);
  for (const auto& side : {playerSide, opponentSide}) side->ShowArena(round);
}

Routine UIController::StartRound(const RoundLozenge& round, int roundNumber) {
  if (roundNumber == 0) SetUpTokens();
  if (auto* search = world().Find<LoadingScreenVSAnimation>()) search->object().Destroy();
  ShowArena(round);
  music->BeginArenaMusic(round.albumKey);
  tugOfWar->ApplyMovementToShieldBars(0, BattlePace::countNumber, false);
  for (const auto& side : {playerSide, opponentSide})
    side->roundScoreLabel->CountTo(0, BattlePace::countNumber);
  CurrentToken()->SetActive(gameMaster->numberOfTurns);
  if (roundNumber > 0) tokens[std::min<size_t>(roundNumber, tokens.size()) - 1]->DisableRound();
  co_await introTransition->ShowBanner(round, roundNumber);
  if (GameTutorialController* tutorial = gameMaster->tutorialController) {
    tutorial->RoundStarting(roundNumber);
    if (tutorial->waitForTutorial) co_await Until([tutorial] { return !tutorial->waitForTutorial; });
  }
  co_await introTransition->TakeBannerAway(round.albumKey);
}

void UIController::SetTurn(const RoundLozenge&, int turnNumber) {
  CurrentToken()->SetTurn(turnNumber, gameMaster->numberOfTurns);
  if (turnNumber >= gameMaster->numberOfTurns) SetStatusLabel(Localised::Of("SUDDEN DEATH"));
}

void UIController::SetResult(const RoundLozenge&, int playerScore, int opponentScore) {
  CurrentToken()->SetResult(playerScore, opponentScore);
}

Routine UIController::RoundEnd(const RoundLozenge&, bool won) {
  if (won) music->PlayEndSting();
  Sounds::Play(won ? "Round Won" : "Round Lost");
  co_await roundShield->Play(won, gameMaster->roundNumber, *CurrentToken());
  hurries = false;  // a new round, or the end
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
  if (GameCardManagerView* shown = cards->ViewOf(card)) shown->hop->PlayCardHop();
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

namespace {
// Energy that is drained goes to the side of the card that does it. What the rules drain goes to neither.
bool Loses(const AbilityEffect& drain, const BaseTargetable& target) {
  return !drain.agentResponsible->Card() || &drain.agentResponsible->side != &target.Side();
}
}  // namespace

void UIController::ShowEffect(AbilityEffect& effect, BaseTargetable& target) {
  if (effect.ability->isHiddenSecretAbility != 0 && !gameMaster->IsPlacingCards())
    SetStatusLabel(Localised::Of(effect.agentResponsible->IsOpponents() ? "Opponent's hidden ability!"
                                                                        : "Hidden ability!"));
  if (std::exchange(effect.animPlayed, true)) return;
  using enum AbilityEffectEnum;
  if (effect.Kind() == BURN) return ThrowFireball(effect, target);
  if (effect.Kind() == LOCK) return ShowLock(*target.GetGameCard());
  const bool isPower = IsOneOf(effect.Kind(), POWER, POWER_TURN);
  if (!isPower && !IsOneOf(effect.Kind(), ENERGY, ENERGY_TURN, ENERGY_DRAIN)) return;  // the card shows it
  const int value = effect.abilityEffectValue;
  if (value == 0) return;
  bool isGood = target.GetGameCard() && !isPower ? value < 0 : value > 0;  // a cheaper card is good
  if (effect.Kind() == ENERGY_DRAIN) isGood = !Loses(effect, target);
  target.GetGameCard() ? ShowCardChange(effect, *target.GetGameCard(), isPower, isGood)
                       : ShowCounterChange(effect, target, isPower, isGood);
}

void UIController::ShowCardChange(const AbilityEffect& effect, const GameCard& card, bool isPower,
                                  bool isGood) {
  GameCardManagerView* view = cards->ViewOf(card);
  const GameAgent* agent = effect.agentResponsible;
  // What a match's rules do to hidden cards would tell what those cost.
  if (!view || (!card.isFaceUp && !agent->Card())) return;
  const CardOverlay& numbers = *view->card->overlay;
  // Seen from a card's back, its numbers have changed sides.
  const auto& number = isPower == card.isFaceUp ? numbers.powerText : numbers.energyText;
  VFXPowerRing::Play(VFXPowerRing::LookFor(isPower, isGood, agent->IsOpponents()), *view->effectLayer, agent,
                     1, &number->object());
  const int value = effect.abilityEffectValue;
  if (isPower && isGood)
    CardTint::Play("VFX_TestBoost", *view->effectLayer, card.cardModel->albumKey, static_cast<float>(value));
  // Damage that doesn't fly over from another card breaks out of this one.
  const GameCard* origin = agent->Card();
  if (!isGood && (!origin || origin == &card || !cards->ViewOf(*origin)))
    CardAnimation::Play("Game/VFXCardShatter", *view->effectLayer);
  view->ShowBoostAfterDelay(value, isPower, BattlePace::numberAfterRing);
}

void UIController::ShowCounterChange(const AbilityEffect& effect, BaseTargetable& target, bool isPower,
                                     bool isGood) {
  const GameAgent* agent = effect.agentResponsible;
  Object* counter = ObjectOf(target, effect);
  if (!counter) return;
  VFXPowerRing::Play(VFXPowerRing::LookFor(isPower, isGood, agent->IsOpponents()), *counter, agent,
                     isPower ? 0.7f : 1);
  if (effect.Kind() != AbilityEffectEnum::ENERGY_DRAIN || !agent->Card() || !Loses(effect, target)) return;
  Object& gains = *SideOf(target.Side().Opponent()).ObjectOf(target, effect);
  VFXEnergyOrb::Fly(*counter, gains, false, [&gains, agent] {
    VFXPowerRing::Play(VFXPowerRing::LookFor(false, true, agent->IsOpponents()), gains, agent, 1);
  });
}

// From the card that sets another one on fire.
void UIController::ThrowFireball(const AbilityEffect& effect, BaseTargetable& target) {
  const GameCard* origin = effect.agentResponsible->Card();
  GameCardManagerView* from = origin && origin->isFaceUp ? cards->ViewOf(*origin) : nullptr;
  Object* to = ObjectOf(target, effect);
  if (from && to && to != &from->object()) VFXArrowTarget::Fly("VFX_FireballTarget", *from->effectLayer, *to);
}

// The first one is shown by the card itself.
void UIController::ShowLock(const GameCard& card) {
  if (const GameCardManagerView* view = cards->ViewOf(card)) view->conditions->LockAgain();
}

void UIController::ShowBurn(GameCard& card, int damage, bool allBurnt) {
  GameCardManagerView* view = cards->ViewOf(card);
  if (!view || damage <= 0) return;
  view->conditions->ShowBurnDamage(allBurnt);
  if (card.isFaceUp) view->ShowBoostAfterDelay(-damage, true, BattlePace::numberAfterRing);
}

Object* UIController::ObjectOf(const BaseTargetable& target, const AbilityEffect& effect) const {
  if (!target.GetGameCard()) return SideOf(target.Side()).ObjectOf(target, effect);
  const GameCardManagerView* view = cards->ViewOf(*target.GetGameCard());
  return view ? &view->object() : nullptr;
}

// From cards that the player can see, and knows to act.
void UIController::ShowTargetingLine(const AbilityEffect& effect, BaseTargetable& target) {
  using enum AbilityEffectEnum;
  if (target.GetTargetType() == BaseTargetable::ITargetableType::Deck &&
      IsOneOf(effect.Kind(), POWER, ENERGY))
    SideOf(target.Side()).HitDeck(effect.abilityEffectValue, effect.Kind() == POWER);
  const GameCard* origin = effect.agentResponsible->Card();
  const GameCardManagerView* from = origin && origin->isFaceUp ? cards->ViewOf(*origin) : nullptr;
  Object* to = ObjectOf(target, effect);
  const BaseTargetable::TargetingLine line = target.LineFor(effect);
  if (!from || !to || to == &from->object() || !line.isDrawn) return;
  if (!Customer::Instance()->vfxEnabled || !Customer::Instance()->targetingLineEnabled) return;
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
  const Customer& customer = *Customer::Instance();
  if (active && !(customer.vfxEnabled && customer.abilityHighlightsEnabled)) return;
  active ? view->ShowActiveOverlay() : view->HideActiveOverlay(delay);
}

Routine UIController::ShowArenaAbilities() {
  applyingArenaAbilitiesPopup->SetActive(true);
  co_await Seconds(BattlePace::arenaAbilities);
  applyingArenaAbilitiesPopup->SetActive(false);
}

Routine UIController::PlayCombo(bool isPlayer, const ComboTrigger& combo) {
  if (!Customer::Instance()->comboAnimsEnabled) co_return;
  Sounds::Play("Reward", 0.6f);
  std::string name;
  const PlayerValues& side = isPlayer ? gameMaster->myPlayerValues : gameMaster->opponentPlayerValues;
  for (const GameCard* card : side.CardsInPlay())
    if (card->cardModel->comboTrigger && &*card->cardModel->comboTrigger == &combo)
      name = card->cardModel->comboName;
  co_await comboView->Play(isPlayer, combo, name);
}

// --- Numbers ---

void UIController::UpdateManaBar() {
  if (!gameMaster) return;  // while the match is being made
  for (const PlayerValues* side : gameMaster->SidesInOrder())
    if (!side->AwaitsPreviews()) SideOf(*side).UpdateManaBar(*side);
}

void UIController::UpdateTurnScores() {
  for (const PlayerValues* side : gameMaster->SidesInOrder())
    if (!side->AwaitsPreviews()) SideOf(*side).UpdateTurnScore(*side);
}

void UIController::PlayScoreAnimations(PlayerValues& side, AbilityEffectEnum kind, int value) {
  const SideView& view = SideOf(side);
  const bool power = kind == AbilityEffectEnum::POWER_TURN;
  (power ? view.powerEffect : view.energyEffect)
      ->PlayEffect(value, IsOneOf(kind, AbilityEffectEnum::POWER_TURN, AbilityEffectEnum::ENERGY_TURN));
}

void UIController::PlayCapEffect(PlayerValues& side, int limit, bool raised) {
  SideOf(side).energyEffect->PlayCapEffect(
      Localised::Of(raised ? "MIN_EQUALS_[NUMBER]" : "MAX_EQUALS_[NUMBER]", limit));
}

void UIController::ApplyCameraShake(int turnScore, double delay, bool isFromPlayer) {
  if (Customer::Instance()->screenShakeEnabled)
    cameraShakeComponent->StartCameraShake(static_cast<float>(turnScore), delay, true, false, isFromPlayer);
}

Routine UIController::ShowTurnScore(PlayerValues& side) {
  SideView& view = SideOf(side);
  const bool isPlayer = !side.IsOpponents();
  view.turnScoreLabel->CountTo(0, BattlePace::countNumber);
  view.roundScoreLabel->CountTo(side.roundScore, BattlePace::countNumber);
  view.CollectScore(side.turnScore);
  ApplyCameraShake(side.turnScore, 0.5, isPlayer);
  SideOf(side.Opponent()).TakeHit(side.turnScore);
  if (isPlayer) co_await tugOfWar->AddDelayForRefereeScaredAnimation(side.turnScore, 1);
  arenaDressing->Attack(side.turnScore, isPlayer);
  co_await Seconds(BattlePace::impact);
  const int other = side.Opponent().turnScore;
  if (side.turnScore > other || (isPlayer && side.turnScore == other))
    arenaDressing->BlowWind(side.turnScore);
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
  (isPlayer ? playerSide : opponentSide)->lockStatus->Break();
}

void UIController::UpdateHistory() { gameHistoryScroller->LoadData(*gameMaster); }

// --- The turn and the match ---

void UIController::InteractionStarted() {
  if (!gameMaster->tutorialController) Sounds::Play("Notification", 0.5f);
  Preferences& device = Services::Current().preferences;
  const std::string isKnown = Customer::Instance()->custId + "_knows_turn_time";
  if (gameMaster->turnDuration <= 0 || device.Has(isKnown)) return SetStatusLabel(Localised::Of("Your turn"));
  constexpr double timeToRead = 3;
  ShowStatus(Localised::Of("You have {0} seconds for each turn", gameMaster->turnDuration), timeToRead);
  device.SetInt(isKnown, 1);
}

void UIController::InteractionEnded() {
  cards->DropAll();
  DismissAbilityViews();
}

void UIController::ShowAbortGamePopup(const std::string& textKey) {
  ClearTheWay();
  resultLabel->SetText(Localised::Of(textKey == "LK_DRAW" ? "It's a draw" : "Match aborted"));
  reasonLabel->SetText(LocalisationManager::GetLocalisedText(textKey));
  resultPanel->SetActive(true);
}

void UIController::ShowWaiting(std::string_view text) {
  waitingForOpponentObject->SetActive(!text.empty());
  if (!text.empty()) waitingText->Play(Localised::Of(std::string(text)));
}

void UIController::MatchResumed() {
  Layout::RebuildNow(object());  // cards are dealt before the first frame
  SetUpTokens();
  const GameOutcome& outcome = *GameStaticData::gameOutcome;
  for (int round = 0; round < gameMaster->roundNumber; round++) {
    const std::string key = std::to_string(round);
    const int score = outcome.roundPlayerScores.at(key);
    const int lead = outcome.rounds.at(key);
    RoundLozengeView& token = *tokens[std::min<size_t>(round, tokens.size() - 1)];
    token.SetResult(score, score - lead);
    token.ShowWinner(lead > 0);
    token.DisableRound();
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
  ClearTheWay();
  music->PlayOutroTrackWithDelay(5.5);
  Templates::Create("GameOutroAnimationViewV3", object());
}
