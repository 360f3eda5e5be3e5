#include "matches/modes/GameModeController.h"

#include "account/Customer.h"
#include "app/Backend.h"
#include "app/Localised.h"
#include "app/RemoteConfigVariablesManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "matches/leagues/LeagueCompleteView.h"
#include "matches/leagues/LeagueLeaderboardView.h"
#include "matches/leagues/LeagueRanksView.h"
#include "matches/leagues/LeagueRequests.h"
#include "matches/modes/DeckChoice.h"
#include "matches/modes/GameModeCell.h"
#include "matches/modes/UnlockLeaguePopupController.h"
#include "onboarding/FirstRun.h"
#include "onboarding/GameIntroController.h"
#include "services/Services.h"
#include "social/sharing/ShareViewController.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/navigation/GenericNavBarController.h"
#include "ui/navigation/HomeScreenSceneLoader.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/widgets/Countdown.h"

namespace {

Registered<GameModeController> registered;

using GameType = GameStaticData::GameType;
using Page = GameModeCell::Page;

struct CasualMode {
  const char* name;
  GameModeConfig config;
};
const CasualMode casualModes[] = {
    {"STANDARD", {.gameType = GameType::CASUAL}},
    {"LOW ENERGY", {.gameType = GameType::CASUALLOW, .startingEnergy = 4, .energyPerTurn = 4}},
    {"HIGH ENERGY", {.gameType = GameType::CASUALHIGH, .startingEnergy = 14, .energyPerTurn = 14}},
};
constexpr const char* casualPreference = "casual_preference";
constexpr const char* leagueMode = "LEAGUE";

std::string LastModeKey() { return Customer::Instance()->custId + "_last_mode"; }

}  // namespace

void GameModeController::Open(GameType mode) {
  GameStaticData::ClearData();
  GameStaticData::gameConfig = std::make_shared<GameConfig>();
  GameStaticData::gameConfig->gameType = mode;
  World::Current().scenes.Load("GameModeSceneCombined");
}

GameType GameModeController::LastMode() {
  const std::string standard = RemoteConfigVariablesManager::GetStringVariable("defaultGameMode");
  const std::string last = Services::Current().preferences.GetText(LastModeKey(), standard);
  return last == leagueMode ? GameType::LEAGUE : GameType::CASUAL;
}

void GameModeController::OpenLast() {
  const bool isNewPlayer = FirstRun::Get().position.has_value();  // old accounts play at once
  if (!isNewPlayer || !GameIntroController::TeachesFirst()) Open(LastMode());
}

void GameModeController::Bind(Binder& bind) {
  bind("matchView", matchView)("loadingSpinner", loadingSpinner)("emptyState", emptyState);
  bind("playAGameHint", playAGameHint)("navBar", navBar)("tabBar", tabBar)("otherModeLabel", otherModeLabel);
  bind("leagueRanksView", leagueRanksView)("leaderboardView", leaderboardView);
  bind("leagueCompleteView", leagueCompleteView)("pages", pages)("backgroundImage", backgroundImage);
  bind("leagueNameLabel", leagueNameLabel)("leagueTimerLabel", leagueTimer);
  bind("selectDeckButton", selectDeckButton)("tryAgain", tryAgain);
  bind.Action("LoadLeagueStatus", &GameModeController::LoadLeagueStatus);
  bind.Action("OtherModePressed", &GameModeController::OtherModePressed);
  bind.Action("SelectDeckButtonPressed", &GameModeController::SelectDeckButtonPressed);
  bind.Action("ShareDeckButtonPressed", &GameModeController::ShareDeckButtonPressed);
  bind.Action("BackButtonPressed", &GameModeController::BackButtonPressed);
}

void GameModeController::Start() {
  const auto& config = GameStaticData::gameConfig;
  isCasualGame = config && config->gameType != GameType::LEAGUE;
  navBar->SetTitle(isCasualGame ? "CASUAL" : "LEAGUES");
  otherModeLabel->Show(isCasualGame ? "Leagues" : "Casual matches");
  isCasualGame ? SetUpCasual() : SetUpLeague();
}

void GameModeController::TabBarButtonPressed(int tab) {
  selectedTabIndex = tab;
  isCasualGame ? ShowCasual(tab) : ShowLeague(tab);
}

// --- Casual matches ---

void GameModeController::SetUpCasual() {
  std::vector<std::string> names;
  for (const CasualMode& mode : casualModes) names.push_back(mode.name);
  tabBar->SetButtonTexts(names);
  loadingSpinner->SetActive(false);
  matchView->SetActive(true);
  backgroundImage->LoadTextureResource("Sprites/Leagues/casual");
  leagueNameLabel->SetText(Localised::Of("Just for fun"));
  // They never end: the name takes the clock's place.
  Object& clock = *leagueTimer->object().Parent();
  clock.SetActive(false);
  leagueNameLabel->object().rect.SetAnchoredPosition({0, clock.rect.AnchoredPosition().y});
  const int last = Services::Current().preferences.GetInt(casualPreference);
  tabBar->ButtonPressedForIndex(std::clamp(last, 0, static_cast<int>(std::size(casualModes)) - 1));
}

void GameModeController::ShowCasual(int tab) {
  Services::Current().preferences.SetInt(casualPreference, tab);
  GameConfig config;
  config.SetConfig(casualModes[tab].config);
  leagueStatusDetail.rules = config.gameRules;
  pages->Show({Page::Power}, leagueStatusDetail);
}

// --- The league ---

void GameModeController::SetUpLeague() {
  constexpr int standings = 2;
  tabBar->ShowTab(standings, RemoteConfigVariablesManager::GetBoolVariable("showLeagueLeaderboard"));
  leagueCompleteView->claimed.Add(this, &GameModeController::LoadLeagueStatus);
  Backend::Current().answeredLate.Add(this, [this](const std::string& path) {
    if (path.starts_with("leaderboard/claim/")) LoadLeagueStatus();
  });
  leagueTimer->over.Add(this, [this] { selectDeckButton->SetInteractable(false); });
  leagueTimer->askNext.Add(this, &GameModeController::LoadLeagueStatus);
  pages->scroller->listScrolled.Add(this, [this](float place) {
    if (place > 0) playAGameHint->SetActive(false);  // it speaks of the first page
  });
  LoadLeagueStatus();
}

void GameModeController::LoadLeagueStatus() {
  loadingSpinner->SetActive(true);
  tryAgain->SetActive(false);
  selectDeckButton->SetInteractable(false);
  Send<LeagueStatusRequest>().Then(this, [this](const auto& request) {
    loadingSpinner->SetActive(false);
    leagueStatusDetail = {};
    ShowLeague(selectedTabIndex);  // a season that was on show is over
    tryAgain->SetActive(!request->succeeded);
    if (!request->succeeded)
      return CanvasOverlay::ShowErrorMessage(Localised::Of("Error loading league information"));
    if (!request->answer.empty()) leagueStatusDetail = request->answer.front();
    if (leagueStatusDetail.unclaimedReward) return leagueCompleteView->Show(leagueStatusDetail);
    leagueCompleteView->object().SetActive(false);
    emptyState->SetActive(!leagueStatusDetail.rules);
    if (leagueStatusDetail.rules) ShowSeason();
  });
}

void GameModeController::ShowSeason() {
  constexpr double hintSeconds = 8;
  leagueNameLabel->SetText(leagueStatusDetail.attributes.title);
  ImageManager::LoadImageForKey(leagueStatusDetail.attributes.Asset("bg"), backgroundImage);
  leagueRanksView->SetSeason(leagueStatusDetail);
  leaderboardView->SetSeason(leagueStatusDetail);
  leagueTimer->object().Parent()->SetActive(leagueStatusDetail.endDate > 0);  // casual matches never end
  leagueTimer->To(leagueStatusDetail.endDate);
  selectDeckButton->SetInteractable(true);  // though this device's clock says that it is over
  // A season may begin with some shields.
  playAGameHint->SetActive(leagueStatusDetail.battleCount == 0 && leagueStatusDetail.currentScore == 0);
  After(hintSeconds, [this] { playAGameHint->SetActive(false); });
  std::vector<Page> kinds{Page::Rank, Page::Collections, Page::Power};
  if (!leagueStatusDetail.currentTier) std::erase(kinds, Page::Rank);
  pages->Show(kinds, leagueStatusDetail);
  ShowLeague(selectedTabIndex);
}

void GameModeController::ShowLeague(int tab) {
  const bool hasSeason = leagueStatusDetail.rules && !leagueStatusDetail.unclaimedReward;
  matchView->SetActive(hasSeason && tab == 0);
  leagueRanksView->object().SetActive(hasSeason && tab == 1);
  leaderboardView->object().SetActive(hasSeason && tab == 2);
}

// --- Buttons ---

void GameModeController::OtherModePressed() {
  if (isCasualGame && !UnlockLeaguePopupController::IsOpen(*Customer::Instance()))
    return UnlockLeaguePopupController::OpenLeagues();  // tells what is missing
  Services::Current().preferences.SetText(LastModeKey(), isCasualGame ? leagueMode : "CASUAL");
  Open(isCasualGame ? GameType::LEAGUE : GameType::CASUAL);
}

void GameModeController::SelectDeckButtonPressed() {
  Services::Current().preferences.SetText(LastModeKey(), isCasualGame ? "CASUAL" : leagueMode);
  const GameType mode = isCasualGame ? casualModes[selectedTabIndex].config.gameType : GameType::LEAGUE;
  DeckChoice::Open(mode, *leagueStatusDetail.rules);
}

// The one that the player plays with.
void GameModeController::ShareDeckButtonPressed() {
  if (const auto& deck = Customer::Instance()->deck) ShareViewController::ShareDeck(*deck);
}

void GameModeController::BackButtonPressed() {
  GameStaticData::ClearData();
  HomeScreenSceneLoader::LoadHomeScreen();
}
