#pragma once
#include <string>

#include "app/RWGenericRequest.h"

// Gives the signed-in player a nickname. The caller shows `errorMessage` itself.
class SetCustomerNicknameRequest : public RWGenericRequest {
 public:
  SetCustomerNicknameRequest() { supressErrorMessage = true; }
  std::string errorMessage;
  Routine SetCustomerNickname(std::string nickname);
};
