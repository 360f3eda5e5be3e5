#include "account/AccountRequests.h"

#include "account/Customer.h"
#include "account/MultiAccountWarningPopup.h"
#include "account/PrefsHelper.h"
#include "app/Backend.h"
#include "engine/core/World.h"
#include "services/Services.h"

namespace {

// Without a player there is no session either, and the request fails.
std::string PlayerId() { return Customer::Instance() ? Customer::Instance()->custId : ""; }

// So that the next start on this device knows who plays here.
void LinkToDevice(const Customer& customer) {
  Services& services = Services::Current();
  services.database.Reference("device/" + services.device.id)
      .Update({{"custId", customer.custId}, {"nickname", customer.nickname()}});
}

}  // namespace

void AuthenticationRequest::Read(const Json& json) {
  BackendRequest::Read(json);
  if (answer.token.empty() || answer.customerId.empty() || answer.sessionTTL <= 0)
    throw DataError("no complete session", "Session");
  answer.date = World::Current().clock.UtcNow();
  if (ValueOr(json, "isNew", false)) MultiAccountWarningPopup::PlayerMade(answer.customerId);
}

std::string MailedCodeRequest::Problem() const {
  if (succeeded) return "";
  return HasAnswer() ? error.message : "The server can't be reached.";
}

CurrencyRequest::CurrencyRequest(const std::string& currencyId)
    : BackendRequest(WebRequest::Post("customers/{}/currency", PlayerId())
                         .ChangesNothing()
                         .Body(currencyId.empty() ? Json::array() : Json::array({currencyId}))) {}

void CurrencyRequest::Succeeded() {
  if (!answer.is_object()) throw DataError("expected the balances by currency");
  Customer::Instance()->UpdateBalances(answer);
  Backend::Current().Settle("store/purchase/");
}

std::string CurrencyWithCodeRequest::FileKey() const {
  const Json* assets = FindMember(answer, "assets");
  return assets ? ValueOr(*assets, "img", "") : "";
}

CustomerInfoRequest::CustomerInfoRequest(const std::string& email)
    : BackendRequest(WebRequest::Put("customers/info")
                         .Body({{"email", email}, {"locale", Services::Current().device.locale}})) {}

SetCustomerNicknameRequest::SetCustomerNicknameRequest(std::string name)
    : BackendRequest(WebRequest::Post("customers/{}/nickname", PlayerId()).Body({{"nickname", name}})),
      nickname(std::move(name)) {
  supressErrorMessage = true;
}

void SetCustomerNicknameRequest::Succeeded() {
  Customer& customer = *Customer::Instance();
  customer.SetNickname(nickname);
  LinkToDevice(customer);
  PrefsHelper::SetGetStartedTaskComplete("Nickname");
}
