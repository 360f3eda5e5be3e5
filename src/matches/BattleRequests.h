#pragma once
#include "app/BackendRequest.h"
#include "battle/engine/records/BattleStatusResponse.h"

// What the backend is asked about matches.

// Whether a match was counted, and who won it.
struct BattleStatusRequest : BackendRequest<BattleStatusResponse> {
  explicit BattleStatusRequest(const std::string& gameID)
      : BackendRequest(WebRequest::Get("battle/status/{}", gameID)) {}
};

// Ends a match that can't go on. Who asks tells the player.
struct BattleAbortRequest : BackendRequest<> {
  explicit BattleAbortRequest(const std::string& gameID, const Json& gameData = Json::object())
      : BackendRequest(WebRequest::Post("battle/abort/{}", gameID).Body(gameData)) {
    supressErrorMessage = true;
  }
};

// What the player did in a match, for tasks to count.
struct TaskEventsRequest : BackendRequest<> {
  explicit TaskEventsRequest(const Json& events)
      : BackendRequest(WebRequest::Post("tasks/events").Body(events)) {}
};
