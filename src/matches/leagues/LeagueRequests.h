#pragma once
#include "app/BackendRequest.h"
#include "matches/leagues/LeagueRecords.h"

// Where the player stands, as last heard. The rules and the score are on the customer itself.
struct LeagueProgress {
  std::optional<LeagueStatusTier> currentTier, nextTier;
  Event<> heard;  // of the season, from the operator
};

// The season that runs. Also brings the player's league data up to date. The league's own screen says when
// that fails.
struct LeagueStatusRequest : BackendRequest<std::vector<LeagueStatusDetail>> {
  LeagueStatusRequest() : BackendRequest(WebRequest::Get("leaderboard/status")) { isQuiet = true; }
  void Succeeded() override;
};

// All tiers of a channel's season, the top one first.
struct LeagueTiersRequest : BackendRequest<std::vector<LeagueTierDetail>> {
  explicit LeagueTiersRequest(const std::string& channelId)
      : BackendRequest(WebRequest::Get("leaderboard/tiers/{}", channelId)) {}
  void Succeeded() override;
};

// The standings, of everybody or among friends.
struct LeagueCurrentRequest : BackendRequest<std::vector<LeaguePositionDetail>> {
  LeagueCurrentRequest(bool friends, const std::string& channelId);
};

// The standings at the end of the season before.
struct LeagueHistoryRequest : BackendRequest<LeagueHistoryDetail> {
  explicit LeagueHistoryRequest(bool friends)
      : BackendRequest(WebRequest::Get("leaderboard/status?friendsOnly={}", friends)) {}
};

// Claims the reward of the season before. It is given once.
struct LeagueClaimRequest : BackendRequest<std::vector<LeagueClaimRewardDetail>> {
  explicit LeagueClaimRequest(const std::string& channelId)
      : BackendRequest(WebRequest::Put("leaderboard/claim/{}", channelId)) {
    isQuiet = true;
  }

  // For the screen that asks: claims, and goes on to open the packs. `done` hears whether there are any, or
  // another device has claimed them before. Should the opening fail, they wait on the home screen.
  static void ClaimAndOpen(Component* screen, const std::string& channelId, std::function<void(bool)> done);
};
