#pragma once
#include <string>

#include "app/RWGenericRequest.h"

// The record of a currency, for its picture.
class CurrencyWithCodeRequest : public RWGenericRequest {
 public:
  Json currency;
  std::string filekey;  // empty when the record names no picture
  Routine GetCurrencyWithCode(std::string code);

 protected:
  void HandleRequestSuccess(const WebRequest& request) override;
};
