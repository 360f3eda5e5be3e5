#include "battle/view/end/GameOutroControllerV3.h"

#include "account/CustomerManager.h"
#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "battle/view/UIController.h"
#include "battle/view/audio/DynamicAudioMixer.h"
#include "battle/view/end/AdvertRow.h"
#include "battle/view/end/AvatarClashOutroController.h"
#include "battle/view/end/EventScoreView.h"
#include "battle/view/end/OpponentPanel.h"
#include "battle/view/end/OutroErrorMessage.h"
#include "battle/view/end/TrophiesGroup.h"
#include "battle/view/taunts/TauntHelper.h"
#include "battle/view/taunts/TauntsPopupController.h"
#include "cards/db/DatabaseManager.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"
#include "onboarding/GameIntroController.h"
#include "services/Services.h"
#include "ui/audio/Sounds.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

Registered<GameOutroControllerV3> registered;

using GameType = GameStaticData::GameType;
using GameEndState = GameStaticData::GameEndState;
using WinCondition = GameOutcome::WinCondition;

const char* ProblemOf(GameEndState state) {
  switch (state) {
    case GameEndState::CONCEDED:
      return "You conceded!";
    case GameEndState::OPPONENT_CONCEDED:
      return "Opponent conceded!!";
    case GameEndState::DISCONNECTED:
      return "You lost the connection.";
    case GameEndState::OPPONENT_DISCONNECTED:
      return "Opponent disconnected!";
    default:
      return "";
  }
}

const char* TypeName(const GameConfig& config) {
  if (config.isPracticeGame) return "Practice Match";
  if (config.gameType == GameType::LEAGUE) return "League match";
  if (config.gameType == GameType::EVENT) return "Event match";
  if (config.gameType == GameType::TUTORIAL) return "The real thing";
  return config.gameType == GameType::FRIEND ? "Friend" : "Casual";
}

}  // namespace

void GameOutroControllerV3::Bind(Binder& bind) {
  bind("avatarClash", avatarClash)("dualButtonsContainer", dualButtonsContainer);
  bind("tauntsPopup", dualButtonsContainer->tauntsPopupController);
  bind("myTaunt", dualButtonsContainer->myTaunt)("opponentTaunt", opponentTaunt);
  bind("playerBackgroundImage", avatarClash->playerBackgroundImage);
  bind("opponentBackgroundImage", avatarClash->opponentBackgroundImage);
  bind("loadingSpinner", loadingSpinner)("noInternetView", noInternetView);
  bind("buttonsContainer", buttonsContainer)("homeButton", homeButton)("nextButton", nextButton);
  bind("nextButtonText", nextButtonText)("roundsRow", roundsRow)("logBookButton", logBookButton);
  bind("waitsAtHome", waitsAtHome)("worlds", worlds);
  bind("resultLabel", resultLabel)("gameEndProblemText", gameEndProblemText)("matchTypeText", matchTypeText);
  bind("winnerPopup", winnerPopup)("loserPopup", loserPopup);

  bind("rewardsTitle", rewardsTitle)("leagueInfoContainer", leagueInfoContainer)("tierText", tierText);
  bind("rankText", rankText)("leagueRankImage", leagueRankImage)("trophyGroup", trophyGroup);
  bind("eventScoreContainer", eventScoreContainer)("capCountdownLabel", capCountdownLabel);
  bind("xpRow", xpRow)("coinsRow", coinsRow)("seasonRow", seasonRow)("advertRow", advertRow);

  bind.Action("NextButtonPressed", &GameOutroControllerV3::NextButtonPressed);
  bind.Action("RetryButtonPressed", &GameOutroControllerV3::RetryButtonPressed);
  bind.Action("HomeButtonPressed", &GameOutroControllerV3::HomeButtonPressed);
  bind.Action("LogBookButtonPressed", &GameOutroControllerV3::LogBookButtonPressed);
}

void GameOutroControllerV3::Start() {
  gameConfig = GameStaticData::gameConfig;
  gameOutcome = GameStaticData::gameOutcome;
  if (!gameConfig || !gameOutcome) return HomeButtonPressed();
  const GameType type = gameConfig->gameType;
  const PlayerData opponent = GameStaticData::opponentData ? *GameStaticData::opponentData : PlayerData();
  outroAnimatorController = object().Get<Clips>();
  avatarClash->ShowPlayers(GameStaticData::playerData ? *GameStaticData::playerData : PlayerData(), opponent);
  avatarClash->clashed.Add(this, [this] { StartRoutine(BeginOutroAnimation()); });
  if (gameConfig->isPracticeGame || type == GameType::TUTORIAL) {  // against nobody
    dualButtonsContainer->object().SetActive(false);
  } else {
    dualButtonsContainer->Show(opponent, type == GameType::FRIEND);
  }
  waitsAtHome->SetActive(type == GameType::TUTORIAL);
  CanvasOverlay::Instance()->KeepTopFree(*worlds);  // no banner covers who wins
  Services::Current().rooms->playerPropertiesChanged.Add(
      this, [this](const RoomPlayer& opponent, const Json& changed) {
        const Json* taunt = FindMember(changed, TauntHelper::postGameTaunt);
        if (taunt && TauntHelper::IsHeard(opponent.userId)) ShowOpponentTaunt(*taunt);
      });
  logBookButton->SetActive(object().GetInParent<UIController>() != nullptr);
  SetErrorMessage();

  hasRewards = !gameConfig->isPracticeGame && type != GameType::FRIEND && type != GameType::TUTORIAL;
  const bool conceded = !gameOutcome->gameWon && gameOutcome->winCondition == WinCondition::CONCEDE;
  advertRow->capped.Add(this, [this](int64_t end) { rewardAvailableDate = end; });
  if (hasRewards && !conceded)
    advertRow->CheckCustomerCurrencyStatus(gameOutcome->gameWon ? AdPlacement::GAME_WON
                                                                : AdPlacement::GAME_LOST);
  Report();
}

// The player may go on from here to a friend's match, whose records are there already.
void GameOutroControllerV3::OnDestroy() {
  if (GameStaticData::gameConfig == gameConfig) GameStaticData::ClearData();
}

void GameOutroControllerV3::SetErrorMessage() {
  SetTitle();  // not seen yet
  matchTypeText->SetText(Localised::Of(TypeName(*gameConfig)));
  gameEndProblemText->SetText(Localised::Of(ProblemOf(gameConfig->gameEndState)));
  if (gameConfig->gameEndState == GameEndState::STARTED_ANOTHER_GAME)
    Templates::Create<OutroErrorMessage>("Outro/OutroErrorMessage", object())
        .SetMessage(Localised::Of("Your account has joined a game o"));
}

// --- The result ---

// Both players are face to face and wait for the result.
Routine GameOutroControllerV3::BeginOutroAnimation() {
  constexpr double buttonsAfter = 3;
  loadingSpinner->SetActive(!hasUpdatedUI);
  co_await Until([this] { return hasUpdatedUI; });
  loadingSpinner->SetActive(false);
  ShowResult();
  co_await Seconds(buttonsAfter);
  ShowButtons();
}

void GameOutroControllerV3::ShowResult() {
  const bool won = gameOutcome->gameWon;
  if (shownWin == won) return;
  shownWin = won;
  SetTitle();
  avatarClash->Decide(won);
  outroAnimatorController->SetTrigger(won ? "hasWon" : "hasLost");
  winnerPopup->SetActive(won);
  loserPopup->SetActive(!won && gameOutcome->winCondition != WinCondition::ROOM_CLOSED);
  Sounds::Play(won ? "Victory" : "Defeat");
  ShowRounds();
}

void GameOutroControllerV3::SetTitle() {
  const bool won = gameOutcome->gameWon;
  const bool isVoid = gameOutcome->winCondition == WinCondition::ROOM_CLOSED;
  resultLabel->SetText(Localised::Of(isVoid ? "Match aborted" : won ? "Victory" : "Defeat"));
  resultLabel->SetGradient(won ? "victoryGradient" : "defeatGradient");
}

void GameOutroControllerV3::ShowRounds() {
  constexpr double first = 0.6, eachAfter = 0.16;
  roundsRow->DestroyChildren();
  double delay = first;
  for (const auto& [round, lead] : gameOutcome->rounds) {
    Object& pip = Templates::Create(lead > 0 ? "Outro/RoundWon" : "Outro/RoundLost", *roundsRow);
    pip.rect.SetScale(0);
    TweenTo(pip, Property::Scale, 1, 0.3).Ease(Easing::OutBack).Delay(delay).OnStart([] {
      Sounds::Play("Tap", 0.6f);
    });
    delay += eachAfter;
  }
}

void GameOutroControllerV3::ShowButtons() {
  if (isReporting || noInternetView->ActiveSelf() || buttonsContainer->ActiveSelf()) return;
  buttonsContainer->SetActive(true);
  homeButton->SetActive(hasRewards);
  if (!hasRewards) nextButtonText->Show("Home");
  auto& group = buttonsContainer->GetOrAdd<CanvasGroup>();
  group.opacity = 0;
  TweenTo(group, Property::Opacity, 1, 1);
}

void GameOutroControllerV3::ShowOpponentTaunt(const Json& tauntID) {
  if (!tauntID.is_string()) return;
  if (const auto taunt = DatabaseManager::GetNonConWithKey(tauntID.get<std::string>()))
    opponentTaunt->Say(*taunt);
}

// --- Buttons ---

// First to the rewards, then home.
void GameOutroControllerV3::NextButtonPressed() {
  if (!hasRewards || viewState == View::Rewards) return HomeButtonPressed();
  viewState = View::Rewards;
  Services::Current().rooms->LeaveRoom();  // what the opponent says from now on comes as a banner
  outroAnimatorController->SetTrigger("showRewards");
  StartRoutine(BeginRewardsAnimation());
  StartRoutine(OfferWayHome());
}

// The same button then leads home. It comes anew, so that a tap too many doesn't skip the rewards.
Routine GameOutroControllerV3::OfferWayHome() {
  auto& group = *buttonsContainer->Get<CanvasGroup>();
  KillTweens(group);
  group.takesInput = false;
  co_await TweenTo(group, Property::Opacity, 0, 0.2);
  buttonsContainer->SetActive(false);
  dualButtonsContainer->object().SetActive(false);
  homeButton->SetActive(false);
  nextButtonText->Show("Home");
  co_await Seconds(0.4);
  group.takesInput = true;
  buttonsContainer->SetActive(true);
  TweenTo(group, Property::Opacity, 1, 0.3);
}

void GameOutroControllerV3::RetryButtonPressed() {
  offlineSince.reset();
  Report();
}

void GameOutroControllerV3::HomeButtonPressed() {
  if (auto* music = object().GetInParent<DynamicAudioMixer>()) music->ResetMusicEffects();
  CustomerManager::Instance()->SetGameInactive();
  Services::Current().rooms->LeaveRoom();
  StopAllRoutines();
  const Customer* player = Customer::Instance();
  AppStaticData::Get().showInterstitial = player && player->ShouldShowInterstitial();
  GameIntroController::LoadNextScene();
}

void GameOutroControllerV3::LogBookButtonPressed() {
  if (auto* battle = object().GetInParent<UIController>()) battle->ToggleHistorySlider();
}
