#include "battle/engine/live/RefereeProcess.h"

#include <gtest/gtest.h>

#include <csignal>

namespace {

TEST(RefereeProcess, SurvivesWhatAMatchDoesToTheRules) {
  const RefereeProcess referee([](const MatchRecord& match, const std::string& id, Replay& soFar) {
    soFar = Replay::GuestWon;
    if (id == "crash") std::raise(SIGKILL);
    if (id == "fault") throw std::runtime_error("a fault");
    return match.host.properties.at("deck") == Json({"SUN"}) && match.terms.rules == "{}"
               ? Replay::HostWon
               : Replay::Unfinished;
  });
  MatchRecord match{.host = {.customer = "1", .properties = {{"deck", {"SUN"}}}}};
  match.terms.rules = "{}";
  Replay soFar = Replay::Impossible;
  for (const auto& [id, verdict] : {std::pair("one", Replay::HostWon),
                                    {"crash", Replay::GuestWon},
                                    {"fault", Replay::GuestWon},
                                    {"two", Replay::HostWon}})
    EXPECT_EQ(referee(match, id, soFar), verdict) << id;
}

}  // namespace
