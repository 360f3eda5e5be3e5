#include "battle/engine/live/MatchReferee.h"
#include "tests/battle/engine/LiveDevices.h"

// Whole live matches, on days on which nobody would want to play. With the tests run a few dozen of each
// kind; thousands with
//   MATCHES=5000 ./test --gtest_filter='*Simulated*'
// and MATCH=17 plays only that one.
namespace {

constexpr double never = std::numeric_limits<double>::infinity();

// Nothing passes either way for a while, and then all at once.
class RoughLine : public MatchRoomsInMemory {
 public:
  double opens = 0;

  explicit RoughLine(RoomsInMemory& shared) : MatchRoomsInMemory(shared), clock(shared.clock) {}
  void Poll() override {
    if (clock.time < opens) return;
    for (const Json& request : std::exchange(underWay, {})) MatchRoomsInMemory::Send(request);
    MatchRoomsInMemory::Poll();
  }
  bool IsHeard() const override { return underWay.empty(); }

 private:
  void Send(const Json& request) override { underWay.push_back(request); }
  void Close() override {
    underWay.clear();
    MatchRoomsInMemory::Close();
  }

  const Clock& clock;
  std::vector<Json> underWay;
};

// What befalls a player: one thing after the other, none of which keeps the line away for 13 seconds.
class Day {
 public:
  std::string story;

  Day(LiveMatch& match, LiveDevice& device, uint64_t seed) : match(match), device(device), random(seed) {}

  void Frame() {
    if (match.clock.time >= noticed) LoseLine();
    if (match.clock.time >= end) Recover();
    if (!device.match || isAway) return;
    device.Frame();
    if (device.match->DragEnabled()) match.Act(*device.match);
    if (end < never) return;
    if (IsOver()) return match.Settle(device);  // reports the result
    if (!device.rooms->Room() || Opens() > match.clock.time) return;
    if (random.Index(30) == 0) return DelayWords(random.Between(0, 2));
    if (match.clock.time >= next) Strike();
  }
  bool IsOver() const { return device.match && device.match->gameOver; }

 private:
  void Strike() {
    constexpr double longest = 12.8, longestUnnoticed = 11;
    const double now = match.clock.time;
    end = now + random.Between(0.2, longest);
    next = never;
    const size_t what = random.Index(4);
    static constexpr const char* names[] = {"cut off", "not heard", "away", "killed"};
    story += fmt::format("{} at {:.1f} until {:.1f}; ", names[what], now, end);
    switch (what) {
      case 0:
        return LoseLine();
      case 1:
        DelayWords(end - now);
        noticed = now + longestUnnoticed;
        return;
      case 2:
        isAway = true;
        return device.link->Pause(true);
      default:
        match.Stop(device);
    }
  }
  void Recover() {
    next = match.clock.time + random.Between(3, 60);
    end = noticed = never;
    device.rooms->offline = false;
    if (!device.match) match.StartAgain(device);
    if (std::exchange(isAway, false)) device.link->Pause(false);
  }
  double& Opens() const { return static_cast<RoughLine&>(*device.rooms).opens; }
  void DelayWords(double seconds) const { Opens() = match.clock.time + seconds; }
  void LoseLine() {
    noticed = never;
    device.rooms->offline = true;
    Opens() = 0;
    if (device.rooms->IsConnected()) device.rooms->LoseConnection(DisconnectCause::ConnectionLost);
  }

  LiveMatch& match;
  LiveDevice& device;
  Random random;
  double next = random.Between(0, 40), end = never, noticed = never;
  bool isAway = false;
};

class SimulatedMatches : public testing::TestWithParam<uint64_t> {
 protected:
  const TestCatalogue tricky = TrickyCatalogue(), equal = EqualCards();

  // Each of the eight shares runs on a core of its own.
  void ForEachSeed(const std::function<void(uint64_t seed)>& play) const {
    const char *wanted = std::getenv("MATCHES"), *only = std::getenv("MATCH");
    const uint64_t last = only ? std::stoul(only) : wanted ? std::stoul(wanted) : 48;
    for (uint64_t seed = 1 + GetParam(); seed <= last; seed += 8) {
      if (only && seed != last) continue;
      SCOPED_TRACE(seed);
      play(seed);
      if (HasFatalFailure()) return;
    }
  }
};

TEST_P(SimulatedMatches, AreWonByCardsWhateverTheDay) {
  ForEachSeed([this](uint64_t seed) {
    const auto roughLine = [](RoomsInMemory& shared, bool) { return std::make_unique<RoughLine>(shared); };
    Random random(seed);
    LiveMatch match(seed % 2 ? equal : tricky, seed, roughLine);
    match.rules = AnyRules(random, seed % 2 == 1);
    match.patience = std::vector<size_t>{8, 100, 10'000}[random.Index(3)];
    match.Begin();
    Day hosts(match, match.host, 2 * seed), guests(match, match.guest, 2 * seed + 1);
    const auto story = [&] {
      return fmt::format("\n{:.1f} s\nhost {}\nguest {}", match.clock.time, hosts.story, guests.story);
    };
    for (int frame = 0; frame < 50'000 && !(hosts.IsOver() && guests.IsOver() && match.settled); frame++) {
      match.clock.Advance(0.1);
      match.shared.hall.Expire(match.clock.UtcNow());
      hosts.Frame();
      guests.Frame();
      if (!match.settled) ASSERT_FALSE(MatchJudge(match.Record(), match.clock.UtcNow()).IsOver()) << story();
    }
    ASSERT_TRUE(match.settled && *match.settled) << story();
    const std::string ends = match.host.End() + ", " + match.guest.End();
    ASSERT_NE(ends.find("STANDARD"), ends.npos)
        << ends << story();  // the other one may hear of the end first
    ASSERT_EQ(match.host.outcome->gameWon, **match.settled) << ends << story();
    ASSERT_NE(match.guest.outcome->gameWon, **match.settled) << ends << story();
    for (const LiveDevice* device : {&match.host, &match.guest})
      for (const std::string& error : device->errors)
        ASSERT_TRUE(error.starts_with("gameLog/disconnect")) << error << story();
  });
}

// Changes what an honest device sends, anywhere in it, keeps words back, and says more: lies, and what it
// said before. A cunning one says only what doesn't count as giving up.
class LyingRooms : public MatchRoomsInMemory {
 public:
  std::vector<std::string> deck;  // lies begin with it

  LyingRooms(RoomsInMemory& shared, uint64_t seed)
      : MatchRoomsInMemory(shared),
        shared(shared),
        random(seed),
        isCunning(seed % 2 == 0),
        pause(seed % 3 == 0   ? 2
              : seed % 3 == 1 ? 12
                              : 50) {}

  void Chatter() {
    if (random.Index(pause) > 0) return;
    const Json words =
        random.Index(3) == 0 ? random.Pick(said) : Json{{"do", "properties"}, {"properties", Lie()}};
    if (IsWise(words)) MatchRoomsInMemory::Send(words);
  }

 private:
  void Send(const Json& request) override {
    said.push_back(request);
    if (deck.empty() || request["do"] != "properties" || random.Index(pause) > 0)
      return MatchRoomsInMemory::Send(request);
    Json changed = request;
    Meddle(changed["properties"]);
    if (random.Index(3) > 0) MatchRoomsInMemory::Send(IsWise(changed) ? changed : request);
  }
  bool IsWise(const Json& request) const {
    MatchRecord match = *shared.hall.Record("room");
    if (!isCunning || !match.begun || match.ended || request["do"] != "properties") return true;
    match.Publish(match.Of(Me().userId), request["properties"], shared.clock.UtcNow());
    return !match.ended;
  }
  Json Lie() {
    const std::string turn = PlayerData::TurnKey(random.Int(0, 5), random.Int(0, 3));
    const bool isOver = random.Index(2) == 0;
    const Json lies[] = {{{"turnData", {{turn, {{"cards", Cards()}, {"complete", isOver}}}}}},
                         {{"turnData", {{turn, {{"complete", true}}}}}},
                         {{"roundData", {{PlayerData::RoundKey(random.Int(0, 5)), {{"hostWon", isOver}}}}}},
                         {{"roundOrder", {{{"SEA", -50}}}}},
                         {{"gameState", {{random.Index(50) == 0 ? "timeoutWin" : "gameComplete", true}}}}};
    return random.Pick(lies);
  }
  // Those of the last turn, some of them elsewhere; or all of them anywhere.
  Json Cards() {
    static const std::vector<int> places = {1, 1, 1, 2, 2, 10, 11, 12};
    MatchRecord match = *shared.hall.Record("room");
    const auto& turns = match.Of(Me().userId).said.turnData;
    Json cards = Json::object();
    for (const std::string& code : deck) cards[code] = random.Pick(places);
    if (!turns.empty() && isCunning)
      for (const auto& [code, place] : std::prev(turns.end())->second.cards)
        if (random.Index(10) > 0) cards[code] = place;
    return cards;
  }
  void Meddle(Json& value) {
    static const Json others[] = {nullptr,
                                  true,
                                  -1,
                                  2,
                                  10,
                                  12,
                                  13,
                                  4e18,
                                  -0.5,
                                  "",
                                  "0-1",
                                  "gameComplete",
                                  Json::array(),
                                  Json::object(),
                                  {{"0-0", {{"complete", true}}}},
                                  {1, {2, {3}}},
                                  std::string(5000, 'x'),
                                  INT64_MIN,
                                  UINT64_MAX};
    if (!value.empty() && value.is_structured() && random.Index(5) != 0) {
      auto member = std::next(value.begin(), static_cast<int>(random.Index(value.size())));
      if (random.Index(5) == 0) {
        value.erase(member);
      } else {
        Meddle(*member);
      }
      return;
    }
    value = others[random.Index(std::size(others))];
  }

  RoomsInMemory& shared;
  Random random;
  const bool isCunning;
  const size_t pause;
  std::vector<Json> said;
};

// The other one has bad days, too.
TEST_P(SimulatedMatches, AreNotWonByLies) {
  ForEachSeed([this](uint64_t seed) {
    const bool isHostFoul = seed / 8 % 2 == 0;
    LyingRooms* liar = nullptr;
    const auto line = [&](RoomsInMemory& shared, bool isHost) -> std::unique_ptr<MatchRoomsInMemory> {
      if (isHost != isHostFoul) return std::make_unique<RoughLine>(shared);
      auto rooms = std::make_unique<LyingRooms>(shared, seed);
      liar = rooms.get();
      return rooms;
    };
    LiveMatch match(tricky, seed, line);
    match.patience = seed % 5 == 0 ? 10'000 : 8;
    LiveDevice &foul = isHostFoul ? match.host : match.guest, &fair = isHostFoul ? match.guest : match.host;
    match.Begin();
    liar->deck = foul.playerData->deck;
    Day day(match, fair, seed);

    const auto hasFairLost = [&] {  // most rounds, as that device has seen it
      return std::ranges::count_if(fair.playerData->roundData,
                                   [&](const auto& round) { return round.second.hostWon == isHostFoul; }) > 2;
    };
    fair.hasWon = [&] {
      match.Settle(fair);
      return match.HasWon(fair, fair);
    };
    bool isTooEarly = false;
    for (int frame = 0; frame < 10'000 && !(fair.match && fair.match->gameOver); frame++) {
      match.clock.Advance(0.1);
      match.shared.hall.Expire(match.clock.UtcNow());
      day.Frame();
      foul.Frame();
      if (foul.match->DragEnabled()) match.Act(*foul.match);
      liar->Chatter();
      if (frame % 300 == 299) isTooEarly |= match.HasWon(fair, foul) == false;  // unless it was the last turn
    }
    ASSERT_NE(fair.End(), "") << "an honest player is never held for ever";
    if (hasFairLost()) return;
    ASSERT_FALSE(isTooEarly) << "somebody has won by a claim";
    for (const LiveDevice* first : {&fair, &foul}) ASSERT_EQ(match.HasWon(fair, *first), true) << fair.End();
  });
}

INSTANTIATE_TEST_SUITE_P(All, SimulatedMatches, testing::Range<uint64_t>(0, 8));

}  // namespace
