#include "cards/db/DatabaseManager.h"

#include <gmock/gmock.h>

#include <regex>
#include <thread>

#include "cards/CardWorld.h"
#include "engine/data/Files.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Assets.h"

namespace {
std::vector<int> IdsOf(const CardList& cards) {
  std::vector<int> ids;
  for (const CardModel& card : cards) ids.push_back(card->id);
  return ids;
}
}  // namespace

TEST(DatabaseManager, AnswersFromTheShippedFile) {
  CardWorld test;
  const CardModel card = DatabaseManager::GetCardModelWithCode("CLOWNFISH");
  ASSERT_TRUE(card);
  EXPECT_EQ(DatabaseManager::GetCardModel(card->id), card);
  EXPECT_FALSE(card->dyk.empty());
  EXPECT_EQ(card->comboTrigger->comboComponents, std::vector<std::string>{"SEAANEMONE"});
  EXPECT_FALSE(DatabaseManager::GetCardModel(-1));

  const CollectionList albums = DatabaseManager::GetAlbums();
  ASSERT_EQ(albums.size(), 9);
  EXPECT_EQ(albums.front()->code, "SEA");
  const auto reef = DatabaseManager::GetCollection(card->cid);
  EXPECT_EQ(reef->parent, albums.front()->id);
  EXPECT_EQ(DatabaseManager::GetAllCardsInCollection(reef->id).size(), reef->size);
  EXPECT_TRUE(DatabaseManager::DoesAlbumHaveAnyCards(albums.back()->id));
  EXPECT_EQ(DatabaseManager::GetNonConWithKey("classic_hello")->tauntText, "Hello!");
  EXPECT_FALSE(DatabaseManager::GetLoadingFactsForCategories({1}).empty());
  EXPECT_FALSE(DatabaseManager::GetGameTipsForCategory(1).empty());
}

// The first screen comes before the catalogue, so its layout has the numbers itself.
TEST(DatabaseManager, KnowsTheCardsOfTheFirstScreenAsTheyAreShown) {
  CardWorld test;
  const std::string layout = ReadFile(Assets::Folder() / "scenes/AppLaunchScene.xml");
  const std::regex shown(R"re(picture="(\w+)"[^>]*energy="(\d+)" power="(\d+)")re");
  int cards = 0;
  for (std::sregex_iterator card(layout.begin(), layout.end(), shown), end; card != end; ++card, ++cards) {
    const CardModel model = DatabaseManager::GetCardModelWithCode(ToUpper((*card)[1].str()));
    ASSERT_TRUE(model) << (*card)[1];
    EXPECT_EQ(std::to_string(model->energy), (*card)[2]) << model->code;
    EXPECT_EQ(std::to_string(model->power), (*card)[3]) << model->code;
  }
  EXPECT_EQ(cards, 5);
}

TEST(DatabaseManager, WritesReplaceRowsAndAreSeenAtOnce) {
  CardWorld test;
  DatabaseManager::DeleteAllCards();
  RWCardModel hidden = TestCard(3);
  hidden.status = 1;
  DatabaseManager::InsertCards({TestCard(2, "100% Wool"), TestCard(1, "Wool_Sock"), hidden});
  DatabaseManager::InsertCards({TestCard(2, "100% wool")});
  EXPECT_THAT(IdsOf(DatabaseManager::GetAllCards()), testing::UnorderedElementsAre(1, 2));
  EXPECT_EQ(IdsOf(DatabaseManager::GetAllCardsWithName("WOOL")).size(), 2);
  EXPECT_EQ(IdsOf(DatabaseManager::GetAllCardsWithName("%")), std::vector{2});
  EXPECT_EQ(IdsOf(DatabaseManager::GetAllCardsWithName("_")), std::vector{1});
  EXPECT_EQ(IdsOf(DatabaseManager::SelectCards("id IN ? ORDER BY name DESC", std::vector{1, 2, 3})),
            (std::vector{1, 2}));

  const auto failing = [] {
    DatabaseManager::Transaction([] {
      DatabaseManager::DeleteAllCards();
      EXPECT_TRUE(DatabaseManager::GetAllCards().empty());
      throw DataError("the disk is full");
    });
  };
  EXPECT_THROW(failing(), DataError);
  EXPECT_EQ(DatabaseManager::GetAllCards().size(), 2);
  EXPECT_FALSE(DatabaseManager::isBusy());
}

TEST(DatabaseManager, OtherThreadsSeeOnlyWhatIsKept) {
  CardWorld test;
  DatabaseManager::DeleteAllCards();
  std::thread reader;
  std::atomic<bool> reading = false;
  size_t seen = 99;
  const auto failing = [&] {
    DatabaseManager::Transaction([&] {
      DatabaseManager::InsertCards({TestCard(1)});
      EXPECT_TRUE(DatabaseManager::GetCardModel(1));
      reader = std::thread([&] {
        reading = true;
        seen = DatabaseManager::GetAllCards().size();
      });
      while (!reading) std::this_thread::yield();
      for (int i = 0; i < 10'000; ++i) std::this_thread::yield();  // a reader that didn't wait would be done
      throw DataError("the disk is full");
    });
  };
  EXPECT_THROW(failing(), DataError);
  reader.join();
  EXPECT_EQ(seen, 0);
}

TEST(DatabaseManager, PicksCardsOfLikeStrength) {
  CardWorld test;
  DatabaseManager::DeleteAllCards();
  const auto add = [](int id, float strength, const char* acquireType = "normal") {
    RWCardModel card = TestCard(id);
    card.matchValue = strength;
    card.acquireType = acquireType;
    DatabaseManager::InsertCards({card});
  };
  const auto pick = [](std::vector<int> excluded = {}) {
    const CardModel card = DatabaseManager::GetRandomCardModelWithStrengthValue(10, excluded);
    return card ? card->id : 0;
  };
  add(1, 10, "level");
  EXPECT_EQ(pick(), 0);
  add(2, 13);
  EXPECT_EQ(pick(), 2);
  add(3, 8);
  EXPECT_EQ(pick(), 3);
  add(4, 10);
  EXPECT_EQ(pick(), 4);
  EXPECT_EQ(pick({4, 3}), 2);
}
