#include "operator/TestOperator.h"

namespace {

TEST(Battles, OnlyTheirPlayersCanAskAndVoidThem) {
  TestOperator test;
  TestPlayer host(test), guest(test), stranger(test);
  test.host.store.Run("INSERT INTO battle (id, host, guest) VALUES ('g1', ?, ?)", host.customer,
                      guest.customer);
  EXPECT_EQ(test.Get("GET", "battle/status/g1", {}, guest.Session()).at("hostId"), host.customer);
  EXPECT_EQ(test.Ask("GET", "battle/status/g1", {}, stranger.Session()).status, 404);
  EXPECT_EQ(test.Ask("POST", "battle/abort/g1", {{"reason", "minusEnergy"}}, stranger.Session()).status, 404);

  test.Get("POST", "battle/abort/g1", {{"reason", "minusEnergy"}}, host.Session());
  EXPECT_EQ(test.Get("GET", "battle/status/g1", {}, guest.Session()).at("status"), "VOID");

  test.host.store.Run("UPDATE battle SET status = 'COMPLETED', hostWon = 1");
  const Response refused = test.Ask("POST", "battle/abort/g1", Json::object(), guest.Session());
  EXPECT_EQ(ParseJson(refused.body)["error"]["code"], 335);
  EXPECT_EQ(test.Get("GET", "battle/status/g1", {}, guest.Session()).at("hostWon"), true);
}

TEST(Battles, TakeTheEventsOfAMatch) {
  TestOperator test;
  TestPlayer player(test);
  const Json events = {{{"action", "playCard"}, {"actionData", {{{"album", "SEA"}}}}},
                       {{"action", "playGame"}}};
  EXPECT_EQ(test.Get("POST", "tasks/events/", events, player.Session()), Json::array());
  EXPECT_EQ(test.host.store.Value<int>("SELECT COUNT(*) FROM task_event WHERE customer = ?", player.customer),
            2);
  EXPECT_EQ(test.Ask("POST", "tasks/events/", {{"no", "list"}}, player.Session()).status, 400);
}

}  // namespace
