#include "account/CurrencyWithCodeRequest.h"

#include "engine/data/Records.h"

Routine CurrencyWithCodeRequest::GetCurrencyWithCode(std::string code) {
  co_await MakeRequest(WebRequest::Get(AddressPath("currency/{}", code)));
}

void CurrencyWithCodeRequest::HandleRequestSuccess(const WebRequest& request) {
  currency = ParseJson(request.text);
  if (const Json* assets = FindMember(currency, "assets")) filekey = ValueOr(*assets, "img", "");
}
