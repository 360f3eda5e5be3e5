#include "engine/data/Records.h"
#include "operator/Operator.h"
#include "operator/Workshop.h"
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

std::vector<std::string> Codes(Call& call) {
  return FromJson<std::vector<std::string>>(ValueOr(call.Body(), "cards", Json::array()));
}

// What players read of the answer, in their language.
void Localise(Call& call, Json& text) { text = call.Localised("LK_" + text.get<std::string>()); }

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

  const auto workshop =
      std::make_shared<Workshop>(host.store, host.ownership, host.customers, host.catalogue);
  router.Get("fusion/containers", [workshop](Call& call) -> Response {
    Json slots = workshop->Slots(call.customerId, call.now);
    for (Json& slot : slots)
      if (Json& job = slot.at("fusion"); !job.is_null()) Localise(call, job.at("output"));
    return slots;
  });
  router.Get("fusion/list",
             [workshop](Call& call) -> Response { return workshop->Jobs(call.customerId, call.now); });
  router.Post("fusion/match", [workshop](Call& call) -> Response {
    Json match = workshop->Match(Codes(call));
    Localise(call, match.at("output").at("wild").at("plainText"));
    return match;
  });
  router.Post("fusion/start/{formula}", [workshop](Call& call) -> Response {
    return workshop->Craft(call.customerId, call.Number("formula"), Codes(call),
                           ValueOr(call.Body(), "earlyCompletionCode", 0), call.now);
  });
  router.Put("fusion/start/{formula}", [workshop](Call& call) -> Response {
    const int64_t formula = call.Number("formula");
    // What the player saw; older games don't tell.
    const std::optional<Json> body = TryParseJson(call.request.body);
    const Json* seen = body ? FindMember(*body, "ingredients") : nullptr;
    if (seen && !workshop->Takes(call.customerId, formula, FromJson<std::map<int, int>>(*seen)))
      throw Refusal(409, "Other ingredients",
                    call.Localised("LK_The ingredients have changed. Nothing was taken."));
    return workshop->Fuse(call.customerId, formula, call.now);
  });
  router.Put("fusion/claim/{job}", [workshop](Call& call) -> Response {
    const Json made = workshop->Claim(call.customerId, call.Number("job"), call.now);
    const std::string card = made.at("products").at("card_model").begin().key();
    call.host.deeds.Saw(call.customerId,
                        call.host.catalogue->FindCard(std::stoi(card))->madeBy ? "fuse" : "craft");
    call.host.achievements.Look(call.customerId, call.locale, call.now);
    return made;
  });
  router.Delete("fusion/cancel/{job}", [workshop](Call& call) -> Response {
    workshop->Cancel(call.customerId, call.Number("job"), call.now);
    return Json::object();
  });
  router.Get("fusion/formula/{formula}", [workshop](Call& call) -> Response {
    return workshop->Formula(call.customerId, call.Number("formula"));
  });
}
