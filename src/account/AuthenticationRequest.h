#pragma once
#include <string>

#include "app/RWGenericRequest.h"
#include "app/Session.h"

// Exchanges the account's proof for a session of the backend.
class AuthenticationRequest : public RWGenericRequest {
 public:
  AuthenticationRequest() {
    needsSession = false;
    supressErrorMessage = true;  // the launch screen explains it
  }
  Session session;
  Routine OpenSession(std::string idToken);

 protected:
  void HandleRequestSuccess(const WebRequest& request) override;
};
