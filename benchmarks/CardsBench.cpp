#include <benchmark/benchmark.h>
#include <stdlib.h>

#include "cards/db/DatabaseUpdater.h"
#include "cards/ownership/CardManager.h"
#include "operator/Operator.h"
#include "services/Services.h"

namespace {

constexpr int cardCount = 10'000, cardsOnPage = 100;

struct Folder {
  std::string path = "/tmp/cards-bench-XXXXXX";
  Folder() { path = mkdtemp(path.data()); }
  ~Folder() { std::filesystem::remove_all(path); }
};

// The game with a catalogue 28 times its size.
struct BigCatalogue {
  Folder folder;
  Operator host{{.now = [] { return int64_t{1'700'000'000'000}; }}};
  World world;
  std::vector<std::string> pages;
  CardSummaries owned;

  BigCatalogue() {
    Services::Open(world, {.data = folder.path, .host = &host});
    DatabaseManager::CreateDBManager();
    const auto& cards = host.catalogue->Cards();
    for (int first = 0; first < cardCount; first += cardsOnPage) {
      Json list = Json::object();
      for (int id = first + 1; id <= first + cardsOnPage; ++id) {
        Json card = host.catalogue->Record(*cards[id % cards.size()], "en_GB");
        card[8]["code"] = "CARD" + std::to_string(id);
        list[std::to_string(id)] = std::move(card);
        owned.cardSummary[id] = {.cmid = id, .count = id % 7, .received = id * 7919 % cardCount};
      }
      pages.push_back(JsonText({{"maxTimestamp", first + 1}, {"cardModels", std::move(list)}}));
    }
    FullSync();
  }
  void FullSync() const {
    CardModelDataRequest request;
    for (const std::string& page : pages) request.ReadPage(ParseJson(page));
    request.complete = true;
    DatabaseUpdater::Store(request, true);
  }
};

void ParseAndInsertAlone(benchmark::State& state) {
  const BigCatalogue big;
  Database& database = DatabaseManager::dbManager();
  for (auto _ : state) {
    database.Transaction([&] {
      database.Execute("DELETE FROM RWCardModel");
      for (const std::string& text : big.pages) {
        const Json page = ParseJson(text);
        for (const auto& [id, card] : page["cardModels"].items())
          database.Insert(RWCardModel::FromSyncArray(std::stoi(id), card, 1));
      }
    });
  }
}
BENCHMARK(ParseAndInsertAlone)->Unit(benchmark::kMillisecond);

void FullSync(benchmark::State& state) {
  const BigCatalogue big;
  for (auto _ : state) big.FullSync();
}
BENCHMARK(FullSync)->Unit(benchmark::kMillisecond);

constexpr const char* condition = "power > ? AND energy < ?";

void BareQuery(benchmark::State& state) {
  const BigCatalogue big;
  for (auto _ : state) {
    benchmark::DoNotOptimize(DatabaseManager::dbManager().Query<RWCardModel>(
        std::string("SELECT * FROM RWCardModel WHERE ") + condition, 5, 9));
  }
}
BENCHMARK(BareQuery)->Unit(benchmark::kMillisecond);

void SortedFilteredList(benchmark::State& state) {
  const auto sort = static_cast<CardManager::SortCondition>(state.range(0));
  const bool afterSync = state.range(1) != 0;
  const BigCatalogue big;
  for (auto _ : state) {
    if (afterSync) DatabaseManager::Transaction([] {});
    benchmark::DoNotOptimize(
        CardManager::SortBy(DatabaseManager::SelectCards(condition, 5, 9), sort, big.owned));
  }
}
BENCHMARK(SortedFilteredList)
    ->ArgNames({"sort", "afterSync"})
    ->ArgsProduct({{static_cast<int>(CardManager::SortCondition::NAME),
                    static_cast<int>(CardManager::SortCondition::RECEIVED)},
                   {0, 1}})
    ->Unit(benchmark::kMillisecond);

void CardLookup(benchmark::State& state) {
  const BigCatalogue big;
  int id = 0;
  for (auto _ : state) benchmark::DoNotOptimize(DatabaseManager::GetCardModel(id = id % cardCount + 1));
}
BENCHMARK(CardLookup);

}  // namespace
