#include "store/RewardRequests.h"

#include "account/CustomerManager.h"

void ClaimPromoCodeRequest::Succeeded() { CustomerManager::Instance()->UpdateCustomerCurrency(); }
