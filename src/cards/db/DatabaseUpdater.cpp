#include "cards/db/DatabaseUpdater.h"

#include "app/AnalyticsManager.h"
#include "app/AppStaticData.h"
#include "app/LoadingBar.h"
#include "app/LocalisationManager.h"
#include "app/Localised.h"
#include "cards/db/DatabaseManager.h"
#include "engine/data/Log.h"
#include "services/Services.h"

namespace {

// The language of the texts. It stands in the database itself, for a newer shipped file is English again.
constexpr const char* catalogueLanguage = "catalogue_language";

int64_t NewestOf(const std::string& table) {
  return DatabaseManager::dbManager().Scalar<int64_t>("SELECT max(modified) FROM " + table);
}

// Remembers how far the pages reached when the newest of them only withdrew cards.
void MoveWatermark(int64_t reached) {
  DatabaseManager::dbManager().Execute(
      "UPDATE RWCardModel SET modified = ? WHERE modified < ? AND id = "
      "(SELECT id FROM RWCardModel ORDER BY modified DESC LIMIT 1)",
      reached, reached);
}

}  // namespace

void DatabaseUpdater::FetchCardModels(std::function<void(bool)> done, bool full) {
  fullFetch = full;
  DatabaseManager::Instance()->StartRoutine(RunAndTell(*this, std::move(done)));
}

Routine DatabaseUpdater::RunAndTell(DatabaseUpdater updater, std::function<void(bool)> done) {
  co_await Run(std::move(updater));
  if (done) done(true);
}

Routine DatabaseUpdater::Run() { return Run(*this); }

Routine DatabaseUpdater::Run(DatabaseUpdater updater) {
  const std::string language = LocalisationManager::Get().languageKey;
  bool whole = false;
  try {
    const auto stored = DatabaseManager::GetTemplate(catalogueLanguage);
    if ((stored ? stored->data : "en_GB") != language) updater.fullFetch = true;
    // Until all has arrived there may be texts in two languages, and every run fetches everything again.
    if (updater.fullFetch) DatabaseManager::dbManager().Upsert(RWTemplate{catalogueLanguage, ""});
    co_await FetchAll(updater, language, whole);
    if (updater.fullFetch && whole)
      DatabaseManager::dbManager().Upsert(RWTemplate{catalogueLanguage, language});
  } catch (const DataError& error) {  // such as a full disk
    LogError("The catalogue couldn't be stored: {}", error.what());
  }
  if (updater.fullFetch && !whole) AppStaticData::Get().hasNewPlayerChangedLanguage = true;
  Services::Current().preferences.Delete("database_timestamp");
}

// All of it in one language. Once the player has chosen another, another run fetches that.
Routine DatabaseUpdater::FetchAll(const DatabaseUpdater& updater, const std::string& language, bool& whole) {
  const auto isOutdated = [&] { return LocalisationManager::Get().languageKey != language; };
  // Asked for at once, stored in order.
  const auto newestOf = [&](const char* table) { return updater.fullFetch ? 0 : NewestOf(table); };
  CardModelDataRequest cards;
  cards.language = language;
  cards.currentTimestamp = newestOf("RWCardModel");
  cards.Ask();
  CollectionDataRequest collections;
  collections.language = language;
  collections.currentTimestamp = newestOf("RWCollection");
  collections.Ask();
  const Sent<NonConRequest> cosmetics = Send<NonConRequest>(newestOf("TQNonCon"), language);

  co_await cards.FetchPages();
  AnalyticsManager::PlayerLoadingStep("parse_card_models");
  updater.SetLoadingPercentage(0.25f, "Clustering Galaxies");
  if (isOutdated()) co_return;
  Store(cards, updater.fullFetch);

  co_await collections.FetchPages();
  updater.SetLoadingPercentage(0.35f, "Accreting Solar Nebula");
  if (isOutdated()) co_return;
  Store(collections, updater.fullFetch);

  const auto nonCons = co_await cosmetics;
  if (isOutdated()) co_return;
  DatabaseManager::InsertNonCons(nonCons->answer);
  whole = cards.complete && collections.complete && nonCons->succeeded;
}

void DatabaseUpdater::Store(const CardModelDataRequest& cards, bool fullFetch) {
  if (cards.cardModels.empty() && cards.cmidsToDelete.empty()) return;
  DatabaseManager::Transaction([&] {
    if (fullFetch && cards.complete && !cards.cardModels.empty()) DatabaseManager::DeleteAllCards();
    for (const auto& [id, card] : cards.cardModels) DatabaseManager::dbManager().Upsert(card);
    if (!cards.cmidsToDelete.empty()) DatabaseManager::DeleteCards(cards.cmidsToDelete);
    MoveWatermark(cards.currentTimestamp);
  });
}

void DatabaseUpdater::Store(const CollectionDataRequest& collections, bool fullFetch) {
  if (collections.collections.empty()) return;
  DatabaseManager::Transaction([&] {
    if (fullFetch && collections.complete) DatabaseManager::DeleteAllCollections();
    for (const auto& [id, collection] : collections.collections)
      DatabaseManager::dbManager().Upsert(collection);
  });
}

void DatabaseUpdater::SetLoadingPercentage(float fraction, const std::string& text) const {
  if (loadingBar) loadingBar->UpdateLoadingBar(fraction, Localised::Of(text));
}
