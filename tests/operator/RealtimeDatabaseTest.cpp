#include "engine/data/TemporaryFolder.h"
#include "operator/TestOperator.h"

namespace {

struct RealtimeDatabaseTest : testing::Test {
  TestOperator test;
  TestPlayer ada{test}, ben{test};
  std::string prefs = "prefs/" + ada.uid;

  void Listen(const std::string& connection, TestPlayer& player, const std::string& path) {
    test.Get("PUT", "connections/" + connection + "/listeners/x", {{"path", path}}, player.Login());
  }
};

TEST_F(RealtimeDatabaseTest, KeepsATree) {
  const struct {
    const char* path;
    Json value;
    Json whole;
  } steps[] = {
      {"",
       {{"b", 1}, {"a", {{"x", true}, {"none", nullptr}}}, {"a-b", 2}},
       {{"a", {{"x", true}}}, {"a-b", 2}, {"b", 1}}},
      {"/a", "text", {{"a", "text"}, {"a-b", 2}, {"b", 1}}},
      {"/a/deep/er", 5, {{"a", {{"deep", {{"er", 5}}}}}, {"a-b", 2}, {"b", 1}}},
      {"/a", Json::object(), {{"a-b", 2}, {"b", 1}}},
      {"/b", {7, {{"n", 8}}}, {{"a-b", 2}, {"b", {7, {{"n", 8}}}}}},
      {"/b/1/n", 9, {{"a-b", 2}, {"b", {7, {{"n", 9}}}}}},
      {"/b/5", 1, {{"a-b", 2}, {"b", {{"0", 7}, {"1", {{"n", 9}}}, {"5", 1}}}}},
      {"", nullptr, nullptr},
  };
  for (const auto& [path, value, whole] : steps) {
    EXPECT_EQ(ada.Write(prefs + path, value), 200);
    EXPECT_EQ(ada.Read(prefs), whole) << path << " = " << value;
  }
  ada.Write(prefs, {{"list", {1, {{"n", 2}}}}, {"many", {{"a", 1}, {"b", 2}}}});
  EXPECT_EQ(ada.Read(prefs + "/list/1/n"), 2);
  EXPECT_EQ(ada.Read(prefs + "/many/a/b"), nullptr);
  EXPECT_EQ(ada.Read(prefs + "?shallow=true"), Json({{"list", true}, {"many", true}}));
}

TEST(RealtimeDatabase, TakesOverAnOlderFile) {
  const TemporaryFolder folder;
  Store(folder.path / "operator.db")
      .Define(
          "CREATE TABLE node (path TEXT PRIMARY KEY, value TEXT NOT NULL) WITHOUT ROWID;"
          "INSERT INTO node VALUES ('old', '1')");
  TestOperator test(folder.path);
  EXPECT_EQ(test.host.database.Read(DataPath("old")), 1);
  EXPECT_TRUE(test.host.store.Has("SELECT rowid FROM node")) << "or look-ups would read long values";
}

TEST_F(RealtimeDatabaseTest, FillsInTimesAndCounts) {
  ada.Write(prefs, {{"at", {{".sv", "timestamp"}}}, {"n", 3}});
  const Json two = {{".sv", {{"increment", 2}}}};
  ada.Write(prefs + "/n", two);
  ada.Write(prefs + "/fresh", two);
  EXPECT_EQ(ada.Read(prefs), Json({{"at", test.now}, {"fresh", 2}, {"n", 5}}));

  // A transaction whose value was overtaken is told the present one.
  const Response read = ada.Database("GET", prefs + "/n");
  ada.Write(prefs + "/n", 6);
  Headers headers = ada.Login();
  headers["If-Match"] = read.headers.at("ETag");
  const Response overtaken = test.Ask("PUT", "database/" + prefs + "/n", 10, headers);
  EXPECT_EQ(overtaken.status, 412);
  EXPECT_EQ(overtaken.body, "6");
  headers["If-Match"] = overtaken.headers.at("ETag");
  EXPECT_EQ(test.Ask("PUT", "database/" + prefs + "/n", 10, headers).status, 200);
  EXPECT_EQ(ada.Read(prefs + "/n"), 10);
}

TEST_F(RealtimeDatabaseTest, KeepsPlayersToWhatIsTheirs) {
  const std::string profile = "cust_profiles/" + ada.customer,
                    challenges = "friend_challenges/" + ada.customer;
  const Json byBen = {{"custId", ben.customer}}, byAda = {{"custId", ada.customer}};
  const Json post = {{"custId", ben.customer}, {"message", 2}, {"time", {{".sv", "timestamp"}}}};
  const struct {
    TestPlayer& player;
    std::string path;
    Json value;
    int status;
  } writes[] = {
      {ada, profile + "/onlineV2", 1, 200},
      {ben, profile + "/onlineV2", 0, 403},
      {ada, profile + "/level", 99, 403},
      {ada, profile, {{"level", 99}}, 403},
      {ada, "public/maintenance", true, 403},
      {ada, "public", nullptr, 403},
      {ada, "prefs", nullptr, 403},
      {ben, prefs + "/onboardingComplete", true, 403},
      {ben, challenges + "/one", byBen, 200},
      {ben, challenges + "/two", byAda, 403},
      {ben, challenges, {{"three", byBen}}, 403},
      {ben, challenges + "/four", {{"custId", ben.customer}, {"nickname", "SomebodyElse"}}, 403},
      {ben, "basecamp/general/four", {{"custId", ben.customer}, {"nickname", "SomebodyElse"}}, 403},
      {ada, challenges + "/one", nullptr, 200},
      {ada, challenges, nullptr, 200},
      {ben, "basecamp/general/post", post, 200},
      {ada, "basecamp/general/post", nullptr, 403},
      {ada, "basecamp/general/post/message", 1, 403},
      {ben, "basecamp/general/post", nullptr, 200},
      {ada, "custom_rules/CODE", {{"rounds", 5}}, 200},
      {ben, "custom_rules/CODE", {{"rounds", 1}}, 403},
      {ada, "reported_usernames/rude", 1, 200},
      {ben, "reported_usernames/rude", 50, 403},
      {ben, "reported_usernames/rude", {{".sv", {{"increment", 1}}}}, 200},
      {ben, "reported_usernames/rude", 3, 403},
      {ben, "reported_usernames/rude", 1, 200},
      {ben, "reported_usernames/rude", nullptr, 403},
      {ada, "alert/" + ada.customer + "/1", {{"gift", true}}, 403},
      {ada, "alert/" + ada.customer + "/1/read", true, 200},
      {ada, "alert/" + ada.customer + "/1", nullptr, 200},
      {ada, prefs + "/a.b", 1, 400},
      {ada, prefs + "/a%2Fb", 1, 400},
      {ada, prefs, {{"a/b", 1}}, 400},
  };
  for (const auto& [player, path, value, status] : writes)
    EXPECT_EQ(player.Write(path, value), status) << path << " = " << value;
  EXPECT_EQ(ben.Database("GET", prefs).status, 403);
  EXPECT_EQ(test.Ask("GET", "database/" + profile).status, 403);
  EXPECT_EQ(test.Ask("GET", "database/public").status, 200);
  test.host.store.Run("INSERT INTO node (path, value) VALUES ('unreadable', '{')");
  EXPECT_EQ(test.Ask("PUT", "database/", 1).status, 403) << "before anything is read";

  EXPECT_EQ(ada.Database("PATCH", prefs, {{"a", 1}, {"a/b", 2}}).status, 400);
  // One forbidden part of an update spoils it all.
  EXPECT_EQ(ada.Database("PATCH", profile, {{"avatar", "fox"}, {"xp", 5}}).status, 403);
  EXPECT_EQ(ada.Read(profile + "/avatar"), nullptr);
}

TEST_F(RealtimeDatabaseTest, APlayersOwnPlacesAreClosedToOthers) {
  for (const char* place : {"deckV2", "favourites", "savedCollections", "scratch", "marketing", "pack",
                            "alert", "friend_challenges"}) {
    const std::string path = std::string(place) + "/" + ada.customer;
    EXPECT_EQ(ada.Database("GET", path).status, 200) << place;
    EXPECT_EQ(ben.Database("GET", path).status, 403) << place;
    EXPECT_EQ(ben.Write(path, nullptr), 403) << place;
  }
  // A device's record belongs to whoever plays there.
  const Json byAda = {{"custId", ada.customer}}, byBen = {{"custId", ben.customer}};
  EXPECT_EQ(ada.Write("device/phone", byAda), 200);
  EXPECT_EQ(ben.Write("device/phone", byBen), 403);
  EXPECT_EQ(ada.Write("device/phone", nullptr), 200);
  EXPECT_EQ(ben.Write("device/phone", byBen), 200);
  test.Get("POST", "authorisation/session", {{"token", ada.idToken}, {"device", "phone"}});
  EXPECT_EQ(ada.Write("device/phone", byAda), 200) << "he was signed out from elsewhere";
  EXPECT_EQ(ada.Write("device/tablet", byAda), 200);
  test.Get("DELETE", "identity/account", {}, ada.Login());
  for (const char* device : {"device/phone", "device/tablet"}) EXPECT_EQ(ben.Read(device), nullptr);
}

TEST_F(RealtimeDatabaseTest, APlayerStoresOnlySoMuch) {
  const std::string part(60'000, 'x');
  const std::string game = "cust_profiles/" + ada.customer + "/activeGame";
  EXPECT_EQ(ada.Write(game, std::string(900, 'x')), 200);
  EXPECT_EQ(ada.Write(game + "/more", std::string(900, 'x')), 200);
  EXPECT_EQ(ada.Write(game + "/still", std::string(900, 'x')), 403);
  EXPECT_EQ(ada.Write(prefs + "/long", part + part), 413);

  const auto fill = [&](const std::string& place) {
    int written = 0;
    while (written < 1000 && ada.Write(place + std::to_string(written), part) == 200) ++written;
    return written;
  };
  EXPECT_EQ(fill(prefs + "/"), 17);
  EXPECT_EQ(ada.Write("custom_rules/MINE", part), 413) << "wherever it lies";
  EXPECT_EQ(ben.Write("custom_rules/MINE", part), 200);
  ada.Write(prefs + "/3", nullptr);
  EXPECT_EQ(fill("custom_rules/"), 1);

  // Transcripts of matches are long, count apart, and go after some weeks.
  const std::string match = "gameLog/transcript/match";
  const Json sides = {{ada.customer, {{"deck", {part, part}}}}, {"2", {{"deck", {part}}}}};
  EXPECT_EQ(ada.Write(match + "/" + ada.customer, sides), 200);
  EXPECT_EQ(test.host.database.Read(DataPath(match + "/" + ada.customer + "/2/deck/0")), part);
  EXPECT_EQ(fill("gameLog/error/1/x/" + ada.customer + "/") / 10, 27);
  test.now += 22LL * 24 * 3600 * 1000;
  ada.Return();
  EXPECT_EQ(ada.Write("gameLog/error/1/x/" + ada.customer + "/new", part), 200);
  EXPECT_EQ(test.host.database.Read(DataPath(match)), nullptr);
}

TEST_F(RealtimeDatabaseTest, WhoIsBlockedChallengesNoLonger) {
  const std::string challenge = "friend_challenges/" + ada.customer + "/one";
  const Json byBen = {{"custId", ben.customer}};
  test.Get("POST", "friends/blocked/" + ben.customer, {}, ada.Session());
  EXPECT_EQ(ben.Write(challenge, byBen), 403);
  test.Get("DELETE", "friends/blocked/" + ben.customer, {}, ada.Session());
  EXPECT_EQ(ben.Write(challenge, byBen), 200);
  test.Get("POST", "friends/blocked/" + ben.customer, {}, ada.Session());
  EXPECT_EQ(ben.Write(challenge, nullptr), 200) << "but takes back";
}

TEST_F(RealtimeDatabaseTest, WhoIsBlockedMeetsTheOtherInNoMatch) {
  test.Get("POST", "friends/blocked/" + ben.customer, {}, ada.Session());
  TestPlayer eve(test);
  ada.InRooms({{"do", "create"}, {"name", "r"}, {"options", {{"maxPlayers", 2}}}});
  for (TestPlayer* player : {&ben, &eve}) {
    player->InRooms({{"do", "lobby"}});
    player->InRooms({{"do", "join"}, {"name", "r"}});
    const std::string told = JsonText(Json(test.host.TakeEvents(player->line)));
    EXPECT_EQ(told.find("\"name\":\"r\"") != told.npos, player == &eve) << told;
    EXPECT_EQ(told.find("joined") != told.npos, player == &eve) << told;
  }
}

TEST_F(RealtimeDatabaseTest, NobodySendsWhatOthersCantLoad) {
  const std::string challenges = "friend_challenges/" + ada.customer;
  Json deep = 1;
  for (int i = 0; i < 499; ++i) deep = Json::array({std::move(deep)});  // the most that can be parsed
  EXPECT_EQ(ben.Write(challenges + "/one", {{"custId", ben.customer}, {"rules", deep}}), 400);
  EXPECT_EQ(
      ben.Write(challenges + "/two", {{"custId", ben.customer}, {"nickname", std::string(20'000, 'x')}}),
      403);
  EXPECT_EQ(ada.Read(challenges), nullptr);
  int waiting = 0;
  const auto send = [&](TestPlayer& player) {
    int sent = 0;
    const Json record = {{"custId", player.customer}};
    while (sent < 1000 && player.Write(challenges + "/" + std::to_string(waiting), record) == 200)
      ++sent, ++waiting;
    return sent;
  };
  for (int i = 0; i < 20; ++i) {
    TestPlayer stranger(test);
    send(stranger);
  }
  EXPECT_EQ(waiting, 5) << "who ring for an hour";
  test.Get("POST", "friends/following/" + ben.customer, {}, ada.Session());
  EXPECT_EQ(send(ben), 3) << "other friends want to be heard, too";
  const auto ring = [&] {
    ada.Write(challenges, nullptr);
    return send(ben);
  };
  EXPECT_EQ(ring(), 3);
  while (waiting < 100 && ring() > 0) {
  }
  EXPECT_LT(waiting, 70) << "without end";
  test.now += 60'000;
  EXPECT_EQ(ring(), 3);
}

TEST_F(RealtimeDatabaseTest, TheBoardHoldsWhatIsNewAndTrue) {
  constexpr int64_t minute = 60'000, day = 24 * 60 * minute;
  enum { Wish, Offer };
  int posts = 0, card = 1101;
  const auto post = [&](int kind, const Json& time = {{".sv", "timestamp"}}) {
    const Json record = {
        {"custId", ada.customer}, {"message", kind}, {"time", time}, {"data", {{"cmid", card}}}};
    return ada.Write("basecamp/general/" + std::to_string(posts++), record) == 200;
  };
  const std::string book(1000, 'x');
  EXPECT_EQ(
      ada.Write(
          "basecamp/general/book",
          {{"custId", ada.customer}, {"message", Wish}, {"rank", book}, {"time", {{".sv", "timestamp"}}}}),
      403);
  test.host.Change([&] {
    for (int i = 1; i <= 2100; ++i)
      test.host.board.Post(std::to_string(i), i, {{"message", Wish}}, test.now - 1);
  });
  EXPECT_FALSE(post(Wish, test.now + day));
  EXPECT_TRUE(post(Wish));
  EXPECT_EQ(ada.Read("basecamp/general").size(), 2101u) << "a newcomer's post pushes out only newcomers'";
  EXPECT_TRUE(post(Offer));
  test.now += 4 * minute;
  EXPECT_FALSE(post(Wish)) << "too early";
  test.host.Change([&] {
    const int copies = test.host.ownership.Cards(ada.customer, card).count;
    test.host.ownership.ChangeCards(ada.customer, card, {.count = -copies}, test.now);
  });
  EXPECT_EQ(ada.Read("basecamp/general/2"), nullptr) << "she no longer has the card";
  test.now += minute;
  EXPECT_FALSE(post(Offer));
  for (int i = 0; i < 20; ++i, test.now += 5 * minute) {
    ada.Return();
    EXPECT_TRUE(post(Wish));
  }
  EXPECT_EQ(ada.Read("basecamp/general/1"), nullptr) << "new ones take the place of old ones";
  test.now += 15 * day;
  ada.Return();
  EXPECT_TRUE(post(Wish));
  EXPECT_EQ(ada.Read("basecamp/general/" + std::to_string(posts - 2)), nullptr) << "old ones are gone";
}

TEST_F(RealtimeDatabaseTest, TellsListeners) {
  const std::string line = test.host.Connect(), profile = "cust_profiles/" + ada.customer;
  Listen(line, ben, profile);
  std::vector<Json> events = test.host.TakeEvents(line);
  ASSERT_EQ(events.size(), 1u);
  EXPECT_EQ(events[0].at("data").at("onlineV2"), 0);

  ada.Write(profile + "/onlineV2", 2);
  ada.Write(profile + "/level", 50);
  ada.Write(prefs, 1);
  ada.Database("PATCH", profile, {{"avatar", "classic_avatar_fox"}, {"onlineV2", 1}});
  events = test.host.TakeEvents(line);
  ASSERT_EQ(events.size(), 2u);
  EXPECT_EQ(events[0], Json({{"listener", "x"}, {"type", "put"}, {"path", "onlineV2"}, {"data", 2}}));
  EXPECT_EQ(events[1].at("data"), Json({{"avatar", "classic_avatar_fox"}, {"onlineV2", 1}}));

  // Her own game waits to hear of what she wrote, even if it changes nothing.
  const std::string own = test.host.Connect();
  Listen(own, ada, profile);
  test.host.TakeEvents(own);
  ada.Write(profile + "/activeGame", nullptr);
  EXPECT_EQ(test.host.TakeEvents(own).size(), 1u);
  EXPECT_EQ(test.host.TakeEvents(line).size(), 0u);

  // Listening below what changes.
  Listen(line, ben, profile + "/level");
  test.host.TakeEvents(line);
  test.host.Change([&] { test.host.database.Write(DataPath(profile), {{"level", 2}}, test.now); });
  EXPECT_EQ(test.host.TakeEvents(line).at(0).at("data"), 2);
}

TEST_F(RealtimeDatabaseTest, CarriesOutLastWrites) {
  const std::string line = test.host.Connect(), online = "cust_profiles/" + ada.customer + "/onlineV2";
  const auto leave = [&](TestPlayer& player, const std::string& path, const Json& value) {
    return test.Ask("PUT", "connections/" + line + "/onDisconnect/" + path, value, player.Login()).status;
  };
  ada.Write(online, 1);
  EXPECT_EQ(leave(ada, online, 0), 200);
  EXPECT_EQ(leave(ada, "cust_profiles/" + ada.customer + "/level", 99), 403);
  EXPECT_EQ(leave(ben, online, 0), 403);  // the line is Ada's
  EXPECT_EQ(leave(ada, prefs + "/gone", true), 200);
  test.Get("DELETE", "connections/" + line + "/onDisconnect/" + prefs + "/gone", {}, ada.Login());
  EXPECT_EQ(ada.Read(online), 1);
  test.host.Disconnect(line);
  EXPECT_EQ(ada.Read(online), 0);
  EXPECT_EQ(ada.Read(prefs), nullptr);
}

}  // namespace
