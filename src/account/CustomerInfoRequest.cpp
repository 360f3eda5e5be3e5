#include "account/CustomerInfoRequest.h"

#include "services/Services.h"

Routine CustomerInfoRequest::UpdateCustomerInfo(std::string email) {
  co_await MakeRequestWithBody(WebRequest::Put("customers/info"),
                               {{"email", email}, {"locale", Services::Current().device.locale}});
}
