#include "account/GetCustomerSummaryRequest.h"

#include "engine/data/Records.h"

Routine GetCustomerSummaryRequest::GetCustomerSummary(std::string customerID) {
  co_await MakeRequest(WebRequest::Get(AddressPath("customers/{}/summary", customerID)));
}

void GetCustomerSummaryRequest::HandleRequestSuccess(const WebRequest& request) {
  customerSummary = FromJson<CustomerSummary>(ParseJson(request.text));
}
