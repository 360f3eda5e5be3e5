#include <gmock/gmock.h>

#include "cards/CardWorld.h"
#include "cards/ownership/CardCacheFile.h"
#include "engine/data/Files.h"

using testing::ElementsAre;

namespace {

// [count, locked, protected, trading, fusing, fusion, received, modified]
Json Row(int count, int locked, int isProtected, Json fusion, int64_t received, int64_t modified) {
  return Json::array({count, locked, isProtected, 0, 0, std::move(fusion), received, modified});
}

}  // namespace

TEST(CardSummary, ReadsRowsOfTheBackend) {
  const Json fusion = {{"fuseReady", {{"7", {{"need", "4"}, {"have", 3}}}}}};
  const RWCardSummary card = RWCardSummary::FromArray(5, Row(5, 3, 1, fusion, 1000, 2000));
  EXPECT_EQ(card.count_locked, 2);
  EXPECT_EQ(card.Unlocked(), 3);
  EXPECT_FLOAT_EQ(card.FusionProgress(), 0.75f);
  EXPECT_TRUE(card.IsCardNew(1000 + 86'400'000 - 1));
  EXPECT_FALSE(card.IsCardNew(1000 + 86'400'000));
  EXPECT_THROW(RWCardSummary::FromArray(5, Json::array({1, 2})), DataError);
}

TEST(CardSummary, AnswersByCountAndTime) {
  CardSummaries cards;
  const auto add = [&](int id, int count, int locked, int64_t received) {
    cards.cardSummary[id] = RWCardSummary::FromArray(id, Row(count, locked, 0, {}, received, received));
  };
  add(10, 4, 4, 30);
  add(11, 1, 0, 10);
  add(12, 3, 1, 20);
  add(13, 0, 0, 40);
  add(14, 6, 0, 20);
  EXPECT_THAT(cards.GetOwnedCMIDs(), ElementsAre(11, 12, 10, 14));
  EXPECT_THAT(cards.GetUnownedCMIDs(), ElementsAre(13));
  EXPECT_THAT(cards.GetDateReceivedSortedCMIDs(), ElementsAre(10, 12, 14, 11));
  EXPECT_THAT(cards.GetCMIDsByCount({1, 5}), ElementsAre(11, 14));
  EXPECT_THAT(cards.GetUnlockedDuplicateCMIDs(), ElementsAre(12, 14));
  EXPECT_TRUE(cards.IsCardOwnedButLocked(10));
  EXPECT_EQ(cards.GetDuplicateCount(3), 3);
  EXPECT_EQ(cards.GetDuplicateCount(), 10);
  EXPECT_FALSE(cards.IsCardOwned(99));
}

TEST(CardSummary, ACacheFileIsTrustedOnlyWhole) {
  TemporaryFolder folder;
  const CardCacheFile file(folder.path, "1001", "uid");
  EXPECT_FALSE(file.Read());
  CardCacheFile::Content content{77, {}};
  content.cards[5] = RWCardSummary::FromArray(5, Row(2, 0, 0, {{"note", "a|b"}}, 1, 2));
  file.Write(content);
  const std::string text = ReadFile(folder / "cs_1001");
  EXPECT_EQ(text.find("|77|{\"5\":{\"cmid\":5,\"count\":2,"), 47);
  ASSERT_TRUE(file.Read());
  EXPECT_EQ(file.Read()->watermark, 77);
  EXPECT_EQ(file.Read()->cards.at(5).fusion, content.cards.at(5).fusion);

  EXPECT_FALSE(CardCacheFile(folder.path, "1001", "somebody else").Read());
  std::string edited = text;
  edited.replace(edited.find("\"count\":2"), 9, "\"count\":9");
  for (const std::string& damaged : {edited, text.substr(0, text.size() / 2), std::string("?")}) {
    WriteFile(folder / "cs_1001", damaged);
    EXPECT_FALSE(file.Read());
    EXPECT_FALSE(std::filesystem::exists(folder / "cs_1001"));
  }
}

TEST(CardSummary, AnAnswerGoesToThePlayerWhoAsked) {
  CardWorld test;
  test.SignIn();
  const Ref first = CardSummaryManager::Instance();
  first->cardSummary[1105].count = 1;
  std::optional<bool> told;
  first->UpdateCardSummary([&](bool updated) { told = updated; });
  Customer::Instance()->possessionsChanged();
  test.services->signIn.SignOut();
  test.SignInAsEve();
  test.Enter("eve");
  test.WaitUntil([&] { return told.has_value(); });
  EXPECT_FALSE(*told);
  EXPECT_FALSE(first) << "requests under way keep the cards of a player who has left";
  EXPECT_TRUE(CardSummaryManager::Instance()->cardSummary.empty());
}

TEST(CardSummary, WhatIsSpentIsNoLongerOwnedWhicheverAnswerComesLast) {
  CardWorld test;
  test.Enter("1001");
  const auto cards = CardSummaryManager::Instance();
  const auto answer = [&](int count, int64_t modified) {
    cards->ReadAnswer({{"maxTimestamp", modified}, {"cards", {{"1105", Row(count, 0, 0, {}, 1, modified)}}}});
  };
  answer(1, 5);
  answer(0, 9);
  EXPECT_FALSE(cards->IsCardOwned(1105));
  answer(1, 5);
  EXPECT_FALSE(cards->IsCardOwned(1105));
}

TEST(CardSummary, ACardSeenInAPackIsOwnedUntilTheNextUpdate) {
  CardWorld test;
  test.Enter("1001");
  const auto cards = CardSummaryManager::Instance();
  const auto snapshot = cards->Snapshot();
  cards->SetCardOwnedIfNotAlready(1105);
  EXPECT_TRUE(cards->IsCardOwned(1105));
  EXPECT_THAT(cards->GetNewCardCMIDs(test.world->clock.UtcNow()), ElementsAre(1105));
  EXPECT_FALSE(snapshot->IsCardOwned(1105));
  cards->ReadAnswer({{"maxTimestamp", 9}, {"cards", {{"1105", Row(3, 0, 0, {}, 8, 9)}}}});
  EXPECT_EQ(cards->CardsOwnedForCardModel(1105), 3);
  EXPECT_EQ(cards->modifiedTimestamp, 9);
}
