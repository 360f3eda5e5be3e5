#include "matches/leagues/GameModeController.h"

#include "app/Localised.h"
#include "app/TimerFormatting.h"
#include "battle/engine/records/GameStaticData.h"
#include "cards/db/DatabaseManager.h"
#include "engine/core/Binder.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "engine/ui/Theme.h"
#include "matches/leagues/LeagueCompleteView.h"
#include "matches/leagues/LeagueLeaderboardView.h"
#include "matches/leagues/LeagueRanksView.h"
#include "matches/leagues/LeagueRequests.h"
#include "matches/leagues/LeagueShields.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/navigation/SceneUtilities.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<GameModeController> registered;
}

void GameModeController::Bind(Binder& bind) {
  bind("matchView", matchView)("loadingSpinner", loadingSpinner)("emptyState", emptyState)("arenas", arenas);
  bind("leagueRanksView", leagueRanksView)("leaderboardView", leaderboardView);
  bind("leagueCompleteView", leagueCompleteView)("shieldsContainer", shieldsContainer);
  bind("backgroundImage", backgroundImage)("leagueRankImage", leagueRankImage);
  bind("leagueNameLabel", leagueNameLabel)("leagueTimerLabel", leagueTimerLabel)("rankLabel", rankLabel);
  bind("rankNameLabel", rankNameLabel)("scoreLabel", scoreLabel)("selectDeckButton", selectDeckButton);
  bind("startingEnergyLabel", startingEnergyLabel)("energyPerTurnLabel", energyPerTurnLabel);
  bind("maxEnergyLabel", maxEnergyLabel);
  bind.Action("SelectDeckButtonPressed", &GameModeController::SelectDeckButtonPressed);
  bind.Action("BackButtonPressed", &GameModeController::BackButtonPressed);
}

void GameModeController::Start() {
  leagueCompleteView->claimed.Add(this, &GameModeController::LoadLeagueStatus);
  LoadLeagueStatus();
}

void GameModeController::LoadLeagueStatus() {
  loadingSpinner->SetActive(true);
  Send<LeagueStatusRequest>().Then(this, [this](const auto& request) {
    loadingSpinner->SetActive(false);
    if (!request->succeeded)
      return CanvasOverlay::ShowErrorMessage(Localised::Of("Error loading league information"));
    if (!request->answer.empty()) leagueStatusDetail = request->answer.front();
    if (leagueStatusDetail.unclaimedReward) return leagueCompleteView->Show(leagueStatusDetail);
    emptyState->SetActive(!leagueStatusDetail.rules);
    if (leagueStatusDetail.rules) ShowSeason();
  });
}

void GameModeController::ShowSeason() {
  leagueNameLabel->SetText(ToUpper(leagueStatusDetail.attributes.title));
  const Json* banner = leagueStatusDetail.attributes.assets.Find("bg");
  if (banner && banner->is_string())
    ImageManager::LoadImageForKey(banner->get<std::string>(), backgroundImage);
  ShowRules(*leagueStatusDetail.rules);
  leaderboardView->channelId = leagueStatusDetail.Channel();
  countdown.Stop();
  countdown = StartRoutine(CountDown());
  Send<LeagueTiersRequest>(leagueStatusDetail.Channel()).Then(this, [this](const auto& request) {
    if (request->succeeded) ShowTiers(request->answer);
  });
  TabBarButtonPressed(tab);
}

void GameModeController::ShowRules(const LeagueRules& rules) {
  startingEnergyLabel->SetText(std::to_string(rules.startingEnergy));
  energyPerTurnLabel->SetText(fmt::format("+{}", rules.energyPerTurn));
  maxEnergyLabel->SetText(rules.energyCap < 0 ? Localised::Of("NO CAP") : std::to_string(rules.energyCap));
  arenas->DestroyChildren();
  for (const FeaturedCollectionData& featured : rules.featuredCollectionsV3) {
    const auto collection = DatabaseManager::GetCollectionWithCode(featured.code);
    if (!collection) continue;
    Object& arena = Templates::Create("Leagues/FeaturedCollection", *arenas);
    auto* name = arena.Find("collectionName")->Get<Text>();
    name->SetText(collection->name + (featured.guaranteed ? "*" : ""));
    if (featured.guaranteed) name->color = Theme::Get().ColorOf("accent");
    ImageManager::LoadImageForKey(collection->GetAsset("team_logo") + "_r",
                                  arena.Find("collectionIcon")->Get<Image>());
  }
}

void GameModeController::ShowTiers(const std::vector<LeagueTierDetail>& tiers) {
  leagueRanksView->SetSeason(leagueStatusDetail, tiers);
  for (const LeagueTierDetail& tier : tiers) {
    if (!leagueStatusDetail.IsIn(tier)) continue;
    rankLabel->SetText(Localised::Of("RANK [NUMBER]", tier.tier));
    rankNameLabel->SetText(ToUpper(tier.tierName));
    const int64_t score = leagueStatusDetail.currentScore;
    scoreLabel->SetText(Localised::Of(score == 1 ? "[NUMBER] SHIELD" : "[NUMBER] SHIELDS", score));
    shieldsContainer->Show(tier, leagueStatusDetail);
    ImageManager::LoadImageForKey(tier.Asset("circle"), leagueRankImage);
  }
}

Routine GameModeController::CountDown() {
  selectDeckButton->SetInteractable(true);
  const auto left = [this] { return leagueStatusDetail.endDate - world().clock.UtcNow() / 1000; };
  for (; left() > 0; co_await Seconds(1))
    leagueTimerLabel->SetText(TimerFormatting::GetShortFormattedEndDateForSeconds(left()));
  leagueTimerLabel->SetText("");
  selectDeckButton->SetInteractable(false);
}

void GameModeController::TabBarButtonPressed(int newTab) {
  tab = newTab;
  const bool hasSeason = leagueStatusDetail.rules && !leagueStatusDetail.unclaimedReward;
  matchView->SetActive(hasSeason && tab == 0);
  leagueRanksView->object().SetActive(hasSeason && tab == 1);
  leaderboardView->object().SetActive(hasSeason && tab == 2);
}

void GameModeController::SelectDeckButtonPressed() {
  const LeagueRules& rules = *leagueStatusDetail.rules;
  GameStaticData::ClearData();
  GameStaticData::gameConfig = std::make_shared<GameConfig>();
  GameConfig& config = *GameStaticData::gameConfig;
  config.gameType = GameStaticData::GameType::LEAGUE;
  config.gameRules = rules;
  config.noobThreshold = static_cast<int>(rules.noobThreshold);
  config.firstSearchTolerance = static_cast<int>(rules.firstSearchTolerance);
  config.secondSearchTolerance = static_cast<int>(rules.secondSearchTolerance);
  world().scenes.Load("DecksScene", SceneMode::Add);
}

void GameModeController::BackButtonPressed() {
  GameStaticData::ClearData();
  SceneUtilities::LoadHomeScreen();
}
