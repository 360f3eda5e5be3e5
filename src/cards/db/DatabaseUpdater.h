#pragma once
#include <functional>

#include "cards/db/CatalogueRequests.h"
#include "engine/core/Ref.h"

class LoadingBar;

// Brings the card database up to date: cards, then albums and collections, then cosmetics. It fetches what
// changed since the newest row; a full run fetches and replaces everything, for texts in a new language.
//
//   DatabaseUpdater{.loadingBar = bar}.FetchCardModels([this](bool) { ... }, false);
//   co_await DatabaseUpdater{.fullFetch = true}.Run();
struct DatabaseUpdater {
  Ref<LoadingBar> loadingBar;
  bool fullFetch = false;

  // The run goes on when the scene changes. It always ends with `done(true)`: what failed is fetched by the
  // next run, and until then the database is as good as it was.
  void FetchCardModels(std::function<void(bool)> done, bool fullFetch);
  Routine Run();

  // Write what was fetched. After a full run that arrived whole, nothing else stays.
  static void Store(const CardModelDataRequest& cards, bool fullFetch);
  static void Store(const CollectionDataRequest& collections, bool fullFetch);

 private:
  static Routine Run(DatabaseUpdater updater);
  static Routine FetchAll(const DatabaseUpdater& updater, const std::string& language, bool& whole);
  static Routine RunAndTell(DatabaseUpdater updater, std::function<void(bool)> done);
  void SetLoadingPercentage(float fraction, const std::string& text) const;
};
