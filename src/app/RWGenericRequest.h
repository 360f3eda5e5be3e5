#pragma once
#include <functional>
#include <memory>
#include <string>

#include "app/RWErrorResponse.h"
#include "app/WebRequest.h"
#include "engine/core/Routine.h"

// Base of every backend request; endpoints derive from `BackendRequest` (app/BackendRequest.h). It adds the
// session, the language and the time-out, retries, signs in again, reports errors to the player, and calls
// exactly one of the two handlers.
class RWGenericRequest {
 public:
  explicit RWGenericRequest(WebRequest request) : request(std::move(request)) {}
  virtual ~RWGenericRequest() = default;
  RWGenericRequest(const RWGenericRequest&) = delete;
  RWGenericRequest& operator=(const RWGenericRequest&) = delete;

  bool needsSession = true;
  bool supressErrorMessage = false;  // of a refusal (HTTP 400); the caller reads `error` instead
  bool isQuiet = false;              // the player doesn't wait for it: no message at all
  bool goesOn = false;               // sent until it is answered, whoever goes back meanwhile
  RWErrorResponse error;             // of the failure
  bool succeeded = false;            // it was answered, and the answer understood
  // The backend has said yes or no. Else nobody knows whether it was carried out, and what matters is sent
  // again.
  bool HasAnswer() const;

  // Sends it and calls `ended` once, whatever happens, unless the game ends first. Nobody has to wait for it.
  // When the player goes back from the wait for it, it has failed at once, and is taken back: unless the
  // backend has carried it out by then, it never will.
  static void Start(std::shared_ptr<RWGenericRequest> request, std::function<void()> ended);

  // Shows the present error record, or an unexpected error with the code when there is none.
  void ShowErrorMessage(int code) const;
  // The text for the player; also reports the error to analytics.
  static std::string GetErrorMessage(const RWErrorResponse& error);

 protected:
  // May throw DataError for an answer that makes no sense: the request has then failed.
  virtual void HandleRequestSuccess(const WebRequest& request);
  virtual void HandleRequestError(const WebRequest&) {}
  // Perhaps nobody looks any more: then it is neither tried again nor is anybody told.
  virtual bool StillWanted() const { return true; }

 private:
  WebRequest request;
  double made = 0;  // game time
  bool hasError = false;
  bool mayHaveArrived = false, isTakenBack = false;
  bool IsUnclear() const { return request.once && mayHaveArrived; }

  static Routine RunAndTell(std::shared_ptr<RWGenericRequest> request, std::function<void()> ended);
  static Routine HeedGoingBack(std::shared_ptr<RWGenericRequest> request, RoutineHandle run,
                               std::function<void()> ended);
  std::string What() const;  // the same for the player's next tap on the same
  Routine Run();
  Routine SendOnce(std::string id, std::string sessionToken);
  bool Succeed();  // false: the answer makes no sense
  void Fail(RWErrorResponse record, bool show);
};
