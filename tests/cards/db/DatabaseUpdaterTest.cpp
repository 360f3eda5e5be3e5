#include "cards/db/DatabaseUpdater.h"

#include "app/LocalisationManager.h"
#include "cards/CardWorld.h"

namespace {

int64_t Newest() {
  return DatabaseManager::dbManager().Scalar<int64_t>("SELECT max(modified) FROM RWCardModel");
}

void Sync(CardWorld& test, bool full = false) {
  bool done = false;
  DatabaseUpdater().FetchCardModels([&](bool) { done = true; }, full);
  test.WaitUntil([&] { return done; });
}

Json CardArray(const std::string& name, int status = 2) {
  return {name, 1, status, 1, nullptr, nullptr, nullptr, 1, {{"code", name}}, "", ""};
}
Json Page(int64_t maxTimestamp, const Json& cards) {
  return {{"maxTimestamp", maxTimestamp}, {"cardModels", cards}};
}

}  // namespace

TEST(DatabaseUpdater, StoresWhatPagesBring) {
  CardWorld test;
  DatabaseManager::DeleteAllCards();
  CardModelDataRequest first;
  first.currentTimestamp = 400;
  first.ReadPage(Page(500, {{"1", CardArray("One")}, {"2", CardArray("Two")}}));
  EXPECT_FALSE(first.complete);
  first.ReadPage(Page(600, {{"2", CardArray("Two", 1)}, {"3", CardArray("Three")}}));
  // A page that makes no sense leaves nothing of itself.
  EXPECT_THROW(first.ReadPage(Page(900, {{"4", CardArray("Four")}, {"5", "?"}})), DataError);
  EXPECT_EQ(first.currentTimestamp, 600);
  DatabaseUpdater::Store(first, false);
  EXPECT_EQ(DatabaseManager::GetAllCards().size(), 2);
  EXPECT_EQ(Newest(), 600);

  // Only withdrawals, of the newest card at that: the next run starts after them all the same.
  CardModelDataRequest second;
  second.currentTimestamp = 600;
  second.ReadPage(Page(700, {{"3", CardArray("Three", 1)}}));
  second.ReadPage(Page(700, Json::object()));
  EXPECT_TRUE(second.complete);
  DatabaseUpdater::Store(second, false);
  EXPECT_EQ(DatabaseManager::GetAllCards().size(), 1);
  EXPECT_EQ(Newest(), 700);
}

TEST(DatabaseUpdater, AFullRunReplacesAllOrNothing) {
  CardWorld test;
  test.SignIn();
  const size_t shipped = DatabaseManager::GetAllCards().size();
  DatabaseManager::InsertCards({TestCard(999'999)});

  // The second page never arrives.
  test.services->network->faults.only = "modifiedAfter/1";
  test.services->network->faults.answer = "<html>";
  Sync(test, true);
  EXPECT_EQ(DatabaseManager::GetAllCards().size(), shipped + 1);
  EXPECT_TRUE(AppStaticData::Get().hasNewPlayerChangedLanguage);

  test.services->network->faults = {};
  Sync(test, true);
  EXPECT_EQ(DatabaseManager::GetAllCards().size(), shipped);
  EXPECT_EQ(DatabaseManager::GetAlbums().size(), 9);
}

// Also when the game was closed in between.
TEST(DatabaseUpdater, FetchesAllTextsAnewInAnotherLanguage) {
  CardWorld test;
  test.SignIn();
  for (const auto& [language, isNew] : {std::pair("en_GB", false), {"de_DE", true}, {"de_DE", false}}) {
    LocalisationManager::Get().SetLanguage(language);
    DatabaseManager::InsertCards({TestCard(999'999)});
    Sync(test);
    EXPECT_EQ(DatabaseManager::GetCardModelWithCode("C999999") == nullptr, isNew) << language;
  }
}

TEST(DatabaseUpdater, AHalfChangedLanguageIsFinishedAtTheNextStart) {
  CardWorld test;
  test.SignIn();
  LocalisationManager::Get().SetLanguage("de_DE");
  test.services->network->faults = {.answer = "<html>", .only = "album/collections"};
  Sync(test);
  test.services->network->faults = {};
  Sync(test);
  EXPECT_EQ(DatabaseManager::GetCollectionWithCode("REEF")->name, "Korallenriff");
}

TEST(DatabaseUpdater, AnOlderLanguageComesTooLate) {
  CardWorld test;
  test.SignIn();
  bool done = false;
  test.services->network->faults.delay = 2;
  DatabaseUpdater().FetchCardModels([&](bool) { done = true; }, true);
  test.Wait(0.5);
  test.services->network->faults = {};
  LocalisationManager::Get().SetLanguage("de_DE");
  Sync(test, true);
  ASSERT_FALSE(done);
  test.WaitUntil([&] { return done; });
  EXPECT_EQ(DatabaseManager::GetCardModelWithCode("CLOWNFISH")->name, "Clownfisch");
  EXPECT_EQ(DatabaseManager::GetCollectionWithCode("REEF")->name, "Korallenriff");
}

// There and back again while the pages come.
TEST(DatabaseUpdater, AllPagesAreInOneLanguage) {
  CardWorld test;
  test.SignIn();
  bool done = false;
  test.services->network->faults.delay = 2;
  DatabaseUpdater().FetchCardModels([&](bool) { done = true; }, true);
  LocalisationManager::Get().SetLanguage("de_DE");
  test.Wait(3);
  LocalisationManager::Get().SetLanguage("en_GB");
  test.WaitUntil([&] { return done; });
  EXPECT_EQ(DatabaseManager::GetCardModelWithCode("CLOWNFISH")->name, "Clownfish");
  EXPECT_EQ(DatabaseManager::GetCollectionWithCode("REEF")->name, "Coral Reef");
}

TEST(DatabaseUpdater, EndsEvenWhenNothingCanBeStored) {
  CardWorld test;
  test.SignIn();
  DatabaseManager::dbManager().Execute("DROP TABLE RWCollection");
  Sync(test, true);
  EXPECT_TRUE(AppStaticData::Get().hasNewPlayerChangedLanguage);
}

TEST(DatabaseUpdater, ADidYouKnowTextStaysWithItsCardUnlessTheLanguageChanges) {
  CardWorld test;
  test.SignIn();
  const CardModel card = DatabaseManager::GetCardModelWithCode("CLOWNFISH");
  const std::string shipped = DatabaseManager::GetDYKText(card->id);
  for (const char* language : {"en_GB", "de_DE"}) {
    DatabaseManager::InsertCards({TestCard(card->id)});  // as after a change
    const auto sent = Send<CardModelDYKRequest>(*card);
    LocalisationManager::Get().SetLanguage(language);
    test.WaitUntil([&] { return sent.Ready(); });
    EXPECT_EQ(sent.Value()->answer, shipped);
    EXPECT_EQ(DatabaseManager::GetDYKText(card->id), language == std::string("en_GB") ? shipped : "");
  }
}
