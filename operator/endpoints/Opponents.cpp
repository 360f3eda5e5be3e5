#include "engine/data/Random.h"
#include "engine/data/Records.h"
#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

namespace {

constexpr int64_t eventRatings = 300;    // as seasons.json has it
constexpr double otherwiseGhosts = 0.3;  // how often a league or casual player meets one

// The deck that somebody else played lately, when one is about as strong. Never one that is still being
// played: an opponent may be asking.
Json FindGhost(Call& call, int64_t strength, int64_t threshold) {
  Json ghost;
  call.host.store.Each(
      [&](SQLite::Statement& row) {
        std::vector<std::string> deck;
        for (const Json& id : ParseJson(row.getColumn(1).getString())) {
          const Catalogue::Card* card =
              id.is_number_integer() ? call.host.catalogue->FindCard(id.get<int>()) : nullptr;
          if (card) deck.push_back(card->code);
        }
        const int64_t value = call.host.robots.StrengthOf(deck);
        if (!ghost.is_null() || deck.size() != 18 || std::abs(value - strength) > threshold) return;
        const std::string customer = row.getColumn(0);
        ghost = {{"elo", call.host.standings.RatingOf(customer, Channel::Casual).elo},
                 {"nickname", call.host.customers.NicknameOf(customer)},
                 {"start_date", row.getColumn(3).getString()},
                 {"deck", deck},
                 {"deck_value", value},
                 {"rank", call.host.customers.RankOf(customer)},
                 {"battle_id", row.getColumn(2).getString()},
                 {"duration", 0},
                 {"games", 1}};
      },
      R"(SELECT customer, deck, battle, started
         FROM (SELECT * FROM battleSide ORDER BY started DESC LIMIT 500) side WHERE customer <> ?1
         AND EXISTS (SELECT 1 FROM battle WHERE battle.id = side.battle AND status = 'COMPLETED')
         AND EXISTS (SELECT 1 FROM customer WHERE id = side.customer AND showsDeck)
         AND NOT EXISTS (SELECT 1 FROM block WHERE (customer = side.customer AND blocked = ?1)
                                                OR (blocked = side.customer AND customer = ?1))
         ORDER BY random() LIMIT 50)",
      call.customerId);
  return ghost;
}

// Strengths come times ten.
Response ChooseOpponent(Call& call) {
  const int64_t strength = call.Number("strength") / 10, threshold = call.Number("threshold") / 10;
  const int64_t elo = call.Number("elo");  // 0 for matches that aren't rated
  const Robots::Robot& robot = call.host.robots.Near(
      elo > 0 ? elo : call.host.standings.RatingOf(call.customerId, Channel::Casual).elo, call.customerId);
  const std::string customer = std::to_string(robot.id);
  call.host.matches.OfferRobot(call.customerId, robot.id);
  const std::vector<std::string> deck = call.host.robots.DeckWorth(strength);
  Json answer = {{"customerId", robot.id},
                 {"nickname", robot.nickname},
                 {"rank", call.host.customers.RankOf(customer)},
                 {"xp", ValueOr(call.host.database.Read(DataPath("cust_profiles/" + customer)), "xp", 0)},
                 {"ratingElo", robot.Elo()},
                 {"deck", deck}};
  const bool isEvent = call.Number("channel") == eventRatings;
  if (!isEvent && Chance().Fraction() >= otherwiseGhosts) return answer;
  Json ghost = FindGhost(call, strength, threshold);
  if (ghost.is_null() && isEvent)  // events take nobody else
    ghost = {{"elo", robot.Elo()},
             {"nickname", robot.nickname},
             {"start_date", ""},
             {"deck", deck},
             {"deck_value", strength},
             {"rank", answer["rank"]},
             {"battle_id", ""},
             {"duration", 0},
             {"games", 1}};
  if (!ghost.is_null()) answer["ghost"] = std::move(ghost);
  return answer;
}

}  // namespace

void AddOpponents(Operator& host) {
  host.store.Define("CREATE INDEX IF NOT EXISTS battleSideByTime ON battleSide (started)");
  host.router.Get("battle/multiplayer/bot/rating/{channel}/{elo}/{strength}/{threshold}", ChooseOpponent);
}
