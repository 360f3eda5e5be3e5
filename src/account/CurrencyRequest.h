#pragma once
#include <string>

#include "app/RWGenericRequest.h"

// Asks for balances: of one currency, or of all.
class CurrencyRequest : public RWGenericRequest {
 public:
  Json balances;  // currency id -> number, or an object with "balance" and "max"
  Routine UpdateCurrency(std::string customerId, std::string currencyId = {});

 protected:
  void HandleRequestSuccess(const WebRequest& request) override;
};
