#include "cards/ownership/GetCardSummaryRequest.h"

#include "cards/ownership/CardSummaryManager.h"
#include "engine/data/Log.h"

std::shared_ptr<CardSummaryManager> GetCardSummaryRequest::CurrentManager() const {
  const auto asked = manager.lock();
  return asked == CardSummaryManager::Instance() ? asked : nullptr;
}

Routine GetCardSummaryRequest::UpdateCardSummary() {
  const auto asking = CurrentManager();
  if (!asking) co_return;
  co_await MakeRequest(
      WebRequest::Get(AddressPath("cards/summary/modifiedAfter/{}", asking->modifiedTimestamp)));
}

void GetCardSummaryRequest::HandleRequestSuccess(const WebRequest& request) {
  LogInfo("Customer status response is: {}", request.text);
  const auto asked = CurrentManager();
  if (!asked) return;
  asked->ReadAnswer(ParseJson(request.text));
  updated = true;
}

void GetCardSummaryRequest::HandleRequestError(const WebRequest&) {
  LogError("Error is: {}", error.message);
  LogError("Customer status request failed!");
}
