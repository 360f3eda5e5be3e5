#pragma once
#include <span>

#include "cards/db/TableCache.h"
#include "cards/model/ContentRecords.h"
#include "cards/model/FeedItemData.h"
#include "cards/model/RWCardModel.h"
#include "cards/model/RWCollection.h"
#include "cards/model/TQNonCon.h"
#include "engine/core/Singleton.h"
#include "engine/data/Files.h"

using CardModel = Shared<RWCardModel>;
using CardList = SharedList<RWCardModel>;
using CollectionList = SharedList<RWCollection>;
using NonConList = SharedList<TQNonCon>;

// The card catalogue on the device: cards, albums and collections, cosmetics, news and loading texts. It
// ships with the game, and DatabaseUpdater keeps it current.
//
//   CardModel card = DatabaseManager::GetCardModelWithCode("CLOWNFISH");   // null when there is none
//   CardList strong = DatabaseManager::SelectCards("power > ? ORDER BY power", 50);
//
// Cards, collections and cosmetics are kept in memory. Every thread may read; only the main thread writes.
// Some functions have no caller: what they tell, no screen asks yet.
class DatabaseManager : public Component {
 public:
  static void CreateDBManager();
  static DatabaseManager* Instance() { return instance; }
  ~DatabaseManager() override;

  std::filesystem::path prodDBFile = ProjectRoot() / "assets/database/cards-production.db";
  std::filesystem::path stagingDBFile = ProjectRoot() / "assets/database/cards-staging.db";
  // Opens the player's copy of the environment's file.
  void SetUpDatabase();
  void SetUpDatabase(const std::filesystem::path& shipped, const std::filesystem::path& dataFolder);

  // For queries of one's own. Cards and collections are changed only through the functions below.
  static Database& dbManager();
  static bool isBusy() { return instance && instance->connection->InTransaction(); }
  static int Changes() { return instance->cards.Changes(); }  // how often the catalogue has changed until now

  // --- Cards ---
  static void InsertCards(const std::vector<RWCardModel>& cards);
  static void InsertIfNotExist_CardModel(const RWCardModel& card);
  static void DeleteAllCards();
  static void DeleteCards(const std::vector<int>& ids);
  static void DeleteCards(const CardList& cards);
  static void DeleteCard(const RWCardModel& card);

  static CardModel GetCardModel(int id);
  static CardModel GetCardModelWithCode(const std::string& code);
  // What its back tells may come after a card. Those in memory don't learn it.
  static std::string GetDYKText(int id);
  static void KeepDYKText(int id, const std::string& text);
  static CardList GetAllCards();
  static CardList GetAllCardsInCollection(int collectionId);
  static CardList GetAllCardsInAlbum(const std::string& albumCode);
  static CardList GetAllCardsWithName(const std::string& part);
  static CardList GetAllCardsWithIds(const std::vector<int>& ids);
  static CardList GetAllCardsWithIds(const std::vector<std::string>& ids);
  static CardList GetAllCardsWithCodes(const std::vector<std::string>& codes);
  static CardList GetAllFusionCards();
  static CardList GetAllCardsWithinFamily(const std::string& family);
  static CardModel GetRandomCardModelWithRarity(int rarity, const std::vector<int>& excludedIds = {});
  // Of equal strength, else of one within a fifth, else any.
  static CardModel GetRandomCardModelWithStrengthValue(float strength,
                                                       const std::vector<int>& excludedIds = {});
  // The cards for which a condition over the columns of RWCardModel holds, in its order if it gives one.
  template <class... Values>
  static CardList SelectCards(const std::string& condition, const Values&... values) {
    return CardsInOrder(dbManager().Query<int>("SELECT id FROM RWCardModel WHERE " + condition, values...));
  }

  // --- Albums and collections ---
  static void InsertCollections(bool clearExisting, const std::vector<RWCollection>& collections);
  static void DeleteAllCollections();
  static void DeleteAllCardsAndCollections();

  static Shared<RWCollection> GetCollection(int id);
  static Shared<RWCollection> GetCollectionWithName(const std::string& name);
  static Shared<RWCollection> GetCollectionWithCode(const std::string& code);
  static Shared<RWCollection> GetAlbum(const std::string& code) { return GetCollectionWithCode(code); }
  static CollectionList GetCollections();
  static CollectionList GetCollectionsWithCards();
  static CollectionList GetAlbums();
  static CollectionList GetAlbums2019();
  static CollectionList GetCollectionsForAlbum(int albumId);
  static bool DoesAlbumHaveAnyCards(int albumId);
  static bool DoesCollectionHaveAnyCards(int collectionId);

  // --- Cosmetics ---
  static void InsertNonCons(const std::vector<TQNonCon>& nonCons);

  static NonConList GetAllNonCons();
  static Shared<TQNonCon> GetNonConWithKey(const std::string& key);
  static Shared<TQNonCon> GetNonConWithId(int id);
  static Shared<TQNonCon> GetNonConWithCurrencyId(int currencyId) { return GetNonConWithId(currencyId); }
  static Shared<TQNonCon> GetNonConWithFileKey(const std::string& fileKey);
  static NonConList GetNonConsWithCategory(const std::string& category);
  static NonConList GetNonConsWithType(const std::string& type);
  // Among the keys that the player owns.
  static NonConList GetOwnedNonConsWithCategory(const std::string& category,
                                                std::span<const std::string> owned);
  static NonConList GetOwnedNonCons(const std::string& type, std::span<const std::string> owned);

  // --- News, loading texts and the rest ---
  static void InsertNewsAndVideo(const std::vector<FeedItemData>& items, bool cleanInsert);
  static void DeleteAllFeedItems();
  static void DeleteNewsAndVideo(const std::vector<FeedItemData>& items);
  static void InsertPlayerAssets(const std::vector<TQPlayerAsset>& assets);
  static void InsertLoadingFacts(const std::vector<TQLoadingFact>& facts);
  static void InsertGameTips(const std::vector<TQGameTip>& tips);

  static std::vector<FeedItemData> GetFeedItemData();
  static std::optional<FeedItemData> GetFeedItemWithKey(const std::string& key);
  static std::optional<TQPlayerAsset> GetPlayerAssetWithId(const std::string& id);
  static std::optional<TQLoadingFact> GetLoadingFactWithId(const std::string& text);
  static std::vector<TQLoadingFact> GetLoadingFactsForCategories(const std::vector<int>& categories);
  static int64_t GetMostRecentFactModifiedDate();
  static std::vector<TQGameTip> GetGameTipsForCategory(int category);
  static std::optional<RWEdition> GetEdition(const std::string& key);
  static std::optional<RWTemplate> GetTemplate(const std::string& key);

  // --- Any record ---
  template <class T>
  static void UpdateObject(const T& record) {
    dbManager().Update(record);
    ForgetTables();
  }
  template <class T>
  static void SimpleSave_Object(const T& record) {
    dbManager().Insert(record);
    ForgetTables();
  }
  // Keeps all that `work` writes, or nothing.
  template <class F>
  static void Transaction(F&& work) {
    // Whatever was read in the middle of it may never have been so.
    struct Forgetting {
      ~Forgetting() { ForgetTables(); }
    } afterwards;
    dbManager().Transaction(std::forward<F>(work));
  }

 private:
  static inline DatabaseManager* instance = nullptr;

  std::unique_ptr<Database> connection;
  TableCache<RWCardModel> cards;
  TableCache<RWCollection> collections;
  TableCache<TQNonCon> nonCons;

  static std::shared_ptr<const TableCache<RWCardModel>::Rows> Cards();
  static std::shared_ptr<const TableCache<RWCollection>::Rows> Collections();
  static std::shared_ptr<const TableCache<TQNonCon>::Rows> NonCons();
  static CardList CardsInOrder(const std::vector<int>& ids);
  static void ForgetTables();
};
