#pragma once
#include <functional>
#include <string>

#include "app/RWErrorResponse.h"
#include "app/WebRequest.h"
#include "engine/core/Component.h"
#include "engine/core/Routine.h"
#include "engine/data/Json.h"

// Base of every backend request. It adds the session, the language and the time-out, retries, signs in again,
// reports errors to the player, and calls exactly one of the two handlers.
//
//   class CurrencyRequest : public RWGenericRequest {
//    public:
//     OrderedMap<std::string, Json> balances;
//     Routine UpdateCurrency(std::string customer) {
//       co_await MakeRequestWithBody(WebRequest::Post(AddressPath("customers/{}/currency", customer)),
//                                    Json::array());
//     }
//     void HandleRequestSuccess(const WebRequest& request) override {
//       Populate(balances, ParseJson(request.text));
//     }
//   };
//
// In a routine the request lives in the routine itself:
//
//   CurrencyRequest request;
//   co_await request.UpdateCurrency(customer);
//   if (request.succeeded) Show(request.balances);
//
// Elsewhere `SendRequest` below keeps it alive and calls back.
class RWGenericRequest {
 public:
  RWGenericRequest();
  virtual ~RWGenericRequest() = default;
  RWGenericRequest(const RWGenericRequest&) = delete;
  RWGenericRequest& operator=(const RWGenericRequest&) = delete;

  std::string baseUrl;  // the environment's; ends in "/"
  bool androidDevice;
  bool needsSession = true;
  bool supressErrorMessage = false;  // of a refusal (HTTP 400); the caller reads `error` instead
  RWErrorResponse error;             // of the last failure
  bool succeeded = false;            // the last request was answered and its answer understood

  Routine MakeRequest(WebRequest request);
  // A text is sent as it is, anything else as JSON; null sends nothing.
  Routine MakeRequestWithBody(WebRequest request, Json body);

  // Shows the present error record, or an unexpected error with the code when there is none.
  void ShowErrorMessage(int code);
  // The text for the player; also reports the error to analytics.
  static std::string GetErrorMessage(const RWErrorResponse& error);

 protected:
  // May throw DataError for an answer that makes no sense: the request has then failed.
  virtual void HandleRequestSuccess(const WebRequest& request);
  virtual void HandleRequestError(const WebRequest& request);

 private:
  bool hasError = false;

  Routine Send(WebRequest& request);
  Routine SendOnce(WebRequest& request, std::string id, std::string sessionToken);
  void Succeed(const WebRequest& request);
  void Fail(const WebRequest& request, RWErrorResponse record, bool show);
};

template <class Request>
Routine RunRequest(std::function<Routine(Request&)> send, std::function<void(Request&)> done) {
  Request request;
  co_await send(request);
  if (done) done(request);
}
// Sends a request for somebody who is no routine; `done` gets it when it has ended, with `succeeded` set.
// Ends with the owner.
//
//   SendRequest<CurrencyRequest>(*this, [id](auto& request) { return request.UpdateCurrency(id); },
//                                [this](auto& request) { ... });
template <class Request>
RoutineHandle SendRequest(Component& owner, std::function<Routine(Request&)> send,
                          std::function<void(Request&)> done = {}) {
  return owner.StartRoutine(RunRequest<Request>(std::move(send), std::move(done)));
}
