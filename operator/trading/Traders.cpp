#include "operator/trading/Traders.h"

#include <algorithm>

#include "engine/data/Random.h"
#include "engine/data/Records.h"
#include "operator/Customers.h"
#include "operator/Store.h"
#include "operator/catalogue/Ownership.h"
#include "operator/database/RealtimeDatabase.h"
#include "operator/trading/Trades.h"
#include "operator/trading/TradingBoard.h"

namespace {

// The first of the robots.
constexpr int64_t first = 1001, last = 1006;
constexpr int64_t second = 1000, minute = 60 * second, day = 24 * 60 * minute;
constexpr size_t cardsOfEach = 48;

constexpr int thanks = 1, refusal = 4;  // of the trades' messages
// What they want for what they give. A card that they lack makes up for the difference.
constexpr int profit = 110, valueOfNew = 110;  // percent
constexpr int64_t treasure = 270;  // worth so much, a card goes only for one that is worth as much

}  // namespace

Traders::Traders(Store& store, RealtimeDatabase& database, Customers& customers, Ownership& ownership,
                 TradingBoard& board, Trades& trades, std::shared_ptr<const Catalogue> catalogue)
    : store(store),
      database(database),
      customers(customers),
      ownership(ownership),
      board(board),
      trades(trades),
      catalogue(std::move(catalogue)) {}

void Traders::Enter(int64_t now) {
  for (int64_t trader = first; trader <= last; ++trader) Stock(trader, now);
}

void Traders::Stock(int64_t trader, int64_t now) {
  std::vector<const Catalogue::Card*> cards;
  for (const auto& card : catalogue->Cards())
    if (!card->withdrawn && card->acquire == "normal" && !card->madeBy) cards.push_back(card.get());
  Random chance(static_cast<uint64_t>(trader));  // the same ones for everybody
  for (const Catalogue::Card* card : chance.Pick(cards, cardsOfEach)) {
    const int missing = (card->tier < 2 ? 3 : 2) - ownership.Cards(std::to_string(trader), card->id).count;
    if (missing > 0) ownership.ChangeCards(std::to_string(trader), card->id, {.count = missing}, now);
  }
}

void Traders::Act(int64_t now) {
  for (int64_t trader = first; trader <= last; ++trader) {
    Appear(trader, now);
    Answer(std::to_string(trader), now);
  }
  OfferToNext(now);
}

// There may be thousands of friends. All who have played lately have their turn: the others would come back
// to one expired offer after another.
void Traders::OfferToNext(int64_t now) {
  constexpr size_t atOnce = 100;
  size_t count = 0;
  std::vector<std::pair<std::string, std::string>> waiting;
  store.Each(
      [&](SQLite::Statement& row) {
        ++count;
        looked = {row.getColumn(0).getInt64(), row.getColumn(1).getInt64()};
        if (row.getColumn(2).getInt()) waiting.emplace_back(row.getColumn(0), row.getColumn(1));
      },
      R"(SELECT follower, followed, since NOT BETWEEN ?4 AND ?7
           AND EXISTS (SELECT 1 FROM follow WHERE follower = mine.followed AND followed = mine.follower)
           AND EXISTS (SELECT 1 FROM customer WHERE id = mine.followed AND seen > ?5)
           AND NOT EXISTS (SELECT 1 FROM trade
                           WHERE +creator = mine.follower AND recipient = mine.followed AND made BETWEEN ?5 AND ?7)
         FROM follow mine WHERE (follower, followed) > (?1, ?2) AND follower <= ?3
         ORDER BY follower, followed LIMIT ?6)",
      looked.first, looked.second, last, now - 20 * second, now - day, atOnce, now);
  if (count < atOnce) looked = {first, 0};
  for (const auto& [trader, customer] : waiting)
    if (trades.IsOpenTo(customer)) Offer(trader, customer, now);
}

// They come and go, each at other times. Others see them as busy, since they play no live matches.
void Traders::Appear(int64_t trader, int64_t now) {
  constexpr int offline = 0, busy = 2;
  const int status = (now / (10 * minute) + trader) % 3 == 0 ? offline : busy;
  const auto [told, isNew] = presence.emplace(trader, status);
  if (!isNew && told->second == status) return;
  told->second = status;
  customers.See(std::to_string(trader), now);
  database.Write(DataPath("cust_profiles/" + std::to_string(trader) + "/onlineV2"), status, now);
  if (status == offline) return;
  Stock(trader, now);
  Post(trader, now);
}

// Every other one offers a card, the rest look for one. The last two, of whom one is there at any time, look
// for friends, too.
void Traders::Post(int64_t trader, int64_t now) {
  const std::string id = std::to_string(trader);
  Json post = {{"custId", id},
               {"nickname", customers.NicknameOf(id)},
               {"rank", customers.RankOf(id)},
               {"message", TradingBoard::LookForFriends},
               {"time", now - (trader - first) * 17 * minute}};
  if (trader >= last - 1) board.Post(id, post, now);
  const bool offers = trader % 2 == 0;
  std::vector<const Catalogue::Card*> cards;
  for (const auto& card : catalogue->Cards())
    if (!card->withdrawn && card->acquire == "normal" && card->tier < (offers ? 3 : 1) &&
        (ownership.Cards(id, card->id).Free() > 0) == offers)
      cards.push_back(card.get());
  if (cards.empty()) return;
  post["message"] = offers ? TradingBoard::Offer : TradingBoard::Wish;
  post["data"] = {{"cmid", Chance().Pick(cards)->id}, {"trades", 0}};
  board.Post(id, post, now);
}

bool Traders::IsGood(const std::string& trader, const std::vector<int>& gets,
                     const std::vector<int>& gives) const {
  int64_t gain = 0;
  for (const int card : gets)
    gain += trades.Worth({card}) * (ownership.Cards(trader, card).count == 0 ? valueOfNew : 100);
  if (gain < trades.Worth(gives) * profit) return false;
  const auto worths = [&](const std::vector<int>& cards) {
    std::vector<int64_t> sorted;
    for (const int card : cards) sorted.push_back(trades.Worth({card}));
    std::ranges::sort(sorted, std::greater());
    return sorted;
  };
  std::vector<int64_t> got = worths(gets);
  got.resize(gives.size());
  return std::ranges::equal(worths(gives), got,
                            [](int64_t given, int64_t taken) { return given < treasure || taken >= given; });
}

void Traders::Answer(const std::string& trader, int64_t now) {
  for (const Trades::Trade& trade : trades.OpenFor(trader)) {
    const int64_t age = now - trade.made;  // below 0 when the clock was ahead
    if (age >= 0 && age < 4 * second) continue;
    const auto isFree = [&](int card) {
      return ownership.Cards(trader, card).Free() >= std::ranges::count(trade.requested, card);
    };
    if (IsGood(trader, trade.given, trade.requested) && std::ranges::all_of(trade.requested, isFree)) {
      customers.Pay(trader, Customers::tradeTokens, 1);
      trades.Accept(trade.id, trader, thanks, now);
    } else {
      trades.Reject(trade.id, trader, refusal, now);
    }
  }
}

// One of their duplicates that the player lacks, for a duplicate of the same rarity that they lack.
void Traders::Offer(const std::string& trader, const std::string& customer, int64_t now) {
  const auto spare = [&](const std::string& from, const std::string& to) {
    std::vector<const Catalogue::Card*> cards;
    store.Each(
        [&](SQLite::Statement& row) {
          if (const Catalogue::Card* card = catalogue->FindCard(row.getColumn(0).getInt()))
            cards.push_back(card);
        },
        R"(SELECT card FROM ownedCard mine WHERE customer = ?1 AND count > 1 AND count > locked AND protected = 0
           AND NOT EXISTS (SELECT 1 FROM ownedCard WHERE customer = ?2 AND card = mine.card AND count > 0))",
        from, to);
    return cards;
  };
  std::vector<const Catalogue::Card*> offered = spare(trader, customer), wishes = spare(customer, trader);
  Chance().Shuffle(offered);
  Chance().Shuffle(wishes);  // or all friends would ask for the same card
  for (const Catalogue::Card* wanted : wishes) {
    const auto given = std::ranges::find(offered, wanted->tier, &Catalogue::Card::tier);
    if (given == offered.end()) continue;
    customers.Pay(trader, Customers::tradeTokens, 1);
    trades.Offer({trader, customer, {(*given)->id}, {wanted->id}}, "", now);
    return;
  }
}
