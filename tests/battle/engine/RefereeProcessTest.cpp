#include "battle/engine/live/RefereeProcess.h"

#include <gtest/gtest.h>

#include <csignal>

namespace {

TEST(RefereeProcess, SurvivesWhatAMatchDoesToTheRules) {
  const RefereeProcess referee([](const MatchRecord& match, const std::string& id, Replay& soFar) {
    soFar = Replay::GuestWon;
    if (id == "crash") std::raise(SIGKILL);
    if (id == "fault") throw std::runtime_error("a fault");
    return match.host.said.turnData.at("0-0").cards.at("SUN") == 10 && match.terms.rules == "{}"
               ? Replay::HostWon
               : Replay::Unfinished;
  });
  MatchRecord match{.host = {.customer = "1"}, .guest = {.customer = "2"}};
  match.terms = {.rules = "{}", .decks = {{"1", {"SUN"}}, {"2", {"MOON"}}}};
  match.host.said.turnData["0-0"].cards["SUN"] = 10;
  Replay soFar = Replay::Impossible;
  for (const auto& [id, verdict] : {std::pair("one", Replay::HostWon),
                                    {"crash", Replay::GuestWon},
                                    {"fault", Replay::GuestWon},
                                    {"two", Replay::HostWon}})
    EXPECT_EQ(referee(match, id, soFar), verdict) << id;
}

}  // namespace
