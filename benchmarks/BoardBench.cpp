/*
 * Measures the trading board with 5,000 posts: how it opens, how it takes in new posts and how it
 * scrolls. The fixture writes the posts to the host's database before the home screen loads, and
 * the benchmarks then go on to the trades scene. Frames run through TimedFrame are the ones meant
 * to count, and Report hands the outcome to the benchmark.
 */
#include <benchmark/benchmark.h>

#include "benchmarks/PlayedGame.h"
#include "engine/ui/ListView.h"
#include "trading/board/PitlaneController.h"

namespace {

constexpr int postCount = 5000;

// A player at home while the trading board is full.
struct BusyBoard : TimedGame {
  BusyBoard() {
    Json posts = Json::object();
    // Five digits with leading zeros make the keys sort as text in the order of their numbers:
    // post00009 comes before post00010.
    for (int i = 0; i < postCount; ++i) posts[fmt::format("post{:05}", i)] = Post(i);
    Write("basecamp/general", posts);
    Load("HomeScreen");
    Play("waitfor matchButton 30\nwait 2");
    for (int i = 0; i < 60; ++i) Frame();
  }
  void Open() {
    world.scenes.Load("TradesScene");
    Play("waittext \"Wants this card\"\nwait 2");
    for (int i = 0; i < 10; ++i) Frame();  // nothing was drawn until now
  }
  void Write(const std::string& path, const Json& value) {
    host.Change([&] { host.database.Write(DataPath(path), value, host.Now()); });
  }
  Json Post(int i) {
    const auto& cards = host.catalogue->Cards();
    // The posts are shared among 48 traders: post 50 belongs to customer 1003, Trader2, as post 2
    // does.
    return {{"custId", std::to_string(1001 + i % 48)},
            {"nickname", fmt::format("Trader{}", i % 48)},
            {"rank", "Rookie"},
            {"message", i % 4 == 0},
            {"time", host.Now() - i * 1000},
            {"data", {{"cmid", cards[static_cast<size_t>(i) % cards.size()]->id}, {"trades", 0}}}};
  }
};

void OpenBoard(benchmark::State& state) {
  for (auto _ : state) {
    BusyBoard game;
    game.world.scenes.Load("TradesScene");
    // Play gets TimedFrame as its callback here, unlike in Open, because opening is the very thing
    // to be measured.
    game.Play("waittext \"Wants this card\"\nwait 2\ntap Offered\nwait 1", [&] { game.TimedFrame(); });
    game.Report(state);
  }
}
BENCHMARK(OpenBoard)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

// Others post while the player looks.
void PostsArrive(benchmark::State& state) {
  for (auto _ : state) {
    BusyBoard game;
    game.Open();
    for (int i = 0; i < 10; ++i) {
      // Numbering goes on at post05000, so a new post never overwrites one of the first 5,000.
      game.Write(fmt::format("basecamp/general/post{:05}", postCount + i), game.Post(i));
      for (int frame = 0; frame < 20; ++frame) game.TimedFrame();
    }
    game.Report(state);
  }
}
BENCHMARK(PostsArrive)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

// As fast as a finger can throw it.
void FlingBoard(benchmark::State& state) {
  for (auto _ : state) {
    BusyBoard game;
    game.Open();
    auto* list = game.world.Find<PitlaneController>()->object().GetInChildren<ListView>();
    const auto fling = [&](int count) {
      for (int i = 0; i < count; ++i) {
        list->SetListPosition(list->ListPosition() + 200);
        game.TimedFrame();
      }
    };
    fling(600);  // until all pictures have come: drawing them is the operator's work
    // Drops the 600 frames of the first fling, so the report rests on the 1,500 that follow.
    game.frames.clear();
    fling(1500);
    game.Report(state);
  }
}
BENCHMARK(FlingBoard)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
