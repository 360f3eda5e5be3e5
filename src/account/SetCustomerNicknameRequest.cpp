#include "account/SetCustomerNicknameRequest.h"

#include "account/Customer.h"
#include "account/PrefsHelper.h"
#include "services/Services.h"

namespace {
// So that the next start on this device knows who plays here.
void LinkToDevice(const Customer& customer) {
  Services& services = Services::Current();
  services.database.Reference("device/" + services.device.id)
      .Update({{"custId", customer.custId}, {"nickname", customer.nickname()}});
}
}  // namespace

Routine SetCustomerNicknameRequest::SetCustomerNickname(std::string nickname) {
  const Ref<Customer> customer = Customer::Instance();
  if (!customer) co_return;
  co_await MakeRequestWithBody(WebRequest::Post(AddressPath("customers/{}/nickname", customer->custId)),
                               {{"nickname", nickname}});
  if (!succeeded) {
    errorMessage = GetErrorMessage(error);
  } else if (customer) {
    customer->SetNickname(nickname);
    LinkToDevice(*customer);
    PrefsHelper::SetGetStartedTaskComplete("Nickname");
  }
}
