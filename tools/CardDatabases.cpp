// Fills the card databases that ship with the game from the catalogue's content, or says what is wrong with
// it. They hold what a first, full sync would bring, and so the next sync goes on from there.
//
//   card-databases operator/content assets/database
#include <cstdio>

#include "cards/model/ContentRecords.h"
#include "cards/model/FeedItemData.h"
#include "cards/model/RWCardModel.h"
#include "cards/model/RWCollection.h"
#include "cards/model/TQNonCon.h"
#include "engine/data/Files.h"
#include "engine/data/Sql.h"
#include "operator/Store.h"
#include "operator/catalogue/Publication.h"

namespace {

constexpr const char* language = "en_GB";

// Calls `read` for each entry of each page that `fetch` answers.
template <class Fetch, class Read>
void ReadPages(const Fetch& fetch, const char* listName, const Read& read) {
  for (int64_t after = 0;;) {
    const Json page = fetch(after);
    if (page.at(listName).empty()) return;
    after = page.at("maxTimestamp");
    for (const auto& [key, value] : page.at(listName).items()) read(std::stoi(key), value);
  }
}

void Fill(Database& database, const Catalogue& catalogue, const Publication& publication) {
  ReadPages([&](int64_t after) { return publication.Cards(after, language); }, "cardModels",
            [&](int id, const Json& array) {
              RWCardModel card = RWCardModel::FromSyncArray(id, array, publication.Edition());
              card.dyk = catalogue.Fact(*catalogue.FindCard(id), language);
              if (card.status == RWCardModel::publishedStatus) database.Insert(card);
            });
  ReadPages([&](int64_t after) { return publication.Collections(after, language); }, "collections",
            [&](int id, const Json& array) {
              database.Insert(RWCollection::FromSyncArray(id, array, publication.Edition()));
            });
  const Json cosmetics = publication.Cosmetics(0, language);
  for (const auto& [key, value] : cosmetics.at("noncon").items()) {
    auto cosmetic = FromJson<TQNonCon>(value);
    cosmetic.key = key;
    cosmetic.modified = publication.Edition();
    database.Insert(cosmetic);
  }
  for (const ContentFact& fact : catalogue.Facts()) {
    const auto album =
        database.Scalar<std::string>("SELECT id FROM RWCollection WHERE code = ?", fact.category);
    database.Insert(TQLoadingFact{fact.text, album, publication.Edition()});
  }
  for (const ContentTip& tip : catalogue.Tips())
    database.Insert(TQGameTip{tip.text, tip.category, tip.title});
}

void Write(const std::filesystem::path& file, const Catalogue& catalogue, const Publication& publication) {
  const std::filesystem::path draft = file.string() + ".new";
  std::filesystem::remove(draft);
  {
    Database database(draft);
    database.Transaction([&] {
      database.CreateTable<RWCardModel>();
      database.CreateTable<RWCollection>();
      database.CreateTable<TQNonCon>();
      database.CreateTable<FeedItemData>();
      database.CreateTable<TQLoadingFact>();
      database.CreateTable<TQGameTip>();
      database.CreateTable<TQPlayerAsset>();
      database.CreateTable<RWEdition>();
      database.CreateTable<RWTemplate>();
      Fill(database, catalogue, publication);
    });
    // One file, and nothing beside it, whoever looks into it.
    database.Scalar<std::string>("PRAGMA journal_mode = DELETE");
  }
  // A player's copy is made anew when the shipped file is newer, so one that says the same stays.
  if (std::filesystem::exists(file) && ReadFile(file) == ReadFile(draft)) {
    std::filesystem::remove(draft);
  } else {
    std::filesystem::rename(draft, file);
  }
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 3) {
    std::fprintf(stderr, "usage: card-databases CONTENT-FOLDER DATABASE-FOLDER\n");
    return 2;
  }
  try {
    const auto catalogue = Catalogue::Shared(arguments[1]);
    Store store("");
    const Publication publication(store, catalogue);
    const std::filesystem::path folder = arguments[2];
    std::filesystem::create_directories(folder);
    for (const char* name : {"cards-production.db", "cards-staging.db"})
      Write(folder / name, *catalogue, publication);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
