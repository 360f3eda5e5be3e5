#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

void AddSeasonPass(Operator& host) {
  host.router.Get("rewards/battlePass/status", [](Call& call) -> Response {
    return call.host.seasonPass.Status(call.customerId, call.locale, call.now);
  });
  host.router.Get("rewards/battlePass/claim/{code}", [](Call& call) -> Response {
    return call.host.seasonPass.Claim(call.customerId, call.Part("code"), call.now);
  });
}
