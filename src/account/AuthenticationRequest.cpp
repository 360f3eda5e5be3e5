#include "account/AuthenticationRequest.h"

#include "engine/core/World.h"
#include "engine/data/Records.h"

Routine AuthenticationRequest::OpenSession(std::string idToken) {
  co_await MakeRequestWithBody(WebRequest::Post("authorisation/session"), {{"token", idToken}});
}

void AuthenticationRequest::HandleRequestSuccess(const WebRequest& request) {
  session = FromJson<Session>(ParseJson(request.text));
  if (session.token.empty() || session.customerId.empty() || session.sessionTTL <= 0)
    throw DataError("no complete session", "Session");
  session.date = World::Current().clock.UtcNow();
}
