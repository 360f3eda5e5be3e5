#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

bool BeginsWithFirstRun(Operator& host, const std::string& customer) {
  return !host.database.Read(DataPath("prefs/" + host.customers.UidOf(customer) + "/firstRun")).is_null();
}

// The catalogue, and what a player owns of it.
void AddCards(Operator& host) {
  Router& router = host.router;
  host.customers.welcomes.push_back([&host](const std::string& customer, int64_t now) {
    if (!BeginsWithFirstRun(host, customer)) host.ownership.Welcome(customer, now);
  });

  router.Get("album/cardModels/modifiedAfter/{time}", [](Call& call) -> Response {
    return call.host.publication.Cards(call.Number("time"), call.locale);
  });
  router.Get("album/collections/modifiedAfter/{time}", [](Call& call) -> Response {
    return call.host.publication.Collections(call.Number("time"), call.locale);
  });
  router.Get("album/card/dyk/{code}", [](Call& call) -> Response {
    const Catalogue::Card* card = call.host.catalogue->FindCard(call.Part("code"));
    if (!card) throw Refusal(404, "No such card");
    return Json(call.host.catalogue->Fact(*card, call.locale));
  });
  router.Get("cards/summary/modifiedAfter/{time}", [](Call& call) -> Response {
    return call.host.ownership.CardSummary(call.customerId, call.Number("time"));
  });

  router.Get("noncon",
             [](Call& call) -> Response { return call.host.publication.Cosmetics(0, call.locale); });
  router.Get("noncon/modifiedAfter/{time}", [](Call& call) -> Response {
    return call.host.publication.Cosmetics(call.Number("time"), call.locale);
  });
  // Beside what everybody has, only what was bought or won.
  router.Get("noncon/owned",
             [](Call& call) -> Response { return call.host.ownership.Cosmetics(call.customerId); });
}
