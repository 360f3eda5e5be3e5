#pragma once
#include <string>

#include "app/RWGenericRequest.h"

// Tells the operator how to reach the player: the e-mail address, which may be empty, and the device's
// language.
class CustomerInfoRequest : public RWGenericRequest {
 public:
  Routine UpdateCustomerInfo(std::string email);
};
