#include "operator/TestOperator.h"

namespace {

struct ProfilesTest : testing::Test {
  TestOperator test;
  TestPlayer ada{test}, bob{test};

  Json ProfileOfAda() { return test.Get("GET", "customers/" + ada.customer + "/profile", {}, bob.Session()); }
  int Change(const std::string& method, const std::string& path, const Json& body) {
    return test.Ask(method, path, body, ada.Session()).status;
  }
  int SetColour(const std::string& customer, const std::string& colour) {
    return test.host.Handle({"PUT", "customers/" + customer + "/nickname/color", colour, ada.Session()})
        .status;
  }
};

TEST_F(ProfilesTest, OthersSeeWhatAPlayerChose) {
  const Json deck = ada.Deck();
  EXPECT_EQ(Change("POST", "cards/starred", {{deck[0], true}, {deck[1], true}, {deck[2], true}}), 200);
  // One that takes another's place stands where that one stood.
  EXPECT_EQ(Change("POST", "cards/starred", {{deck[1], false}, {deck[3], true}}), 200);
  EXPECT_EQ(Change("POST", "noncon/favoriteAvatars", {{"classic_avatar_owl", true}}), 200);
  EXPECT_EQ(SetColour(ada.customer, "FFD45E"), 200);
  EXPECT_EQ(ada.Write("cust_profiles/" + ada.customer + "/background", "4"), 200);

  const Json profile = ProfileOfAda();
  EXPECT_EQ(profile["favoriteCards"], Json::array({deck[0], deck[3], deck[2]}));
  EXPECT_EQ(profile["favoriteAvatars"][0]["code"], "classic_avatar_owl");
  EXPECT_EQ(profile["nameColor"], "FFD45E");
  EXPECT_EQ(profile["background"], "4");
}

TEST_F(ProfilesTest, NobodyShowsWhatTheyDontHave) {
  std::string foreign;
  for (const auto& card : test.host.catalogue->Cards())
    if (test.host.ownership.Cards(ada.customer, card->id).count == 0) foreign = card->code;
  const Json deck = ada.Deck();
  EXPECT_EQ(Change("POST", "cards/starred", {{foreign, true}}), 400);
  EXPECT_EQ(Change("POST", "noncon/favoriteAvatars", {{"avatar_astronaut", true}}), 400);
  EXPECT_EQ(Change("POST", "noncon/favoriteAvatars", {{"classic_background_night_sky", true}}), 400);
  EXPECT_EQ(Change("POST", "cards/starred",
                   {{deck[0], true}, {deck[1], true}, {deck[2], true}, {deck[3], true}, {deck[4], true}}),
            400)
      << "more than there are places";
  EXPECT_EQ(SetColour(ada.customer, "<size=900>"), 400);
  EXPECT_EQ(SetColour(bob.customer, "FFD45E"), 403);
  ada.Write("cust_profiles/" + ada.customer + "/background", "http://elsewhere");

  const Json profile = ProfileOfAda();
  EXPECT_EQ(profile["favoriteCards"].size(), 0);
  EXPECT_EQ(profile["favoriteAvatars"].size(), 0);
  EXPECT_EQ(profile["nameColor"], "");
  EXPECT_EQ(profile["background"], "");
}

TEST_F(ProfilesTest, ACardThatWasGivenAwayMakesPlace) {
  const Json deck = ada.Deck();
  Change("POST", "cards/starred", {{deck[0], true}, {deck[1], true}, {deck[2], true}, {deck[3], true}});
  test.host.store.Run("DELETE FROM ownedCard WHERE customer = ? AND card = ?", ada.customer,
                      test.host.catalogue->FindCard(deck[1].get<std::string>())->id);
  EXPECT_EQ(ProfileOfAda()["favoriteCards"], Json::array({deck[0], deck[2], deck[3]}));
  EXPECT_EQ(Change("POST", "cards/starred", {{deck[4], true}}), 200);
  EXPECT_EQ(ProfileOfAda()["favoriteCards"], Json::array({deck[0], deck[2], deck[3], deck[4]}));
}

TEST_F(ProfilesTest, TheLastDeckIsHiddenOnWish) {
  EXPECT_TRUE(ProfileOfAda()["lastPlayedDeck"].is_null());
  const Json robot = test.Get("GET", "battle/multiplayer/bot/rating/200/1000/3000/0", {}, ada.Session());
  const Json codes = ada.Deck();
  Json cards = Json::array();
  for (const Json& code : codes) cards.push_back(test.host.catalogue->FindCard(code.get<std::string>())->id);
  test.Get(
      "POST", "battle/start/one",
      {{"ai_opponent", true}, {"ratingEloOpponentId", robot["customerId"]}, {"channel", 0}, {"deck", cards}},
      ada.Session());
  EXPECT_TRUE(ProfileOfAda()["lastPlayedDeck"].is_null()) << "an opponent could look";
  ada.EndMatch("one", {{"won", true}});

  const Json profile = ProfileOfAda();
  EXPECT_EQ(profile["lastPlayedDeck"], codes);
  EXPECT_EQ(profile["stats"][0]["value"], "1");
  EXPECT_EQ(profile["stats"][1]["value"], "100%");
  EXPECT_EQ(profile["stats"][3]["name"], "Best league rank");
  EXPECT_EQ(Change("PUT", "customers/deckVisibility", false), 200);
  EXPECT_TRUE(ProfileOfAda()["lastPlayedDeck"].is_null());
}

TEST_F(ProfilesTest, ADeckHoldsOnlyWhatThePlayerOwns) {
  int foreign = 0;
  for (const auto& card : test.host.catalogue->Cards())
    if (test.host.ownership.Cards(ada.customer, card->id).count == 0) foreign = card->id;
  const Json code = ada.Deck()[0];
  const int own = test.host.catalogue->FindCard(code.get<std::string>())->id;
  constexpr int64_t looksLikeNone = int64_t{1} << 32;  // to whoever reads 32 bits of it
  const std::pair<Json, Json> decks[] = {
      {{foreign, own, own, own + looksLikeNone, "x", nullptr, -1}, Json::array({code})},
      {Json(std::vector(1000, own)), nullptr},
      {{{"a", own}}, nullptr}};
  for (const auto& [reported, shown] : decks) {
    ++test.now;
    const Json robot = test.Get("GET", "battle/multiplayer/bot/rating/200/1000/3000/0", {}, ada.Session());
    const std::string match = std::to_string(test.now);
    test.Get("POST", "battle/start/" + match,
             {{"ai_opponent", true},
              {"ratingEloOpponentId", robot["customerId"]},
              {"channel", 0},
              {"deck", reported}},
             ada.Session());
    ada.EndMatch(match, {{"won", true}});
    EXPECT_EQ(ProfileOfAda()["lastPlayedDeck"], shown) << reported;
  }
}

TEST_F(ProfilesTest, FriendsReadANewNameWhereverItStands) {
  test.Get("POST", "friends/following/" + ada.customer, Json::object(), bob.Session());
  test.Get("POST", "friends/following/" + bob.customer, Json::object(), ada.Session());
  const Json friends = bob.Read("following/" + bob.customer);
  ++test.now;
  EXPECT_EQ(Change("POST", "customers/" + ada.customer + "/nickname", {{"nickname", "ada-lovelace"}}), 200);
  EXPECT_NE(bob.Read("following/" + bob.customer), friends) << "the list that he looks at follows";
  EXPECT_EQ(bob.Read("alert/" + bob.customer).begin()->at("nickname"), "ada-lovelace");
}

TEST_F(ProfilesTest, NothingIsLeftOfADeletedAccount) {
  Change("POST", "cards/starred", {{ada.Deck()[0], true}});
  EXPECT_EQ(ProfileOfAda()["favoriteCards"].size(), 1);
  const std::string deck = "deckV2/" + ada.customer + "/one";
  EXPECT_EQ(ada.Write(deck, {{"name", "Owls"}}), 200);
  test.Get("POST", "friends/following/" + bob.customer, Json::object(), ada.Session());
  const Json friends = bob.Read("following/" + bob.customer);
  TestPlayer eve{test};
  test.Get("POST", "friends/blocked/" + ada.customer, {}, eve.Session());
  ++test.now;
  test.Get("DELETE", "identity/account", {}, ada.Login());
  EXPECT_EQ(ProfileOfAda()["favoriteCards"].size(), 0);
  EXPECT_EQ(test.host.database.Read(DataPath(deck)), nullptr);
  const Json request = *bob.Read("alert/" + bob.customer).begin();
  EXPECT_EQ(request["read"], true) << "it needs no answer";
  EXPECT_EQ(request["nickname"], "");
  EXPECT_EQ(test.Get("GET", "friends/blocked/me", {}, eve.Session()), Json::array());
  EXPECT_NE(bob.Read("following/" + bob.customer), friends) << "the list that he looks at follows";
}

TEST_F(ProfilesTest, TheOperatorsOwnPlayersHaveALifeBehindThem) {
  const auto profileOf = [&](const Robots::Robot& robot) {
    return test.Get("GET", "customers/" + std::to_string(robot.id) + "/profile", {}, ada.Session());
  };
  for (const Robots::Robot& robot : test.host.robots.All()) {
    const Json profile = profileOf(robot);
    EXPECT_EQ(profile["lastPlayedDeck"].size(), 18);
    EXPECT_NE(profile["background"], "");
    EXPECT_NE(profile["stats"][0]["value"], "0") << robot.nickname;
    for (const Json& achievement : profile["recentAchievements"])
      EXPECT_NEAR(achievement["completed_at"].get<double>(), static_cast<double>(test.now / 1000),
                  30 * 86'400);
    EXPECT_EQ(profile, profileOf(robot)) << "whenever one looks";
  }
}

}  // namespace
