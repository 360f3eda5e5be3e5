#include <benchmark/benchmark.h>

#include "account/Customer.h"
#include "app/AppStaticData.h"
#include "benchmarks/PlayedGame.h"
#include "engine/ui/ListView.h"

namespace {

constexpr int friendCount = 1000, offerCount = 100;

// One who has played for years: a thousand friends, a hundred offers, and alerts of them.
struct PopularPlayer : TimedGame {
  PopularPlayer() {
    Load("HomeScreen");
    Play("waitfor matchButton 30\nwait 2");
    host.Change([&] { Befriend(Customer::Instance()->custId); });
    for (int i = 0; i < 120; ++i) Frame();
  }
  void Befriend(const std::string& player) {
    const auto& cards = host.catalogue->Cards();
    const int64_t now = world.clock.UtcNow(), tomorrow = now + 86'400'000;
    for (int i = 0; i < friendCount; ++i) {
      const std::string uid = fmt::format("friend{}", i);
      host.store.Run("INSERT INTO customer (uid, nickname, created, seen) VALUES (?, ?, ?, ?)", uid, uid, now,
                     now - i * 60'000);
      const std::string id = std::to_string(host.store.LastId());
      host.store.Run("INSERT INTO follow VALUES (?1, ?2, ?3), (?2, ?1, ?3)", player, id, now);
      if (i >= offerCount) continue;
      const auto card = [&](int next) {
        return fmt::format("[{}]", cards[static_cast<size_t>(i + next) % cards.size()]->id);
      };
      host.store.Run(
          "INSERT INTO trade (creator, recipient, given, requested, made, ends) VALUES (?, ?, ?, ?, ?, ?)",
          id, player, card(0), card(1), now, tomorrow);
      host.alerts.Send(
          player,
          {.type = Alerts::TradeOffered, .sender = id, .listing = std::to_string(host.store.LastId())}, now);
    }
  }
};

// Opens it, and throws its list as fast as a finger can.
void LongList(benchmark::State& state, const char* scene, int tab) {
  for (auto _ : state) {
    PopularPlayer game;
    AppStaticData::Get().sceneTab = tab;
    game.world.scenes.Load(scene);
    game.Play("wait 3", [&] { game.TimedFrame(); });
    const auto lists = game.world.FindAll<ListView>();
    ListView* longest = *std::ranges::max_element(lists, {}, &ListView::ListLength);
    state.counters["opening_ms"] = *std::ranges::max_element(game.frames);
    for (int i = 0; i < 600; ++i) {
      longest->SetListPosition(longest->ListPosition() + 200);
      game.TimedFrame();
    }
    game.Report(state);
  }
}
BENCHMARK_CAPTURE(LongList, friends, "FriendsScene", -1)
    ->UseManualTime()
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(LongList, trades, "TradesScene", 1)
    ->UseManualTime()
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(LongList, alerts, "AlertsScene", -1)
    ->UseManualTime()
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);

}  // namespace
