#include "operator/Operator.h"

#include <thread>

#include "engine/data/TemporaryFolder.h"
#include "operator/TestOperator.h"

namespace {

Json ErrorOf(const Response& response) { return ParseJson(response.body).at("error"); }

TEST(Operator, OpensAndEndsSessions) {
  TestOperator test;
  TestPlayer player(test);
  const std::string summary = "customers/" + player.customer + "/summary";
  EXPECT_EQ(test.Get("GET", summary, {}, player.Session()).at("iFollow"), false);
  EXPECT_EQ(test.Ask("GET", summary).status, 401);
  EXPECT_EQ(test.Ask("GET", summary, {}, {{"sessionToken", player.idToken}}).status, 401);
  test.now += 3600 * 1000;
  EXPECT_EQ(test.Ask("GET", summary, {}, player.Session()).status, 401);
  EXPECT_EQ(test.Ask("POST", "authorisation/session", {{"token", player.idToken}}).status, 401);
}

TEST(Operator, PaysAndChargesOnce) {
  TestOperator test;
  TestPlayer player(test), other(test);
  Operator& host = test.host;
  host.router.Post("test/buy", [](Call& call) -> Response {
    call.host.customers.Charge(call.customerId, "0", 400);
    return Json{{"left", call.host.customers.Balance(call.customerId, "0")}};
  });
  const auto buy = [&](TestPlayer& buyer, const std::string& requestId, const std::string& query = "") {
    Headers headers = buyer.Session();
    headers["requestId"] = requestId;
    return test.Ask("POST", "test/buy" + query, {}, headers);
  };
  EXPECT_EQ(buy(player, "a").body, R"({"left":600})");
  EXPECT_EQ(buy(player, "a", "?locale=de_DE").body, R"({"left":600})");  // the language may be another by now
  EXPECT_EQ(buy(other, "a").body, R"({"left":600})");
  EXPECT_EQ(buy(player, "b").body, R"({"left":200})");
  // The clock may jump to and fro before it is asked again.
  for (const int days : {400, -400, 400}) {
    test.now += days * 24LL * 3600'000;
    player.Return();
    other.Return();
    host.Change([&] { host.customers.Pay(other.customer, "0", 400); });
    buy(other, "day " + std::to_string(test.now) + std::to_string(days));
    EXPECT_EQ(buy(player, "b").body, R"({"left":200})");
  }
  const Response refused = buy(player, "c");
  EXPECT_EQ(refused.status, 400);
  EXPECT_EQ(ErrorOf(refused).at("code"), Customers::notEnoughCurrency);
  host.Change([&] { host.customers.Pay(player.customer, "0", 300); });
  EXPECT_EQ(buy(player, "c").body, R"({"left":100})");  // a refusal is not an answer to keep
  // Who takes a request back hears what came of it, or it is never carried out, however late it comes.
  const auto takeBack = [&](const char* requestId) {
    Headers headers = player.Session();
    headers["requestId"] = requestId;
    headers["takenBack"] = "true";
    return test.Ask("POST", "test/buy", {}, headers);
  };
  host.Change([&] { host.customers.Pay(player.customer, "0", 400); });
  EXPECT_EQ(takeBack("c").body, R"({"left":100})");
  EXPECT_EQ(takeBack("d").status, 410);
  EXPECT_EQ(buy(player, "d").status, 410);
  EXPECT_EQ(buy(player, "e").body, R"({"left":100})");
  const auto kept = [&] { return host.store.Value<int>("SELECT count(*) FROM answer"); };
  const auto before = kept();
  Headers headers = player.Session();
  headers["requestId"] = "reading";
  test.Get("GET", "noncon", {}, headers);
  test.Get("POST", "trades/listings/direct/tradeIndex", Json::object(), headers);
  EXPECT_EQ(kept(), before);

  const Json balances =
      test.Get("POST", "customers/" + player.customer + "/currency", {"0", 3000}, player.Session());
  EXPECT_EQ(balances, Json({{"0", 100}, {"3000", {{"balance", 10}, {"max", 10}}}}))
      << "trade tokens fill up with each day";
  EXPECT_EQ(test.Ask("POST", "customers/" + player.customer + "/currency", {}, other.Session()).status, 403);
}

TEST(Operator, TakesBackWhatFailed) {
  TestOperator test;
  TestPlayer player(test);
  test.host.router.Post("test/fail", [](Call& call) -> Response {
    call.host.customers.Pay(call.customerId, "0", 500);
    call.host.database.Write(DataPath("public/maintenance"), true, call.now);
    throw std::runtime_error("out of order");
  });
  const std::string line = test.host.Connect();
  test.Get("PUT", "connections/" + line + "/listeners/x", {{"path", "public/maintenance"}});
  test.host.TakeEvents(line);
  EXPECT_EQ(test.Ask("POST", "test/fail", {}, player.Session()).status, 500);
  EXPECT_EQ(test.host.customers.Balance(player.customer, "0"), 1000);
  EXPECT_EQ(test.Get("GET", "database/public/maintenance"), false);
  EXPECT_TRUE(test.host.TakeEvents(line).empty());
}

TEST(Operator, ComesBackAfterItsEnd) {
  const TemporaryFolder folder;
  std::string online, idToken;
  {
    TestOperator test(folder.path);
    TestPlayer player(test);
    online = "cust_profiles/" + player.customer + "/onlineV2";
    idToken = player.idToken;
    player.Write(online, 1);
    const std::string line = test.host.Connect();
    test.Get("PUT", "connections/" + line + "/onDisconnect/" + online, 0, player.Login());
    EXPECT_EQ(player.Read(online), 1);
  }
  TestOperator again(folder.path);
  EXPECT_EQ(again.Get("GET", "database/" + online, {}, {{"Authorization", idToken}}), 0);
}

TEST(Operator, RemovesWhatAnEarlierOneLeftOfDeletedAccounts) {
  const TemporaryFolder folder;
  std::string ada, bob;
  {
    TestOperator test(folder.path);
    TestPlayer leaver(test), friendly(test);
    ada = leaver.customer, bob = friendly.customer;
    test.Get("POST", "authorisation/session", {{"token", leaver.idToken}, {"device", "phone"}});
    EXPECT_EQ(leaver.Write("device/phone", {{"custId", ada}, {"nickname", "Ada"}}), 200);
    EXPECT_EQ(leaver.Write("deckV2/" + ada + "/one", {{"name", "Owls"}}), 200);
    test.Get("POST", "friends/following/" + bob, Json::object(), leaver.Session());
    test.host.store.Define("DELETE FROM follow");
    test.host.store.Run("UPDATE customer SET nickname = NULL, hasLeft = 1 WHERE id = ?", ada);
  }
  TestOperator again(folder.path);
  again.host.Tick();
  const auto read = [&](const std::string& place) { return again.host.database.Read(DataPath(place)); };
  EXPECT_EQ(read("device/phone"), nullptr);
  EXPECT_EQ(read("deckV2/" + ada), nullptr);
  EXPECT_EQ(read("alert/" + bob).begin()->at("read"), true);
  EXPECT_FALSE(again.host.store.Has("SELECT 1 FROM ownedCard WHERE customer = ?", ada));
  EXPECT_TRUE(again.host.store.Has("SELECT 1 FROM ownedCard WHERE customer = ?", bob));
}

TEST(Operator, ADamagedStoreIsSetAside) {
  const TemporaryFolder folder;
  const std::filesystem::path file = folder.path / "operator.db";
  EXPECT_TRUE(Store::SetAsideIfDamaged(file).empty()) << "there is none yet";
  {
    TestOperator test(folder.path);
    for (int i = 0; i < 5; ++i) TestPlayer player(test);
  }
  EXPECT_TRUE(Store::SetAsideIfDamaged(file).empty());
  std::string content = ReadFile(file);
  content.replace(content.size() / 2, 20'000, std::string(20'000, 'x'));  // the beginning is sound
  WriteFile(file, content);
  const std::filesystem::path kept = Store::SetAsideIfDamaged(file);
  ASSERT_FALSE(kept.empty());
  EXPECT_EQ(ReadFile(kept), content);
  TestOperator test(folder.path);
  TestPlayer player(test);
}

TEST(Operator, KeepsItsFilesToItself) {
  const TemporaryFolder folder;  // is there before, and open to all
  std::filesystem::permissions(folder.path, std::filesystem::perms::all);
  TestOperator test(folder.path);
  test.Get("POST", "identity/signUp", {{"email", "ada@example.com"}, {"password", "analytical"}});
  int files = 0;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.path)) {
    if (!entry.is_regular_file()) continue;
    ++files;
    EXPECT_EQ(entry.status().permissions() & std::filesystem::perms(077), std::filesystem::perms::none)
        << entry.path();
  }
  EXPECT_GE(files, 4);  // store, journal, lock and a mail
}

TEST(Operator, ShortensWebAddressesOnly) {
  TestOperator test;
  TestPlayer player(test);
  const auto shorten = [&](const std::string& address) {
    return test.Ask("POST", "links", {{"link", address}}, player.Login());
  };
  const std::string path = ParseJson(shorten("https://cards.example/?a=b").body).at("path");
  EXPECT_NE(test.Ask("GET", path).body.find("./play http:///" + path), std::string::npos) << "for a browser";
  for (const std::string& address :
       {std::string("javascript:alert(1)"), "https://a/" + std::string(3000, 'x'),
        std::string("https://a/\r\nSet-Cookie: x=y")})
    EXPECT_EQ(shorten(address).status, 400) << address;

  // A link lasts for as long as somebody opens it.
  const std::string unused = ParseJson(shorten("https://cards.example/").body).at("path");
  for (int month = 0; month < 14; ++month) {
    test.now += 30 * int64_t{86'400'000};
    EXPECT_EQ(test.Ask("GET", path).status, 200);
  }
  player.Return();
  shorten("https://cards.example/");
  EXPECT_EQ(test.Ask("GET", path).status, 200);
  EXPECT_EQ(test.Ask("GET", unused).status, 404);
}

TEST(Operator, ChecksNicknames) {
  TestOperator test;
  TestPlayer player(test), other(test);
  const auto name = [&](TestPlayer& owner, const char* nickname, const char* query = "") {
    return test.Ask("POST", "customers/" + player.customer + "/nickname" + query, {{"nickname", nickname}},
                    owner.Session());
  };
  EXPECT_EQ(name(player, "Ada-Lovelace").status, 200);
  EXPECT_EQ(name(other, "Somebody").status, 403);
  EXPECT_EQ(name(player, "short").status, 400);
  EXPECT_EQ(name(player, "two words").status, 400);
  EXPECT_EQ(name(player, "Guest-1234").status, 400);
  const Response taken = test.Ask("POST", "customers/" + other.customer + "/nickname?locale=de_DE",
                                  {{"nickname", "ada-lovelace"}}, other.Session());
  EXPECT_EQ(ErrorOf(taken).at("custMessage"),
            test.host.texts.Find("LK_Sorry, this nickname is already in use.", "de_DE"));
}

TEST(Operator, AnswersManyAtOnce) {
  TestOperator test;
  TestPlayer player(test);
  std::vector<std::thread> games;
  for (int i = 0; i < 4; ++i) {
    games.emplace_back([&] {
      for (int n = 0; n < 25; ++n) player.Write("prefs/" + player.uid + "/n", {{".sv", {{"increment", 1}}}});
    });
  }
  for (std::thread& game : games) game.join();
  EXPECT_EQ(player.Read("prefs/" + player.uid + "/n"), 100);
}

}  // namespace
