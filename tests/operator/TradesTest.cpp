#include "operator/trading/Trades.h"

#include "engine/data/TemporaryFolder.h"
#include "operator/TestOperator.h"
#include "operator/trading/TradingBoard.h"

namespace {

struct TradesTest : testing::Test, TestOperator {
  TestPlayer ada = TestPlayer::Named(*this, "ada"), bob = TestPlayer::Named(*this, "bob");
  int spare = 0, other = 0;  // cards that both have three copies of

  TradesTest() {
    for (const auto& card : host.catalogue->Cards()) {
      if (Owned(ada, card->id).count != 3) continue;
      spare ? other = card->id : spare = card->id;
      if (other) break;
    }
    host.Change([&] {
      for (const TestPlayer* player : {&ada, &bob}) MakeVeteran(player->customer);
    });
  }
  void MakeVeteran(const std::string& customer) {
    host.customers.GainXp(customer, 1'000'000, now);
    host.standings.Count(customer, Channel::League, false, 1000, now);
  }
  Ownership::Copies Owned(const TestPlayer& player, int card) {
    return host.ownership.Cards(player.customer, card);
  }
  int64_t Tokens(const TestPlayer& player) { return host.customers.Balance(player.customer, "3000"); }

  Response Offer(const TestPlayer& from, const std::string& to, const std::vector<int>& given,
                 const std::vector<int>& wanted, const std::string& answered = "") {
    Json body = {{"cards", Json::array()}, {"requested", Json::array()}, {"customer", to}};
    for (const int card : given) body["cards"].push_back("$" + std::to_string(card));
    for (const int card : wanted) body["requested"].push_back(std::to_string(card));
    if (!answered.empty()) body["uuid"] = answered;
    return Ask("POST", "trades/listings/direct/", body, from.Session());
  }
  // The newest offer that waits for the player.
  Json Received(const TestPlayer& player) {
    return Get("GET", "trades/user/me/offersReceived", {}, player.Session()).at("offers").back();
  }
  Response Answer(const TestPlayer& player, const Json& trade, const std::string& how) {
    return Ask("POST", "trades/listings/direct/" + trade.at("listingId").get<std::string>() + "/" + how,
               {{"messageId", 1}}, player.Session());
  }
  static int Problem(const Response& response) {
    return ParseJson(response.body).at("error").at("code").get<int>();
  }
};

TEST_F(TradesTest, AnAcceptedOfferChangesBothAlbumsOnce) {
  ASSERT_EQ(Offer(ada, bob.customer, {spare, spare}, {other}).status, 200);
  EXPECT_EQ(Owned(ada, spare).Free(), 1);
  EXPECT_EQ(Tokens(ada), 4);
  const Json trade = Received(bob);
  EXPECT_EQ(trade["listedCardModelIds"][0]["count"], 2);
  EXPECT_EQ(bob.Read("alert/" + bob.customer).begin()->at("type"), 8);

  EXPECT_EQ(Answer(ada, trade, "accept").status, 400) << "one's own";
  EXPECT_EQ(Answer(bob, trade, "accept").status, 200);
  const Response again = Answer(bob, trade, "accept");
  EXPECT_EQ(ParseJson(again.body)["error"]["custMessage"], "This trade is done already.");
  EXPECT_EQ(Owned(ada, spare).count, 1);
  EXPECT_EQ(Owned(ada, spare).locked, 0);
  EXPECT_EQ(Owned(ada, other).count, 4);
  EXPECT_EQ(Owned(bob, spare).count, 5);
  EXPECT_EQ(Owned(bob, other).count, 2);
  EXPECT_EQ(Tokens(bob), 4);
  const Json ended = Get("GET", "trades/user/me/completedOffers", {}, ada.Session())["completed"];
  EXPECT_TRUE(ended.at(0).at("successful"));
}

TEST_F(TradesTest, CardsComeFreeHoweverTheOfferEnds) {
  const std::function<void(const Json&)> ends[] = {
      [&](const Json& trade) { EXPECT_EQ(Answer(bob, trade, "reject").status, 200); },
      [&](const Json& trade) {
        Get("DELETE", "trades/listings/" + trade["listingId"].get<std::string>(), {}, ada.Session());
      },
      [&](const Json& trade) {
        EXPECT_EQ(Offer(bob, ada.customer, {other}, {spare, spare, spare}, trade["uuid"]).status, 200);
        const Json ended = Get("GET", "trades/user/me/completedOffers", {}, ada.Session())["completed"];
        EXPECT_TRUE(std::ranges::any_of(ended, [&](const Json& one) {
          return one["listingId"] == trade["listingId"] && one["countered"] == true &&
                 one["rejected"] == false;
        }));
        EXPECT_EQ(Answer(ada, Received(ada), "reject").status, 200);
      },
      [&](const Json&) { Get("POST", "friends/blocked/" + ada.customer, {}, bob.Session()); },
      [&](const Json&) {
        now += 49LL * 3600 * 1000;
        host.Tick();
        ada.Return();
        bob.Return();
      }};
  for (const auto& end : ends) {
    ASSERT_EQ(Offer(ada, bob.customer, {spare, spare, spare}, {other}).status, 200);
    const Json trade = Received(bob);
    EXPECT_EQ(Owned(ada, spare).Free(), 0);
    const Json known = ada.Read("possessions/" + ada.customer);
    end(trade);
    EXPECT_EQ(Owned(ada, spare).Free(), 3);
    EXPECT_NE(ada.Read("possessions/" + ada.customer), known) << "her game asks anew";
    EXPECT_EQ(Problem(Answer(bob, trade, "accept")), 381);
    host.Change([&] { host.customers.Pay(ada.customer, "3000", 1); });
    Get("DELETE", "friends/blocked/" + ada.customer, {}, bob.Session());
  }
}

// All others wait while they are listed, or end with the account.
TEST_F(TradesTest, AnArmysOffersAreTakenBitByBit) {
  host.Change([&] {
    for (int one = 600'000; one < 601'200; ++one) {
      const std::string creator = std::to_string(one), cards = JsonText(Json::array({spare}));
      host.ownership.ChangeCards(creator, spare, {.count = 1, .locked = 1, .trading = 1}, now);
      host.store.Run(
          "INSERT INTO trade (creator, recipient, given, requested, made, ends) VALUES (?, ?, ?, ?, ?, ?)",
          creator, bob.customer, cards, cards, now, now + 1'000'000);
    }
  });
  EXPECT_EQ(Offer(ada, bob.customer, {spare}, {other}).status, 200);
  EXPECT_EQ(Received(bob)["custId"], ada.customer);
  EXPECT_EQ(host.trades.OpenFor(bob.customer).size(), 500u);
  Get("DELETE", "identity/account", {}, bob.Login());
  EXPECT_EQ(Owned(ada, spare).locked, 0);
  for (int i = 0; i < 3; ++i, now += 1000) host.Tick();
  EXPECT_TRUE(host.trades.OpenFor(bob.customer).empty());
}

TEST_F(TradesTest, AnAnswerToAnOfferThatHasEndedIsAnOfferOfItsOwn) {
  ASSERT_EQ(Offer(ada, bob.customer, {spare}, {other}).status, 200);
  const Json trade = Received(bob);
  Get("DELETE", "trades/listings/" + trade["listingId"].get<std::string>(), {}, ada.Session());
  EXPECT_EQ(Offer(bob, ada.customer, {other}, {spare}, trade["uuid"]).status, 200);
  EXPECT_EQ(ada.Read("alert/" + ada.customer).back().at("type"), Alerts::TradeOffered);
}

TEST_F(TradesTest, NobodyGivesWhatTheyDontHave) {
  EXPECT_EQ(Problem(Offer(ada, bob.customer, {spare, spare, spare, spare}, {other})), 380);
  EXPECT_EQ(Offer(ada, bob.customer, {spare}, {other, other, other, other}).status, 400);
  EXPECT_EQ(Offer(ada, bob.customer, {}, {other}).status, 400) << "a present";
  EXPECT_EQ(Offer(ada, ada.customer, {spare}, {other}).status, 400);
  Get("PUT", fmt::format("album/card/protect/{}", spare), {}, ada.Session());
  EXPECT_EQ(Problem(Offer(ada, bob.customer, {spare}, {other})), 380) << "protected";

  // Two want the same last copies; who comes second is told, and keeps their own.
  ASSERT_EQ(Offer(ada, bob.customer, {other}, {spare, spare}).status, 200);
  ASSERT_EQ(Offer(ada, bob.customer, {other}, {spare, spare}).status, 200);
  ASSERT_EQ(Answer(bob, Received(bob), "accept").status, 200);
  EXPECT_EQ(Problem(Answer(bob, Received(bob), "accept")), 380);
  EXPECT_EQ(Owned(bob, spare).count, 1);

  host.Change([&] { host.customers.Charge(ada.customer, "3000", Tokens(ada)); });
  EXPECT_EQ(Problem(Offer(ada, bob.customer, {other}, {spare})), 2);
  host.Change([&] {
    host.customers.Pay(ada.customer, "3000", 12);
    host.customers.FillTradeTokens(ada.customer, now + 24 * 3600'000);
  });
  EXPECT_EQ(Tokens(ada), 12) << "a new day takes none";
}

TEST_F(TradesTest, WhatLiesOnBothSidesWeighsNothing) {
  using Cards = std::vector<std::string>;
  const auto zone = [&](const Cards& given, const Cards& wanted) {
    return Get("POST", "trades/listings/direct/tradeIndex", {{"offer", given}, {"request", wanted}},
               ada.Session())
        .at("zone");
  };
  int legendary = 0;
  for (const auto& card : host.catalogue->Cards())
    if (card->tier == 3) legendary = card->id;
  const std::string dear = std::to_string(legendary), cheap = std::to_string(spare);
  EXPECT_EQ(zone({dear, cheap}, {dear}), 6) << "a present";
  EXPECT_EQ(zone({dear}, {dear, cheap}), 0);
  EXPECT_EQ(zone({cheap, dear}, {std::to_string(other), dear}), 3);
  EXPECT_EQ(zone({dear, dear}, {dear, cheap}), 6) << "one copy remains";
}

TEST_F(TradesTest, GuestsAndBeginnersDontTrade) {
  TestPlayer guest(*this), beginner = TestPlayer::Named(*this, "eve"),
                           unplayed = TestPlayer::Named(*this, "mia");
  host.Change([&] {
    MakeVeteran(guest.customer);
    host.customers.GainXp(unplayed.customer, 1'000'000, now);
  });
  for (TestPlayer* player : {&guest, &beginner, &unplayed}) {
    EXPECT_EQ(Offer(*player, ada.customer, {spare}, {other}).status, 400);
    ASSERT_EQ(Offer(ada, player->customer, {spare}, {other}).status, 200);
    EXPECT_EQ(Answer(*player, Received(*player), "accept").status, 400);
  }
}

TEST_F(TradesTest, ABannedPlayerWaits) {
  ASSERT_EQ(Offer(bob, ada.customer, {spare}, {other}).status, 200);
  const int64_t end = now + 1800'000;
  host.Change(
      [&] { host.database.Write(DataPath("status_user/" + ada.uid + "/tradeBanEndTimestamp"), end, now); });
  const Response refused = Offer(ada, bob.customer, {spare}, {other});
  EXPECT_EQ(Problem(refused), 443);
  const std::string text = ParseJson(refused.body).at("error").at("custMessage");
  EXPECT_EQ(text.substr(40, 24), "2023-11-14 22:43:20 UTC ") << "where the game reads it";
  EXPECT_EQ(Problem(Answer(ada, Received(ada), "accept")), 443);
  now = end;
  EXPECT_EQ(Answer(ada, Received(ada), "accept").status, 200);
}

TEST_F(TradesTest, ABlockedPlayerReachesNobody) {
  ASSERT_EQ(Offer(ada, bob.customer, {spare}, {other}).status, 200);
  const Json waiting = Received(bob);
  const Json challenge = {{"custId", ada.customer}};
  const std::string place = "friend_challenges/" + bob.customer + "/";
  ASSERT_EQ(ada.Write(place + "first", challenge), 200);
  Get("POST", "friends/blocked/" + ada.customer, {}, bob.Session());

  EXPECT_EQ(Owned(ada, spare).locked, 0) << "open offers end";
  EXPECT_NE(Answer(bob, waiting, "accept").status, 200);
  EXPECT_EQ(Offer(ada, bob.customer, {spare}, {other}).status, 400);
  EXPECT_EQ(Ask("POST", "friends/following/" + bob.customer, {}, ada.Session()).status, 400);
  EXPECT_EQ(Ask("GET", "cards/summary/" + bob.customer, {}, ada.Session()).status, 400);
  EXPECT_EQ(ada.Write(place + "second", challenge), 403);
  EXPECT_EQ(ada.Database("PATCH", "friend_challenges", {{bob.customer + "/third", challenge}}).status, 403);
  EXPECT_EQ(ada.Write(place + "first", nullptr), 200) << "it may be taken back";
}

// The operator's clock may jump: nothing is lost, and an offer still ends.
TEST_F(TradesTest, OffersOutliveAWrongClock) {
  constexpr int64_t day = 24 * 3600'000;
  ASSERT_EQ(Offer(ada, bob.customer, {spare}, {other}).status, 200);
  now -= 400 * day;
  host.Tick();
  EXPECT_EQ(Owned(ada, spare).locked, 1);
  EXPECT_EQ(Answer(bob, Received(bob), "accept").status, 200);
  EXPECT_EQ(Owned(ada, other).count, 4);
  ASSERT_EQ(Offer(ada, bob.customer, {spare}, {other}).status, 200);
  now += 800 * day;
  host.Tick();
  EXPECT_EQ(Owned(ada, spare).locked, 0);
}

TEST_F(TradesTest, TheOperatorsPlayersAnswerWithSenseAndOfferOnce) {
  host.Tick();
  const std::string trader = "1001";
  const auto cardOf = [&](int tier) {
    for (const auto& card : host.catalogue->Cards())
      if (card->tier == tier && host.ownership.Cards(trader, card->id).count > 1) return card->id;
    return 0;
  };
  const int rare = cardOf(1), epic = cardOf(2);
  const auto later = [&](int seconds) {
    now += seconds * 1000;
    host.Tick();
  };
  ASSERT_EQ(Offer(ada, trader, {spare}, {epic}).status, 200);
  later(1);
  EXPECT_EQ(Owned(ada, spare).locked, 1) << "they think about it";
  later(5);
  EXPECT_EQ(Owned(ada, spare).Free(), 3);
  EXPECT_EQ(Owned(ada, epic).count, 0) << "nobody gives an epic card for a common one";
  const int had = Owned(ada, rare).count;
  ASSERT_EQ(Offer(ada, trader, {spare, spare, other, other}, {rare}).status, 200);
  now -= 400LL * 24 * 3600'000;  // it was that far ahead
  later(5);
  EXPECT_EQ(Owned(ada, rare).count, had + 1);

  Get("POST", "friends/following/" + trader, {}, ada.Session());
  EXPECT_TRUE(host.alerts.Find(ada.customer, trader)) << "they follow back and say so";
  later(5);
  EXPECT_TRUE(host.trades.OpenFor(ada.customer).empty());
  for (int i = 0; i < 3; ++i) later(20);
  ASSERT_EQ(host.trades.OpenFor(ada.customer).size(), 1u);
  EXPECT_EQ(Answer(ada, Received(ada), "accept").status, 200);

  ada.Return();
  for (int i = 0; i < 3; ++i) later(24 * 3600);
  EXPECT_TRUE(host.trades.OpenFor(ada.customer).empty()) << "there is nobody to answer";
  ada.Return();
  later(1);
  EXPECT_EQ(host.trades.OpenFor(ada.customer).size(), 1u);
}

TEST_F(TradesTest, TheOperatorsPlayersTradeWithWhoeverHasAllCards) {
  host.Change([&] {
    for (const auto& card : host.catalogue->Cards())
      host.ownership.ChangeCards(ada.customer, card->id, {.count = 1 + card->id % 4}, now);
  });
  for (int trader = 1001; trader < 1011; ++trader)
    Get("POST", "friends/following/" + std::to_string(trader), {}, ada.Session());
  std::vector<Trades::Trade> done;
  for (int today = 1; today <= 10; ++today) {
    for (int i = 0; i < 20; ++i) {
      now += 60'000;
      host.Tick();
    }
    const auto offers = host.trades.OpenFor(ada.customer);
    EXPECT_EQ(offers.size(), 5u) << "on day " << today;
    for (const Trades::Trade& offer : offers) {
      EXPECT_GT(Owned(ada, offer.requested[0]).count, Owned(ada, offer.given[0]).count + 1);
      EXPECT_EQ(host.trades.Worth(offer.given), host.trades.Worth(offer.requested));
    }
    for (const Trades::Trade& offer : offers) {
      Get("POST", "trades/listings/direct/" + offer.id + "/accept", {{"messageId", 0}}, ada.Session());
      std::erase_if(done, [&](const Trades::Trade& before) {  // they have asked for it again
        return before.creator == offer.creator && before.requested == offer.requested;
      });
    }
    if (today == 1) done = offers;
    now += 24 * 3600'000;
    ada.Return();
  }
  for (const Trades::Trade& trade : done)
    EXPECT_EQ(host.ownership.Cards(trade.creator, trade.requested[0]).count, 0) << "they want it again";
}

TEST_F(TradesTest, TheOperatorsPlayersAskTogetherForNoMoreThanThereIs) {
  host.Change([&] {
    for (const auto& card : host.catalogue->Cards())
      if (card->id != spare && Owned(ada, card->id).count > 1)
        host.ownership.ChangeCards(ada.customer, card->id, {.count = -2}, now);
  });
  for (int trader = 1001; trader < 1011; ++trader)
    Get("POST", "friends/following/" + std::to_string(trader), {}, ada.Session());
  for (int i = 0; i < 60; ++i) {
    now += 1000;
    host.Tick();
  }
  EXPECT_EQ(host.trades.OpenFor(ada.customer).size(), 2u) << "of three copies one stays";
}

TEST_F(TradesTest, TheOperatorsPlayersAnswerPosts) {
  const auto post = [&](const char* place, int kind, int card) {
    EXPECT_EQ(ada.Write(std::string("basecamp/general/") + place, {{"custId", ada.customer},
                                                                   {"message", kind},
                                                                   {"time", {{".sv", "timestamp"}}},
                                                                   {"data", {{"cmid", card}}}}),
              200);
  };
  const auto wait = [&] {
    for (int i = 0; i < 900; ++i) {
      now += 1000;
      host.Tick();
    }
  };
  int wish = 0;
  for (const auto& card : host.catalogue->Cards())
    if (card->tier == 1 && card->acquire == "normal" && Owned(ada, card->id).count == 0) wish = card->id;
  post("wish", TradingBoard::Wish, wish);
  post("offer", TradingBoard::Offer, spare);
  post("taken-back", TradingBoard::LookForFriends, 0);
  ada.Write("basecamp/general/taken-back", nullptr);
  wait();
  const auto offers = host.trades.OpenFor(ada.customer);
  ASSERT_EQ(offers.size(), 2u) << "one each";
  EXPECT_TRUE(std::ranges::any_of(offers, [&](const auto& offer) { return offer.given[0] == wish; }));
  EXPECT_TRUE(std::ranges::any_of(offers, [&](const auto& offer) { return offer.requested[0] == spare; }));

  const auto known = [&] { return Get("GET", "friends/followers/me", {}, ada.Session()); };
  EXPECT_TRUE(known().empty());
  post("friends", TradingBoard::LookForFriends, 0);
  wait();
  ASSERT_EQ(known().size(), 1u);
  Get("DELETE", "friends/follower/" + known()[0]["follower"].get<std::string>(), {}, ada.Session());
  wait();
  EXPECT_TRUE(known().empty()) << "who declines isn't asked by the next one";
  now -= 30LL * 24 * 3600'000;  // it was that far ahead
  ada.Return();
  post("again", TradingBoard::LookForFriends, 0);
  wait();
  EXPECT_EQ(known().size(), 1u);
}

TEST_F(TradesTest, WhatTheOperatorsPlayersHaveFoundLeavesTheBoard) {
  host.Tick();
  const Json posts = ada.Read("basecamp/general");
  const auto isWish = [](const Json& post) { return post["message"] == TradingBoard::Wish; };
  const auto wish = std::find_if(posts.begin(), posts.end(), isWish);
  ASSERT_NE(wish, posts.end());
  const std::string trader = (*wish)["custId"];
  const int card = (*wish)["data"]["cmid"];
  const int had = Owned(ada, card).count;
  host.Change([&] { host.ownership.ChangeCards(ada.customer, card, {.count = 1}, now); });
  const auto given = std::ranges::find_if(host.catalogue->Cards(), [&](const auto& one) {
    return one->tier == 0 && host.ownership.Cards(trader, one->id).count > 0;
  });
  ASSERT_EQ(Offer(ada, trader, {card}, {(*given)->id}).status, 200);
  now += 5000;
  host.Tick();
  EXPECT_EQ(Owned(ada, card).count, had);
  EXPECT_EQ(ada.Read("basecamp/general/" + wish.key()), nullptr);

  const auto next = std::find_if(std::next(wish), posts.end(), isWish);
  ASSERT_NE(next, posts.end());
  host.Change([&] {  // somebody has accepted their own offer
    host.ownership.ChangeCards((*next)["custId"], (*next)["data"]["cmid"], {.count = 1}, now);
  });
  now += 1000;
  host.Tick();
  EXPECT_EQ(ada.Read("basecamp/general/" + next.key()), nullptr);
}

TEST(Trades, AnAnswerLostWithTheOperatorIsGivenAgain) {
  const TemporaryFolder folder;
  std::string trade;
  Headers bobs;
  std::string ada, bob;
  int card = 0, other = 0;
  {
    TestOperator test(folder.path);
    const TestPlayer first(test), second = TestPlayer::Named(test, "bob");
    ada = first.customer;
    bob = second.customer;
    for (const auto& each : test.host.catalogue->Cards())
      if (test.host.ownership.Cards(ada, each->id).count == 3) (card ? other : card) = each->id;
    test.host.Change([&] {
      test.host.customers.GainXp(bob, 1'000'000, test.now);
      test.host.standings.Count(bob, Channel::League, false, 1000, test.now);
      trade = test.host.trades.Offer({ada, bob, {card}, {other}}, "", test.now);
    });
    bobs = second.Session();
    bobs["requestId"] = "accept-1";
    test.Get("POST", "trades/listings/direct/" + trade + "/accept", {{"messageId", 0}}, bobs);
  }
  // The game never heard of it, and asks the next operator.
  TestOperator test(folder.path);
  test.Get("POST", "trades/listings/direct/" + trade + "/accept", {{"messageId", 0}}, bobs);
  const auto copies = [&](const std::string& player, int id) {
    return test.host.ownership.Cards(player, id).count;
  };
  EXPECT_EQ(copies(ada, card), 2);
  EXPECT_EQ(copies(bob, card), 4);
  EXPECT_EQ(copies(ada, other), 4);
  EXPECT_EQ(copies(bob, other), 2);
  EXPECT_EQ(test.host.customers.Balance(bob, "3000"), 4);
}

}  // namespace
