#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

namespace {

// Protected copies count as locked, so that nothing takes them.
void Protect(Call& call, int copies) {
  call.host.ownership.ChangeCards(call.customerId, static_cast<int>(call.Number("card")),
                                  {.locked = copies, .protectedCopies = copies}, call.now);
}

Ownership::Copies CopiesOf(Call& call) {
  return call.host.ownership.Cards(call.customerId, static_cast<int>(call.Number("card")));
}

int Quantity(Call& call) {
  const int64_t quantity = call.Number("quantity");
  if (quantity < 1 || quantity > 1'000'000) throw BadRequest("an odd quantity");
  return static_cast<int>(quantity);
}

// What the fusion takes, with what the player has of it, and what it makes.
Json Formula(Call& call) {
  const Catalogue& catalogue = *call.host.catalogue;
  const int64_t id = call.Number("formula");
  const auto made = std::ranges::find_if(
      catalogue.Cards(), [&](const auto& card) { return card->madeBy && card->madeBy->id == id; });
  if (made == catalogue.Cards().end()) throw Refusal(404, "No such formula");
  Json ingredients = Json::object();
  for (const auto& [code, copies] : (*made)->madeBy->from) {
    const int card = catalogue.FindCard(code)->id;
    const Ownership::Copies has = call.host.ownership.Cards(call.customerId, card);
    ingredients[std::to_string(card)] = {
        {"protected", has.protectedCopies}, {"available", has.Free()}, {"required", copies}};
  }
  return {{"currency", Json::object()},
          {"card_model", std::move(ingredients)},
          {"product", {{"currency", Json::object()}, {"card_model", {{std::to_string((*made)->id), 1}}}}},
          {"earlyCompletionCost", Json::object()}};
}

}  // namespace

// What cards are made of, and which ones a player keeps out of it.
void AddCrafting(Operator& host) {
  Router& router = host.router;
  router.Put("album/card/protect/{card}", [](Call& call) -> Response {
    Protect(call, CopiesOf(call).Free());
    return Json::object();
  });
  router.Put("album/card/protect/{card}/{quantity}", [](Call& call) -> Response {
    Protect(call, Quantity(call));
    return Json::object();
  });
  router.Put("album/card/unprotect/{card}", [](Call& call) -> Response {
    Protect(call, -CopiesOf(call).protectedCopies);
    return Json::object();
  });
  router.Put("album/card/unprotect/{card}/{quantity}", [](Call& call) -> Response {
    Protect(call, -Quantity(call));
    return Json::object();
  });
  router.Get("fusion/formula/{formula}", [](Call& call) -> Response { return Formula(call); });
}
