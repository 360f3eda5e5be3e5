#include "operator/trading/Trades.h"

#include <algorithm>

#include "engine/data/OrderedMap.h"
#include "engine/data/Records.h"
#include "operator/Alerts.h"
#include "operator/Customers.h"
#include "operator/Identity.h"
#include "operator/Message.h"
#include "operator/Store.h"
#include "operator/Texts.h"
#include "operator/catalogue/Ownership.h"
#include "operator/competition/Seasons.h"
#include "operator/database/RealtimeDatabase.h"

namespace {

constexpr int64_t timeToAnswer = 48LL * 3600 * 1000;
constexpr size_t mostCards = 4;

// Codes that the game knows.
constexpr int noToken = 2, cardsLocked = 380, offerEnded = 381;

// By the tier of the card's rarity.
constexpr int64_t worths[] = {10, 30, 90, 270, 120, 300, 600, 600, 600};

// By how much of both sides' worth the player gives: from a present to a robbery.
struct Verdict {
  double most;
  const char* text;
  const char* warning;
  const char* picture;  // with one, the game also warns before such an offer is accepted
};
constexpr Verdict verdicts[] = {
    {0.15, "You get far more than you give.", "Hardly anybody accepts an offer like this.", ""},
    {0.30, "You get much more than you give.", "", ""},
    {0.42, "You get more than you give.", "", ""},
    {0.58, "Both sides are worth about the same.", "", ""},
    {0.70, "You give more than you get.", "", ""},
    {0.85, "You give much more than you get.", "Your cards are worth much more than those you get.",
     "icon_owl"},
    {1.00, "You give far more than you get.", "Your cards are worth far more than those you get.",
     "icon_owl"},
};

struct Message {
  int id;
  const char *type, *text;
};
constexpr Message messages[] = {
    {1, "ACCEPT", "Thank you!"},        {2, "ACCEPT", "A great trade!"},
    {3, "ACCEPT", "Let's trade again"}, {4, "REJECT", "No, thank you"},
    {5, "REJECT", "I need that card"},  {6, "REJECT", "Can you add something?"},
};

Json Ids(const std::vector<int>& cards) {
  Json ids = Json::array();
  for (const int card : cards) ids.push_back(std::to_string(card));
  return ids;
}

// What lies on both sides is no part of the trade.
std::vector<int> Without(std::vector<int> cards, const std::vector<int>& otherSide) {
  for (const int other : otherSide)
    if (const auto same = std::ranges::find(cards, other); same != cards.end()) cards.erase(same);
  return cards;
}

// How many copies of each card.
OrderedMap<int, int> Counted(const std::vector<int>& cards) {
  OrderedMap<int, int> counts;
  for (const int card : cards) ++counts[card];
  return counts;
}

}  // namespace

Trades::Trades(Store& store, RealtimeDatabase& database, Identity& identity, Ownership& ownership,
               Customers& customers, Alerts& alerts, const Texts& texts,
               std::shared_ptr<const Catalogue> catalogue)
    : store(store),
      database(database),
      identity(identity),
      ownership(ownership),
      customers(customers),
      alerts(alerts),
      texts(texts),
      catalogue(std::move(catalogue)) {
  // The operator's own players look for their offers each second, among all that were ever made. Their ids
  // are below those of people.
  store.Define(R"(
    CREATE TABLE IF NOT EXISTS trade (
      id INTEGER PRIMARY KEY AUTOINCREMENT, creator INTEGER NOT NULL, recipient INTEGER NOT NULL,
      given TEXT NOT NULL, requested TEXT NOT NULL, made INTEGER NOT NULL, ends INTEGER NOT NULL,
      state INTEGER NOT NULL DEFAULT 0, message INTEGER NOT NULL DEFAULT 0);
    CREATE INDEX IF NOT EXISTS tradeByCreator ON trade (creator, state);
    CREATE INDEX IF NOT EXISTS tradeByRecipient ON trade (recipient, state);
    DROP INDEX IF EXISTS tradeByTime;
    CREATE INDEX IF NOT EXISTS robotsTrade ON trade (recipient, made) WHERE creator < 100000;
    CREATE INDEX IF NOT EXISTS openTrade ON trade (ends) WHERE state = 0)");
}

// As the game shows it.
bool Trades::IsOpenTo(const std::string& customer) const {
  const auto hasPlayed = [&](Channel channel, int matches) {
    return store.Has("SELECT 1 FROM rating WHERE customer = ? AND channel = ? AND total - givenUp >= ?",
                     customer, static_cast<int>(channel), matches);
  };
  return (hasPlayed(Channel::League, 1) || hasPlayed(Channel::Casual, 2)) &&
         customers.LevelOf(customer) >= ValueOr(database.Read(DataPath("public")), "tradeUnlockLevel", 0) &&
         identity.IsTrusted(customers.UidOf(customer)) &&
         !ValueOr(database.Read(DataPath("cust_profiles/" + customer)), "changed_email", false);
}

int64_t Trades::BanEnd(const std::string& customer) const {
  return ValueOr(database.Read(DataPath("status_user/" + customers.UidOf(customer))), "tradeBanEndTimestamp",
                 int64_t{0});
}

// --- Finding ---

std::vector<Trades::Trade> Trades::Select(const char* query, const std::string& value) const {
  std::vector<Trade> trades;
  store.Each(
      [&](SQLite::Statement& row) {
        trades.push_back({.creator = row.getColumn(1).getString(),
                          .recipient = row.getColumn(2).getString(),
                          .given = FromJson<std::vector<int>>(ParseJson(row.getColumn(3).getString())),
                          .requested = FromJson<std::vector<int>>(ParseJson(row.getColumn(4).getString())),
                          .id = row.getColumn(0).getString(),
                          .state = static_cast<State>(row.getColumn(7).getInt()),
                          .made = row.getColumn(5),
                          .ends = row.getColumn(6),
                          .message = row.getColumn(8)});
      },
      query, value);
  return trades;
}

std::vector<Trades::Trade> Trades::OpenBy(const std::string& creator) const {
  return Select("SELECT * FROM trade WHERE creator = ? AND state = 0 ORDER BY id", creator);
}

// An army may send thousands, and everybody waits while they are told or ended. The newest come first.
std::vector<Trades::Trade> Trades::OpenFor(const std::string& recipient) const {
  return Select(R"(SELECT * FROM (SELECT * FROM trade WHERE recipient = ? AND state = 0
                                  ORDER BY id DESC LIMIT 500) ORDER BY id)",
                recipient);
}

std::vector<Trades::Trade> Trades::EndedOf(const std::string& customer) const {
  return Select(R"(SELECT * FROM trade WHERE (creator = ?1 OR recipient = ?1) AND state <> 0
                   ORDER BY ends DESC, id DESC LIMIT 50)",
                customer);
}

Trades::Trade Trades::Find(const std::string& id, const std::string& customer) const {
  auto found = Select("SELECT * FROM trade WHERE id = ?", id);
  if (found.empty() || (found[0].creator != customer && found[0].recipient != customer))
    throw Refusal(404, "No such trade");
  return std::move(found[0]);
}

// Of two who answer, the second is told what became of it.
Trades::Trade Trades::OpenTrade(const std::string& id, const std::string& customer, int64_t now) const {
  constexpr const char* ends[] = {"",
                                  "LK_This trade is done already.",
                                  "LK_This offer was rejected already.",
                                  "LK_This offer was withdrawn.",
                                  "LK_This offer has expired.",
                                  "LK_This offer was answered with another."};
  Trade trade = Find(id, customer);
  if (trade.state == State::Open && trade.ends <= now) trade.state = State::Expired;
  if (trade.state != State::Open)
    throw Refusal(offerEnded, "The offer has ended", ends[static_cast<size_t>(trade.state)]);
  return trade;
}

// --- Offering and answering ---

void Trades::Require(const std::string& customer, const std::vector<int>& cards, int code,
                     const char* custMessage) const {
  for (const auto& [card, copies] : Counted(cards))
    if (ownership.Cards(customer, card).Free() < copies)
      throw Refusal(code, "Not enough free copies of " + std::to_string(card), custMessage);
}

void Trades::PayToken(const std::string& customer, int64_t now) {
  if (customers.IsProTrader(customer, now)) return;
  customers.FillTradeTokens(customer, now);
  if (customers.Balance(customer, Customers::tradeTokens) < 1) throw Refusal(noToken, "No trade token");
  customers.Charge(customer, Customers::tradeTokens, 1);
}

std::string Trades::Offer(const Trade& offer, const std::string& answered, int64_t now) {
  const auto fits = [](const std::vector<int>& cards) { return !cards.empty() && cards.size() <= mostCards; };
  if (!fits(offer.given) || !fits(offer.requested)) throw BadRequest("One to four cards on each side");
  if (offer.creator == offer.recipient) throw BadRequest("Nobody can trade with themselves");
  customers.Require(offer.recipient);
  bool isAnswer = false;
  if (!answered.empty()) {
    const Trade before = Find(answered, offer.creator);
    if (before.creator != offer.recipient) throw BadRequest("An answer to somebody else");
    isAnswer = before.state == State::Open;  // else it has ended meanwhile, and this is a new one
    if (isAnswer) End(before, before.ends > now ? State::Countered : State::Expired, 0, now);
  }
  Require(offer.creator, offer.given, cardsLocked, "");
  Require(offer.recipient, offer.requested, offerEnded, "LK_The other player no longer has these cards.");
  PayToken(offer.creator, now);
  for (const auto& [card, copies] : Counted(offer.given))
    ownership.ChangeCards(offer.creator, card, {.locked = copies, .trading = copies}, now);
  store.Run("INSERT INTO trade (creator, recipient, given, requested, made, ends) VALUES (?, ?, ?, ?, ?, ?)",
            offer.creator, offer.recipient, JsonText(offer.given), JsonText(offer.requested), now,
            now + timeToAnswer);
  std::string id = std::to_string(store.LastId());
  alerts.Send(offer.recipient,
              {.type = isAnswer ? Alerts::TradeCountered : Alerts::TradeOffered,
               .sender = offer.creator,
               .listing = id},
              now);
  return id;
}

void Trades::End(const Trade& trade, State state, int message, int64_t now) {
  for (const auto& [card, copies] : Counted(trade.given))
    ownership.ChangeCards(trade.creator, card, {.locked = -copies, .trading = -copies}, now);
  // Its end is when it ended, not when it would have.
  store.Run("UPDATE trade SET state = ?, message = ?, ends = min(ends, ?) WHERE id = ?",
            static_cast<int>(state), message, now, trade.id);
  alerts.Settle(trade.recipient, trade.creator, trade.id, now);
}

void Trades::Accept(const std::string& id, const std::string& customer, int message, int64_t now) {
  const Trade trade = OpenTrade(id, customer, now);
  if (trade.recipient != customer) throw Refusal(404, "No such trade");
  Require(customer, trade.requested, cardsLocked, "");
  PayToken(customer, now);
  End(trade, State::Accepted, message, now);
  const auto move = [&](const std::string& from, const std::string& to, const std::vector<int>& cards) {
    for (const auto& [card, copies] : Counted(cards)) {
      ownership.ChangeCards(from, card, {.count = -copies}, now);
      ownership.ChangeCards(to, card, {.count = copies}, now);
    }
  };
  move(trade.creator, trade.recipient, trade.given);
  move(trade.recipient, trade.creator, trade.requested);
  alerts.Send(trade.creator, {.type = Alerts::TradeAccepted, .sender = customer, .listing = id}, now);
}

void Trades::Reject(const std::string& id, const std::string& customer, int message, int64_t now) {
  const Trade trade = OpenTrade(id, customer, now);
  if (trade.recipient != customer) throw Refusal(404, "No such trade");
  End(trade, State::Rejected, message, now);
  alerts.Send(trade.creator, {.type = Alerts::TradeRejected, .sender = customer, .listing = id}, now);
}

void Trades::Withdraw(const std::string& id, const std::string& customer, int64_t now) {
  const Trade trade = OpenTrade(id, customer, now);
  if (trade.creator != customer) throw Refusal(404, "No such trade");
  End(trade, State::Withdrawn, 0, now);
}

void Trades::Expire(int64_t now) {
  for (const Trade& trade :
       Select("SELECT * FROM trade WHERE state = 0 AND ends <= CAST(? AS INTEGER) LIMIT 500",
              std::to_string(now)))
    End(trade, State::Expired, 0, now);
}

void Trades::EndBetween(const std::string& one, const std::string& other, int64_t now) {
  for (const auto& [creator, recipient] : {std::pair(one, other), std::pair(other, one)})
    for (const Trade& trade : OpenBy(creator))
      if (trade.recipient == recipient) End(trade, State::Withdrawn, 0, now);
}

void Trades::EndAllOf(const std::string& customer, int64_t now) {
  for (const auto& trades : {OpenBy(customer), OpenFor(customer)})
    for (const Trade& trade : trades) End(trade, State::Withdrawn, 0, now);
}

// --- What players see ---

int64_t Trades::Worth(const std::vector<int>& cards) const {
  int64_t sum = 0;
  for (const int id : cards)
    if (const Catalogue::Card* card = catalogue->FindCard(id))
      sum += worths[std::min(static_cast<size_t>(card->tier), std::size(worths) - 1)];
  return sum;
}

Json Trades::Judge(const std::vector<int>& given, const std::vector<int>& received,
                   const std::string& locale) const {
  const auto give = static_cast<double>(Worth(Without(given, received))),
             get = static_cast<double>(Worth(Without(received, given)));
  const double share = give + get > 0 ? give / (give + get) : 0.5;
  const Verdict* verdict =
      std::ranges::find_if(verdicts, [&](const Verdict& each) { return share <= each.most; });
  const auto text = [&](const std::string& english) {
    return english.empty() ? english : texts.Find("LK_" + english, locale);
  };
  const auto side = [&](double value, const std::vector<int>& cards) {
    Json codes = Json::array();
    for (const int id : cards)
      if (const Catalogue::Card* card = catalogue->FindCard(id)) codes.push_back(card->code);
    return Json{{"value", value}, {"code", std::move(codes)}};
  };
  return {{"zone", verdict - std::begin(verdicts)},
          {"text", text(verdict->text)},
          {"message", text(verdict->warning)},
          {"image", verdict->picture},
          {"offer", side(give, given)},
          {"request", side(get, received)}};
}

Json Trades::Messages(const std::string& locale) const {
  Json list = Json::array();
  for (const auto& [id, type, text] : messages)
    list.push_back({{"id", id}, {"type", type}, {"message", texts.Find("LK_" + std::string(text), locale)}});
  return list;
}

Json Trades::Describe(const Trade& trade, const std::string& customer, const std::string& locale) const {
  Json given = Json::array();
  for (const auto& [card, copies] : Counted(trade.given))
    given.push_back({{"cmid", std::to_string(card)}, {"count", copies}});
  const bool isCreator = trade.creator == customer;
  Json listing = {{"listingId", trade.id},
                  {"uuid", trade.id},
                  {"direct", true},
                  {"nickname", customers.NicknameOf(trade.creator)},
                  {"custId", trade.creator},
                  {"listedCardModelIds", std::move(given)},
                  {"requestedCardModelIds", Ids(trade.requested)},
                  {"recCustId", trade.recipient},
                  {"recNickname", customers.NicknameOf(trade.recipient)},
                  {"endTime", trade.ends},
                  {"timedOut", trade.state == State::Expired},
                  {"completed", trade.state != State::Open},
                  {"successful", trade.state == State::Accepted},
                  {"rejected", trade.state == State::Rejected},
                  {"countered", trade.state == State::Countered},
                  {"tradeIndex", Judge(isCreator ? trade.given : trade.requested,
                                       isCreator ? trade.requested : trade.given, locale)}};
  if (trade.state == State::Accepted) listing["winner"] = trade.recipient;
  for (const Json& message : Messages(locale))
    if (message.at("id") == trade.message) listing["message"] = message;
  return listing;
}
