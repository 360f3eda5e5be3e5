#include "operator/trading/Traders.h"

#include <algorithm>

#include "engine/data/Random.h"
#include "engine/data/Records.h"
#include "operator/Alerts.h"
#include "operator/Blocks.h"
#include "operator/Customers.h"
#include "operator/Store.h"
#include "operator/catalogue/Ownership.h"
#include "operator/competition/Robots.h"
#include "operator/database/RealtimeDatabase.h"
#include "operator/trading/Trades.h"
#include "operator/trading/TradingBoard.h"

namespace {

constexpr int64_t second = 1000, minute = 60 * second, hour = 60 * minute, day = 24 * hour;
constexpr size_t cardsOfEach = 48;
constexpr int offersOfDay = 5;  // from all of them to one player

// Of the trades' messages.
constexpr int thanks = 1, noThanks = 4, needsCard = 5, wantsMore = 6;
// What they want for what they give. A card that they lack makes up for the difference.
constexpr int profit = 110, valueOfNew = 110;  // percent
constexpr int64_t treasure = 270;  // worth so much, a card goes only for one that is worth as much

bool IsOrdinary(const Catalogue::Card& card) {
  return !card.withdrawn && card.acquire == "normal" && !card.madeBy;
}

}  // namespace

Traders::Traders(Store& store, RealtimeDatabase& database, Customers& customers, Ownership& ownership,
                 const Robots& robots, Alerts& alerts, TradingBoard& board, Trades& trades,
                 std::shared_ptr<const Catalogue> catalogue, bool isShared)
    : store(store),
      database(database),
      customers(customers),
      ownership(ownership),
      alerts(alerts),
      board(board),
      trades(trades),
      catalogue(std::move(catalogue)),
      first(robots.All().front().id),
      last(robots.All().back().id),
      patience(isShared ? 10 * minute : 20 * second) {}

// They have again what they have traded away. What they were given is used up after a week, or in the end
// they would want nothing any more.
void Traders::Stock(int64_t trader, int64_t now) {
  const std::string id = std::to_string(trader);
  std::vector<int> cards, used;
  for (const auto& card : catalogue->Cards())
    if (IsOrdinary(*card)) cards.push_back(card->id);
  Random chance(static_cast<uint64_t>(trader));  // the same ones for everybody
  cards = chance.Pick(cards, cardsOfEach);
  for (const int card : cards) {
    const int missing = (catalogue->FindCard(card)->tier < 2 ? 3 : 2) - ownership.Cards(id, card).count;
    if (missing > 0) ownership.ChangeCards(id, card, {.count = missing}, now);
  }
  store.Each([&](SQLite::Statement& row) { used.push_back(row.getColumn(0)); },
             "SELECT card FROM ownedCard WHERE customer = ? AND count > locked AND received < ?", trader,
             now - 7 * day);
  for (const int card : used)
    if (!std::ranges::count(cards, card))
      ownership.ChangeCards(id, card, {.count = -ownership.Cards(id, card).Free()}, now);
}

void Traders::Act(int64_t now) {
  for (int64_t trader = first; trader <= last; ++trader) {
    Appear(trader, now);
    Answer(std::to_string(trader), now);
  }
  EndWishes(now);
  OfferToNext(now);
  AnswerPost(now);
}

// There may be thousands of friends. All who have played lately have their turn: the others would come back
// to one expired offer after another. Who has many friends hears of some each day.
void Traders::OfferToNext(int64_t now) {
  constexpr size_t atOnce = 100;
  size_t count = 0;
  std::map<std::string, std::vector<std::string>> waiting;
  store.Each(
      [&](SQLite::Statement& row) {
        ++count;
        looked = {row.getColumn(0).getInt64(), row.getColumn(1).getInt64()};
        if (row.getColumn(2).getInt()) waiting[row.getColumn(1)].push_back(row.getColumn(0));
      },
      R"(SELECT follower, followed, since NOT BETWEEN ?4 AND ?7
           AND EXISTS (SELECT 1 FROM follow WHERE follower = mine.followed AND followed = mine.follower)
           AND EXISTS (SELECT 1 FROM customer WHERE id = mine.followed AND seen > ?5)
           AND (SELECT count(*) < ?8 AND total(creator = mine.follower) = 0 FROM trade
                WHERE recipient = mine.followed AND made BETWEEN ?5 AND ?7 AND creator < 100000)
         FROM follow mine WHERE (follower, followed) > (?1, ?2) AND follower <= ?3
         ORDER BY follower, followed LIMIT ?6)",
      looked.first, looked.second, last, now - 20 * second, now - day, atOnce, now, offersOfDay);
  if (count < atOnce) looked = {first, 0};
  for (const auto& [customer, friends] : waiting)
    if (trades.IsOpenTo(customer)) Offer(Chance().Pick(friends), customer, now);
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
  if (status == offline && !isNew) return;  // what they posted before the operator's pause is old
  Stock(trader, now);
  Post(trader, now);
}

// Six of them post at a time, and others after some hours. Every other one offers a card, the rest look for
// one. The last two, of whom one is there at any time, look for friends, too.
void Traders::Post(int64_t trader, int64_t now) {
  constexpr int64_t posters = 6;
  const int64_t place = (trader - first) % posters, groups = (last + 1 - first) / posters;
  if (((trader - first) / posters + now / (8 * hour)) % groups != 0) return;
  const std::string id = std::to_string(trader);
  Json post = {{"custId", id},
               {"nickname", customers.NicknameOf(id)},
               {"rank", customers.RankOf(id)},
               {"message", TradingBoard::LookForFriends},
               {"time", now - place * 17 * minute}};
  if (place >= posters - 2) board.Post(id, first + place, post, now);
  const bool offers = trader % 2 == 0;
  std::vector<const Catalogue::Card*> cards;
  for (const auto& card : catalogue->Cards())
    if (IsOrdinary(*card) && card->tier < (offers ? 3 : 1) &&
        (ownership.Cards(id, card->id).Free() > 0) == offers)
      cards.push_back(card.get());
  if (cards.empty()) return;
  post["message"] = offers ? TradingBoard::Offer : TradingBoard::Wish;
  post["data"] = {{"cmid", Chance().Pick(cards)->id}, {"trades", 0}};
  board.Post(id, first + place, post, now);
}

// What they have got is looked for no more, also when a player has accepted their own offer.
void Traders::EndWishes(int64_t now) {
  std::map<std::string, int> fulfilled;
  store.Each([&](SQLite::Statement& row) { fulfilled[row.getColumn(0)] = row.getColumn(1); },
             R"(SELECT customer, card FROM post WHERE customer <= ? AND kind = ?
                AND EXISTS (SELECT 1 FROM ownedCard
                            WHERE customer = post.customer AND card = post.card AND count > 0))",
             last, static_cast<int>(TradingBoard::Wish));
  for (const auto& [trader, card] : fulfilled) board.End(TradingBoard::Wish, trader, card, now);
}

// Each second one of them reads a player's post, and answers it when nobody of them has.
void Traders::AnswerPost(int64_t now) {
  const std::string trader = std::to_string(first + Chance().Int(0, static_cast<int>(last + 1 - first)));
  std::string place, customer;
  int kind = 0, card = 0;
  store.Each(
      [&](SQLite::Statement& row) {
        place = row.getColumn(0).getString();
        customer = row.getColumn(1).getString();
        kind = row.getColumn(2);
        card = row.getColumn(3);
      },
      R"(SELECT place, customer, kind, card
         FROM (SELECT * FROM post WHERE customer > ?1 AND posted BETWEEN ?2 AND ?3
               ORDER BY random() LIMIT 20) post
         WHERE NOT EXISTS (SELECT 1 FROM alert
                           WHERE customer = post.customer AND sender <= ?1 AND listing = '' AND kind = ?4
                             AND sent BETWEEN posted AND ?5)
           AND NOT EXISTS (SELECT 1 FROM trade
                           WHERE recipient = post.customer AND made BETWEEN posted AND ?5 AND creator < 100000
                             AND '[' || card || ']' IN (given, requested))
         LIMIT 1)",
      last, now - 7 * day, now - patience, static_cast<int>(TradingBoard::LookForFriends), now);
  if (customer.empty() || database.Read(DataPath(place)).is_null()) return;  // taken back
  if (IsBlockBetween(store, trader, customer)) return;
  if (kind == TradingBoard::LookForFriends) return AskToBeFriends(trader, customer, now);
  if (!trades.IsOpenTo(customer)) return;
  const bool isWish = kind == TradingBoard::Wish;
  Offer(trader, customer, now, isWish ? card : 0, isWish ? 0 : card);
}

void Traders::AskToBeFriends(const std::string& trader, const std::string& customer, int64_t now) {
  if (!store.Run("INSERT OR IGNORE INTO follow VALUES (?, ?, ?)", trader, customer, now)) return;
  alerts.Send(customer, {.type = Alerts::FriendRequest, .sender = trader}, now);
  database.Count(DataPath("following/" + customer));
}

// The number of their message.
int Traders::AnswerTo(const std::string& trader, const std::vector<int>& gets,
                      const std::vector<int>& gives) const {
  const auto worths = [&](const std::vector<int>& cards) {
    std::vector<int64_t> sorted;
    for (const int card : cards) sorted.push_back(trades.Worth({card}));
    std::ranges::sort(sorted, std::greater());
    return sorted;
  };
  std::vector<int64_t> got = worths(gets);
  got.resize(gives.size());
  if (!std::ranges::equal(worths(gives), got,
                          [](int64_t given, int64_t taken) { return given < treasure || taken >= given; }))
    return needsCard;
  int64_t gain = 0;
  for (const int card : gets)
    gain += trades.Worth({card}) * (ownership.Cards(trader, card).count == 0 ? valueOfNew : 100);
  const int64_t price = trades.Worth(gives) * profit;
  return gain >= price ? thanks : gain >= price / 2 ? wantsMore : noThanks;
}

void Traders::Answer(const std::string& trader, int64_t now) {
  for (const Trades::Trade& trade : trades.OpenFor(trader)) {
    const int64_t age = now - trade.made;  // below 0 when the clock was ahead
    if (age >= 0 && age < 4 * second) continue;
    const bool hasAll = std::ranges::all_of(trade.requested, [&](int card) {
      return ownership.Cards(trader, card).Free() >= std::ranges::count(trade.requested, card);
    });
    const int message = hasAll ? AnswerTo(trader, trade.given, trade.requested) : needsCard;
    if (message == thanks) {
      customers.Pay(trader, Customers::tradeTokens, 1);
      trades.Accept(trade.id, trader, thanks, now);
    } else {
      trades.Reject(trade.id, trader, message, now);
    }
  }
}

// One of their duplicates for a card of the same rarity that they lack. The player has it more often than
// what they get, and so comes nearer to a whole collection, or to a fusion. For what they have posted they
// may give their only copy.
void Traders::Offer(const std::string& trader, const std::string& customer, int64_t now, int given,
                    int wanted) {
  struct Spare {
    const Catalogue::Card* card;
    int copies;  // of the player
  };
  const auto spare = [&](const char* query, int only) {
    std::vector<Spare> cards;
    store.Each(
        [&](SQLite::Statement& row) {
          const Catalogue::Card* card = catalogue->FindCard(row.getColumn(0).getInt());
          if (card && IsOrdinary(*card) && (only == 0 || card->id == only))
            cards.push_back({card, row.getColumn(1)});
        },
        query, trader, customer);
    Chance().Shuffle(cards);  // or all friends would ask for the same card
    return cards;
  };
  auto offered = spare(R"(SELECT card, (SELECT count FROM ownedCard WHERE customer = ?2 AND card = mine.card)
                          FROM ownedCard mine WHERE customer = ?1 AND count > 1 AND count > locked)",
                       given);
  std::ranges::stable_sort(offered, {}, &Spare::copies);
  // What open offers ask for is as good as given.
  auto wishes = spare(R"(SELECT card, count - ifnull(asked, 0)
                         FROM ownedCard mine LEFT JOIN
                              (SELECT requested, count(*) asked FROM trade
                               WHERE recipient = ?2 AND state = 0 GROUP BY requested)
                              ON requested = '[' || card || ']'
                         WHERE customer = ?2 AND count - ifnull(asked, 0) > locked
                         AND NOT EXISTS (SELECT 1 FROM ownedCard
                                         WHERE customer = ?1 AND card = mine.card AND count > 0))",
                      wanted);
  if (given) std::ranges::stable_sort(wishes, std::greater(), &Spare::copies);
  const int more = given || wanted ? 0 : 2;
  for (const Spare& wish : wishes) {
    const auto fitting =
        std::ranges::find(offered, wish.card->tier, [](const Spare& one) { return one.card->tier; });
    if (fitting == offered.end() || wish.copies < fitting->copies + more) continue;
    customers.Pay(trader, Customers::tradeTokens, 1);
    trades.Offer({trader, customer, {fitting->card->id}, {wish.card->id}}, "", now);
    return;
  }
}
