#include "cards/db/DatabaseManager.h"

#include "app/AppStaticData.h"
#include "services/Services.h"

void DatabaseManager::CreateDBManager() {
  if (instance) return;
  Object& home = World::Current().Root().AddChild("DatabaseManager");
  home.KeepAcrossScenes();
  home.Add<DatabaseManager>().SetUpDatabase();
}

DatabaseManager::~DatabaseManager() {
  if (instance == this) instance = nullptr;
}

void DatabaseManager::SetUpDatabase() {
  const bool production = AppStaticData::Get().environment == "production";
  SetUpDatabase(production ? prodDBFile : stagingDBFile, Services::Current().data);
}

void DatabaseManager::SetUpDatabase(const std::filesystem::path& shipped,
                                    const std::filesystem::path& dataFolder) {
  connection = nullptr;  // the file may be the same
  connection = Database::OpenShipped(shipped, dataFolder);
  instance = this;
  ForgetTables();
}

Database& DatabaseManager::dbManager() {
  assert(instance && "CreateDBManager comes first");
  return *instance->connection;
}

void DatabaseManager::ForgetTables() {
  instance->cards.Forget();
  instance->collections.Forget();
  instance->nonCons.Forget();
}

std::shared_ptr<const TableCache<RWCardModel>::Rows> DatabaseManager::Cards() {
  return instance->cards.Get(dbManager());
}
std::shared_ptr<const TableCache<RWCollection>::Rows> DatabaseManager::Collections() {
  return instance->collections.Get(dbManager());
}
std::shared_ptr<const TableCache<TQNonCon>::Rows> DatabaseManager::NonCons() {
  return instance->nonCons.Get(dbManager());
}

// --- News, loading texts and the rest ---

void DatabaseManager::InsertNewsAndVideo(const std::vector<FeedItemData>& items, bool cleanInsert) {
  if (items.empty()) return;
  dbManager().Transaction([&] {
    if (cleanInsert) DeleteAllFeedItems();
    for (const FeedItemData& item : items) dbManager().Upsert(item);
  });
}

void DatabaseManager::DeleteAllFeedItems() { dbManager().Execute("DELETE FROM FeedItemData"); }

void DatabaseManager::DeleteNewsAndVideo(const std::vector<FeedItemData>& items) {
  dbManager().Transaction([&] {
    for (const FeedItemData& item : items) dbManager().Delete(item);
  });
}

void DatabaseManager::InsertPlayerAssets(const std::vector<TQPlayerAsset>& assets) {
  dbManager().Transaction([&] {
    for (const TQPlayerAsset& asset : assets) dbManager().Upsert(asset);
  });
}

void DatabaseManager::InsertLoadingFacts(const std::vector<TQLoadingFact>& facts) {
  if (facts.empty()) return;
  dbManager().Transaction([&] {
    dbManager().Execute("DELETE FROM TQLoadingFact");
    for (const TQLoadingFact& fact : facts) {
      dbManager().Execute("DELETE FROM TQLoadingFact WHERE text = ?", fact.text);  // told twice
      dbManager().Insert(fact);
    }
  });
}

void DatabaseManager::InsertGameTips(const std::vector<TQGameTip>& tips) {
  if (tips.empty()) return;
  dbManager().Transaction([&] {
    dbManager().Execute("DELETE FROM TQGameTip");
    for (const TQGameTip& tip : tips) dbManager().Insert(tip);
  });
}

std::vector<FeedItemData> DatabaseManager::GetFeedItemData() {
  return dbManager().Query<FeedItemData>("SELECT * FROM FeedItemData");
}
std::optional<FeedItemData> DatabaseManager::GetFeedItemWithKey(const std::string& key) {
  return dbManager().Single<FeedItemData>("SELECT * FROM FeedItemData WHERE key = ?", key);
}
std::optional<TQPlayerAsset> DatabaseManager::GetPlayerAssetWithId(const std::string& id) {
  return dbManager().Single<TQPlayerAsset>("SELECT * FROM TQPlayerAsset WHERE ID = ?", id);
}
std::optional<TQLoadingFact> DatabaseManager::GetLoadingFactWithId(const std::string& text) {
  return dbManager().Single<TQLoadingFact>("SELECT * FROM TQLoadingFact WHERE text = ?", text);
}
std::vector<TQLoadingFact> DatabaseManager::GetLoadingFactsForCategories(const std::vector<int>& categories) {
  std::vector<std::string> texts;
  for (const int category : categories) texts.push_back(std::to_string(category));
  return dbManager().Query<TQLoadingFact>("SELECT * FROM TQLoadingFact WHERE category IN ?", texts);
}
int64_t DatabaseManager::GetMostRecentFactModifiedDate() {
  return dbManager().Scalar<int64_t>("SELECT max(modified) FROM TQLoadingFact");
}
std::vector<TQGameTip> DatabaseManager::GetGameTipsForCategory(int category) {
  return dbManager().Query<TQGameTip>("SELECT * FROM TQGameTip WHERE category = ?", category);
}
std::optional<RWEdition> DatabaseManager::GetEdition(const std::string& key) {
  return dbManager().Single<RWEdition>("SELECT * FROM RWEdition WHERE key = ?", key);
}
std::optional<RWTemplate> DatabaseManager::GetTemplate(const std::string& key) {
  return dbManager().Single<RWTemplate>("SELECT * FROM RWTemplate WHERE key = ?", key);
}
