
#include <fmt/chrono.h>

#include "engine/data/Records.h"
#include "engine/data/Unicode.h"
#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

namespace {

// "$17" or "17".
std::vector<int> CardsIn(const Json& body, const char* member) {
  const auto texts = FromJson<std::vector<std::string>>(ValueOr(body, member, Json::array()));
  if (texts.size() > 20) throw BadRequest("Too many cards for a trade");
  std::vector<int> cards;
  for (std::string_view text : texts) {
    if (text.starts_with('$')) text.remove_prefix(1);
    const auto id = ToNumber(text);
    if (!id) throw BadRequest("No card id");
    cards.push_back(*id);
  }
  return cards;
}

int MessageIn(const Call& call) { return ValueOr(call.Body(), "messageId", 0); }

void RequireTrading(Call& call) {
  constexpr int banned = 443;
  if (!call.host.trades.IsOpenTo(call.customerId)) throw Refusal(403, "Trading is still locked");
  const int64_t banEnd = call.host.trades.BanEnd(call.customerId);
  if (call.now >= banEnd) return;
  // The game looks for the date at this place, and tells it in its own words.
  const auto date = fmt::gmtime(static_cast<time_t>(banEnd / 1000));
  throw Refusal(banned, "Banned from trading",
                fmt::format("{:<40}{:%Y-%m-%d %H:%M:%S} UTC ", "You can't trade until", date));
}

Json List(Call& call, const std::vector<Trades::Trade>& trades) {
  Json list = Json::array();
  for (const auto& trade : trades)
    list.push_back(call.host.trades.Describe(trade, call.customerId, call.locale));
  return list;
}

void Offer(Call& call) {
  RequireTrading(call);
  const Json body = call.Body();
  const std::string recipient = call.Text("customer");
  RefuseBlocked(call, recipient);
  call.host.trades.Offer({call.customerId, recipient, CardsIn(body, "cards"), CardsIn(body, "requested")},
                         ValueOr(body, "uuid", ""), call.now);
  call.host.deeds.Saw(call.customerId, "sendTrade");
}

Response Owned(Call& call) {
  const std::string& other = call.Part("customer");
  call.host.customers.Require(other);
  RefuseBlocked(call, other);
  Json cards = Json::object();
  call.host.store.Each(
      [&](SQLite::Statement& row) {
        AppendMember(cards, row.getColumn(0).getString(),
                     {{"c", row.getColumn(1).getInt()},
                      {"l", row.getColumn(2).getInt()},
                      {"p", row.getColumn(3).getInt()}});
      },
      "SELECT card, count, locked - protected, protected FROM ownedCard WHERE customer = ? AND count > 0",
      other);
  return cards;
}

// Says in the player's language why an answer comes too late.
Handler Answering(void (*answer)(Call&)) {
  return [answer](Call& call) -> Response {
    try {
      answer(call);
    } catch (Refusal& refusal) {
      if (!refusal.custMessage.empty()) refusal.custMessage = call.Localised(refusal.custMessage);
      throw;
    }
    return Json::object();
  };
}

}  // namespace

void AddTrades(Operator& host) {
  host.customers.farewells.push_back([&host](const std::string& customer, int64_t now) {
    host.trades.EndAllOf(customer, now);
    host.board.RemoveAllOf(customer, now);
  });
  Router& router = host.router;
  router.Post("trades/listings/direct", Answering(Offer));
  router.Post("trades/listings/direct/{trade}/accept", Answering([](Call& call) {
                RequireTrading(call);
                call.host.trades.Accept(call.Part("trade"), call.customerId, MessageIn(call), call.now);
                call.host.deeds.Saw(call.customerId, "acceptTrade");
                call.host.achievements.Look(call.customerId, call.locale, call.now);
              }));
  router.Post("trades/listings/direct/{trade}/reject", Answering([](Call& call) {
                call.host.trades.Reject(call.Part("trade"), call.customerId, MessageIn(call), call.now);
              }));
  router.Delete("trades/listings/{trade}", Answering([](Call& call) {
                  call.host.trades.Withdraw(call.Part("trade"), call.customerId, call.now);
                }));
  router.Get("trades/listings/{trade}", [](Call& call) -> Response {
    const Trades& trades = call.host.trades;
    return trades.Describe(trades.Find(call.Part("trade"), call.customerId), call.customerId, call.locale);
  });
  router.Post("trades/listings/direct/tradeIndex", [](Call& call) -> Response {
    const Json body = call.Body();
    return call.host.trades.Judge(CardsIn(body, "offer"), CardsIn(body, "request"), call.locale);
  });
  router.Get("trades/listings/direct/messages",
             [](Call& call) -> Response { return call.host.trades.Messages(call.locale); });

  router.Get("trades/user/me/offersMade", [](Call& call) -> Response {
    return Json{{"offers", List(call, call.host.trades.OpenBy(call.customerId))}};
  });
  router.Get("trades/user/me/offersReceived", [](Call& call) -> Response {
    return Json{{"offers", List(call, call.host.trades.OpenFor(call.customerId))}};
  });
  router.Get("trades/user/me/completedOffers", [](Call& call) -> Response {
    return Json{{"completed", List(call, call.host.trades.EndedOf(call.customerId))}};
  });
  router.Get("cards/summary/{customer}", Owned);
}
