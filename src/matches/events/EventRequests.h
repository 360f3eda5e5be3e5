#pragma once
#include "matches/leagues/LeagueRequests.h"

// The special event that runs, else one that is over and whose reward waits, else the next one. Dates are in
// seconds.
struct GetEventDetailsRequest : BackendRequest<std::vector<LeagueStatusDetail>> {
  static constexpr const char* channel = "2";

  GetEventDetailsRequest() : BackendRequest(WebRequest::Get("leaderboard/event/status")) {}
  std::optional<LeagueStatusDetail> eventResponse;  // empty: there is none
  void Succeeded() override;
};
