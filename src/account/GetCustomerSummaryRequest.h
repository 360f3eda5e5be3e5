#pragma once
#include <string>

#include "account/CustomerSummary.h"
#include "app/RWGenericRequest.h"

// Asks who another player is.
class GetCustomerSummaryRequest : public RWGenericRequest {
 public:
  CustomerSummary customerSummary;
  Routine GetCustomerSummary(std::string customerID);

 protected:
  void HandleRequestSuccess(const WebRequest& request) override;
};
