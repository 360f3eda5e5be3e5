#pragma once
#include "app/RWGenericRequest.h"
#include "engine/core/Answer.h"
#include "engine/data/Records.h"

// One endpoint of the backend, and what it answered. All endpoints of a feature stand in one header, such as
// account/AccountRequests.h:
//
//   // Opens a level's reward.
//   struct ClaimLevelRewardRequest : BackendRequest<Reward> {
//     explicit ClaimLevelRewardRequest(int level)
//         : BackendRequest(WebRequest::Get("rewards/level/claim/{}", level).ChangesSomething()) {}
//     void Succeeded() override;  // only when the player changes by it
//   };
//
// Sent is sent: it goes through and updates the player even when the screen that asked has closed. Only who
// still waits is told:
//
//   const auto claim = co_await Send<ClaimLevelRewardRequest>(5);
//   if (claim->succeeded) Show(claim->answer);
//
//   Send<ClaimLevelRewardRequest>(5).Then(this, [this](const auto& claim) { ... });
template <class Record = void>
class BackendRequest : public RWGenericRequest {
 public:
  using RWGenericRequest::RWGenericRequest;
  Record answer{};

 protected:
  // Both may throw DataError for an answer that makes no sense.
  virtual void Read(const Json& json) { Populate(answer, json); }
  virtual void Succeeded() {}

 private:
  void HandleRequestSuccess(const WebRequest& request) final {
    Read(ParseJson(request.text));
    Succeeded();
  }
};

// One whose answer says nothing.
template <>
class BackendRequest<void> : public RWGenericRequest {
 public:
  using RWGenericRequest::RWGenericRequest;

 protected:
  virtual void Succeeded() {}

 private:
  void HandleRequestSuccess(const WebRequest&) final { Succeeded(); }
};

template <class Endpoint>
using Sent = Answer<std::shared_ptr<const Endpoint>>;

template <class Endpoint, class... Arguments>
Sent<Endpoint> Send(Arguments&&... arguments) {
  const auto request = std::make_shared<Endpoint>(std::forward<Arguments>(arguments)...);
  const Sent<Endpoint> sent;
  RWGenericRequest::Start(request, [sent, request] { sent(request); });
  return sent;
}
