#pragma once
#include "app/RWGenericRequest.h"

class CardSummaryManager;

// Fetches what changed among the player's cards. The answer goes to the manager that asked, and nowhere when
// another player has signed in meanwhile.
class GetCardSummaryRequest : public RWGenericRequest {
 public:
  explicit GetCardSummaryRequest(std::weak_ptr<CardSummaryManager> manager) : manager(std::move(manager)) {}
  Routine UpdateCardSummary();
  bool updated = false;

 private:
  const std::weak_ptr<CardSummaryManager> manager;
  std::shared_ptr<CardSummaryManager> CurrentManager() const;

  void HandleRequestSuccess(const WebRequest& request) override;
  void HandleRequestError(const WebRequest& request) override;
};
