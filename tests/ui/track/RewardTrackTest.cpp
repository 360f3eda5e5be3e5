#include "ui/track/RewardTrack.h"

#include "ui/InterfaceTest.h"

namespace {

TEST(TrackProgressTest, FindsThePlayersPlaceAmongTheRewards) {
  const auto fills = [&](int64_t points) {
    const TrackProgress progress = TrackProgress::Of({100, 300, 600}, points);
    return fmt::format("{}-{}{} {:.2f} {:.2f} {:.2f}", progress.previous, progress.next,
                       progress.atEnd ? "!" : "", progress.FillAfter(100), progress.FillAfter(300),
                       progress.FillAfter(600));
  };
  EXPECT_EQ(fills(50), "0-100 0.00 0.00 0.00");
  EXPECT_EQ(fills(350), "300-600 1.00 0.17 0.00");
  EXPECT_EQ(fills(600), "600-0! 1.00 1.00 1.00");
  EXPECT_EQ(TrackProgress::Of({}, 5).Fill(), 0);
}

TEST_F(InterfaceTest, ATrackOpensAtWhatCanBeClaimed) {
  auto& track = Make<RewardTrack>("Track/RewardTrack");
  track.object().rect.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
  track.object().rect.SetSizeDelta({1080, 700});
  std::vector<std::pair<int, int>> claimed;
  track.claimed.Add(&track, [&](int step, int reward) { claimed.emplace_back(step, reward); });
  std::vector<TrackStep> steps;
  for (int i = 0; i < 20; ++i)
    steps.push_back({.threshold = 100 * i,
                     .rewards = {{.state = i < 9    ? TrackReward::Done
                                           : i == 9 ? TrackReward::Ready
                                                    : TrackReward::Ahead}}});
  track.Show(steps, 950);
  Wait(1);
  auto* list = track.object().GetInChildren<ListView>();
  EXPECT_EQ(list->FirstDataIndex(), 8);
  list->CellAt(9)->object().Find("claimButton")->Get<Button>()->Click();
  EXPECT_EQ(claimed, (std::vector<std::pair<int, int>>{{9, 0}}));
  EXPECT_TRUE(list->CellAt(10)->object().Find("nextLabel")->ActiveSelf()) << "the next goal";
  EXPECT_FALSE(list->CellAt(8)->object().Find("claimButton")->ActiveSelf());
}

}  // namespace
