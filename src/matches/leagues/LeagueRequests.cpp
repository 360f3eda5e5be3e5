#include "matches/leagues/LeagueRequests.h"

#include "account/Customer.h"
#include "app/AnalyticsManager.h"
#include "app/Backend.h"
#include "app/Localised.h"
#include "engine/core/Object.h"
#include "services/Services.h"
#include "store/packs/OpenPackData.h"

namespace {

void UpdateTier(Customer& player, const LeagueStatusDetail& season) {
  Preferences& preferences = Services::Current().preferences;
  const LeagueStatusTier& tier = *season.currentTier;
  const std::string lastTier = "league_tier_" + player.custId;
  if (tier.tier == preferences.GetInt(lastTier) + 1)
    AnalyticsManager::SendGenericAnalyticsEvent("league_rank_up",
                                                {{"rank_name", tier.tierName}, {"rank_number", tier.tier}});
  preferences.SetInt(lastTier, static_cast<int>(tier.tier));
  player.currentScore = season.currentScore;
  player.leagueRules = *season.rules;
  auto& league = player.Get<LeagueProgress>();
  league.currentTier = season.currentTier;
  league.nextTier = season.nextTier;
}

}  // namespace

void LeagueStatusRequest::Succeeded() {
  Backend::Current().Settle("leaderboard/claim/");
  Customer* player = Customer::Instance();
  if (!player) return;
  Preferences& preferences = Services::Current().preferences;
  const std::string endDate = player->custId + "_leagueEndDate";
  preferences.Delete(endDate);
  if (answer.empty() || answer.front().endDate <= 0) return;
  LeagueStatusDetail& season = answer.front();
  preferences.SetText(endDate, std::to_string(season.endDate));
  player->leagueRewardToClaim = season.unclaimedReward.has_value();
  if (season.rules && season.rules->energyCap >= LeagueRules::noCap) season.rules->energyCap = -1;
  if (season.rules && season.currentTier) UpdateTier(*player, season);
  player->Get<LeagueProgress>().heard();
}

void LeagueTiersRequest::Succeeded() {
  for (size_t i = 1; i < answer.size(); ++i)
    if (answer[i - 1].thresholdScore != 0)
      answer[i].shieldThreshold = answer[i - 1].thresholdScore - answer[i].thresholdScore;
}

LeagueCurrentRequest::LeagueCurrentRequest(bool friends, const std::string& channelId)
    : BackendRequest(friends ? WebRequest::Get("leaderboard/current/{}?friendsOnly=true", channelId)
                             : WebRequest::Get("leaderboard/current/{}", channelId)) {}

void LeagueClaimRequest::ClaimAndOpen(Component* screen, const std::string& channelId,
                                      std::function<void(bool)> done) {
  Send<LeagueClaimRequest>(channelId).Then(screen, [done = std::move(done),
                                                    loading = LoadingView()](const auto& request) {
    if (!request->succeeded)
      return CanvasOverlay::ShowErrorMessage(Localised::Of("Error fetching league rewards."));
    const Reward reward = request->answer.empty() ? Reward() : request->answer.front().rewardIssued.reward;
    done(!reward.pack.empty());
    OpenPackData::Open(reward);
  });
}
