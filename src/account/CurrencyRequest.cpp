#include "account/CurrencyRequest.h"

Routine CurrencyRequest::UpdateCurrency(std::string customerId, std::string currencyId) {
  Json currencies = Json::array();
  if (!currencyId.empty()) currencies.push_back(currencyId);
  WebRequest request = WebRequest::Post(AddressPath("customers/{}/currency", customerId));
  request.once = false;  // it only reads, and has to see the present balances each time
  co_await MakeRequestWithBody(std::move(request), std::move(currencies));
}

void CurrencyRequest::HandleRequestSuccess(const WebRequest& request) {
  balances = ParseJson(request.text);
  if (!balances.is_object()) throw DataError("expected the balances by currency");
}
