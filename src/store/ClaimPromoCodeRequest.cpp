#include "store/ClaimPromoCodeRequest.h"

#include "engine/data/Records.h"

Routine ClaimPromoCodeRequest::ClaimPromoCode(std::string code) {
  supressErrorMessage = true;  // who asks says what is wrong with the code
  co_await MakeRequest(WebRequest::Get(AddressPath("rewards/redeem/{}", code)).ChangesSomething());
}

void ClaimPromoCodeRequest::HandleRequestSuccess(const WebRequest& request) {
  Populate(rewardResponse, ParseJson(request.text));
}
