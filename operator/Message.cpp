#include "operator/Message.h"

#include <strings.h>

bool IgnoreCase::operator()(const std::string& a, const std::string& b) const {
  return strcasecmp(a.c_str(), b.c_str()) < 0;
}

Response Refusal::Answer() const {
  Json error = {{"code", code}, {"responseCode", status}, {"message", message}, {"allowRetry", allowRetry}};
  if (!custMessage.empty()) error["custMessage"] = custMessage;
  Response response(Json{{"error", std::move(error)}});
  response.status = status;
  return response;
}

Refusal BadRequest(std::string message) { return {400, std::move(message)}; }
