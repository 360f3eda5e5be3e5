#include "battle/engine/live/MatchReferee.h"

#include "battle/engine/LiveDevices.h"

namespace {

// As the operator's room has kept it.
MatchRecord RecordOf(const LiveMatch& match) {
  MatchRecord record;
  for (const auto& [side, device] : {std::pair(&record.host, &match.host), {&record.guest, &match.guest}}) {
    side->customer = device->playerData->custId;
    side->said = *device->playerData;
    record.terms.decks[side->customer] = device->playerData->deck;
  }
  record.terms.rules = match.host.playerData->rules;
  record.terms.arenas = ToJson(match.host.playerData->roundOrder);
  return record;
}

TEST(MatchReferee, FindsTheWinnerWhateverTheLoserSays) {
  const auto catalogue = std::make_shared<TestCatalogue>(TrickyCatalogue());
  const MatchReferee referee(catalogue);
  for (uint64_t seed = 1; seed <= 60; seed++) {
    SCOPED_TRACE(seed);
    MatchRecord record;
    bool hostWon = false;
    {
      LiveMatch match(*catalogue, seed);
      match.connectionsBreak = seed % 2 == 0;
      match.PlayToTheEnd();
      record = RecordOf(match);
      hostWon = match.host.outcome->gameWon;
    }
    for (auto& [key, round] : (hostWon ? record.guest : record.host).said.roundData) round.hostWon = !hostWon;
    Replay soFar = Replay::Impossible;
    ASSERT_EQ(referee(record, std::to_string(seed), soFar), hostWon ? Replay::HostWon : Replay::GuestWon);
    ASSERT_EQ(soFar, hostWon ? Replay::HostWon : Replay::GuestWon);
  }
}

TEST(MatchReferee, WhoeverBreaksTheRulesHasLost) {
  const auto catalogue = std::make_shared<TestCatalogue>(TestCatalogue::FromContent());
  const MatchReferee referee(catalogue);
  LiveMatch match(*catalogue, 7);
  match.Begin();
  for (int frame = 0; frame < 400 && match.host.playerData->roundData.empty(); frame++) match.Frame();
  const MatchRecord honest = RecordOf(match);
  Replay soFar = Replay::Impossible;
  EXPECT_EQ(referee(honest, "7", soFar), Replay::Unfinished);
  for (const bool byHost : {true, false}) {
    const Replay other = byHost ? Replay::GuestWon : Replay::HostWon;
    MatchRecord foul = honest;
    (byHost ? foul.host : foul.guest).said.roundData["r0"].hostWon =
        !match.host.playerData->roundData.begin()->second.hostWon;
    EXPECT_EQ(referee(foul, "7", soFar), other) << "a round denied";
    foul = honest;
    // Three cards at once that nobody could pay, or that lie deep in the deck.
    CardPositionCodes& cards = (byHost ? foul.host : foul.guest).said.turnData["0-0"].cards;
    int place = firstSlot;
    for (auto& [code, lies] : cards | std::views::reverse) lies = place <= lastSlot ? place++ : 1;
    EXPECT_EQ(referee(foul, "7", soFar), other) << "cards from the bottom of the deck";
  }
}

// A fault in the rules: what a card is worth depends on who looks.
struct FaultyCatalogue : TestCatalogue {
  explicit FaultyCatalogue(const TestCatalogue& sound) : TestCatalogue(sound) {}
  std::shared_ptr<const RWCardModel> GetCardModelWithCode(const std::string& code) const override {
    const auto card = TestCatalogue::GetCardModelWithCode(code);
    const bool isOwn =
        std::ranges::find(GameStaticData::playerData->deck, code) != GameStaticData::playerData->deck.end();
    if (!card || !isOwn) return card;
    const auto dear = std::make_shared<RWCardModel>(*card);
    dear->power += 1000;
    return dear;
  }
};

TEST(MatchReferee, NobodyPaysForAFaultInTheRules) {
  const TestCatalogue sound = TestCatalogue::FromContent();
  LiveMatch match(sound, 7);
  match.Begin();
  for (int frame = 0; frame < 800 && match.host.playerData->roundData.size() < 2; frame++) match.Frame();
  const MatchRecord record = RecordOf(match);
  Replay soFar = Replay::Impossible;
  EXPECT_EQ(MatchReferee(std::make_shared<FaultyCatalogue>(sound))(record, "7", soFar), Replay::Impossible);
}

}  // namespace
