/*
 * Measures the card collection with 10,000 cards: how it opens, how it scrolls and how much memory
 * scrolling takes. The fixture starts the game, then fills the database with copies of the real
 * cards before a benchmark opens the collection.
 */
#include <benchmark/benchmark.h>

#include <fstream>

#include "benchmarks/PlayedGame.h"
#include "cards/db/DatabaseManager.h"
#include "cards/lists/CardCollectionViewController.h"
#include "engine/draw/Pictures.h"

namespace {

constexpr int cardCount = 10'000;

// Linux gives the sizes in pages, the second being what is resident in memory. With pages of 4096
// bytes, 250 of them make 1.024 MB.
double Megabytes() {
  size_t all = 0, resident = 0;
  std::ifstream("/proc/self/statm") >> all >> resident;
  return static_cast<double>(resident) * 4096 / 1'000'000;
}

// A player at home whose catalogue is 28 times the real one.
struct BigCollection : TimedGame {
  BigCollection() {
    Load("AppLaunchScene");
    Play("waittext \"Play now\" 30\ntap \"Play now\"\nwaitfor HomeScreen 30\nwait 1");
    std::vector<RWCardModel> more;
    const CardList cards = DatabaseManager::GetAllCards();
    // Adds just enough copies to reach 10,000 in all: 350 real cards would get 9,650. The new ids
    // start at 100,000.
    for (int id = 100'000; id < 100'000 + cardCount - static_cast<int>(cards.size()); ++id) {
      RWCardModel card = *cards[static_cast<size_t>(id) % cards.size()];
      card.id = card.ccid = id;
      card.code += std::to_string(id);
      more.push_back(std::move(card));
    }
    DatabaseManager::InsertCards(more);
  }
};

void OpenCollection(benchmark::State& state) {
  for (auto _ : state) {
    BigCollection game;
    for (int i = 0; i < 60; ++i) game.Frame();
    game.Play("tap collectionButton\nwaitfor topTabBar\nwait 2\ntap All\nwait 2", [&] { game.TimedFrame(); });
    game.Report(state);
  }
}
BENCHMARK(OpenCollection)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

// As fast as a finger can throw it, from one end to the other.
void FlingCollection(benchmark::State& state) {
  for (auto _ : state) {
    BigCollection game;
    game.Play("tap collectionButton\nwaitfor topTabBar\ntap All\nwait 3");
    auto* list = game.world.Find<CardCollectionViewController>()->object().GetInChildren<ListView>();
    const auto fling = [&](int count) {
      for (int i = 0; i < count; ++i) {
        list->SetListPosition(list->ListPosition() + 200);
        game.TimedFrame();
      }
    };
    fling(600);
    // The warm-up frames are dropped from the report.
    game.frames.clear();
    // Three equal stretches of 1,300 frames show whether memory levels off or keeps growing. A
    // counter can be negative when memory was given back.
    for (const char* part : {"grown_1_MB", "grown_2_MB", "grown_3_MB"}) {
      const double before = Megabytes();
      fling(1300);
      state.counters[part] = Megabytes() - before;
    }
    game.Report(state);
    // When SHOTS names a folder, the last picture is saved there; when it is unset, nothing is
    // written.
    if (const char* folder = std::getenv("SHOTS"))
      SavePng(std::string(folder) + "/fling.png", game.painter.Seen());
  }
}
BENCHMARK(FlingCollection)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
