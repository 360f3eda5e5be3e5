#include "store/packs/PackExperienceBar.h"

TEST(PackExperienceBar, FollowsTheLevel) {
  PackExperienceBar bar(150, 50, 200);  // a percent is worth 1, the level began at 100
  EXPECT_FLOAT_EQ(bar.Fill(), 0.5f);
  bar.Gain(20);
  EXPECT_FLOAT_EQ(bar.Fill(), 0.7f);
  bar.Gain(500);
  EXPECT_FLOAT_EQ(bar.Fill(), 1);
  EXPECT_EQ(bar.Total(), 670);

  EXPECT_FLOAT_EQ(PackExperienceBar(0, 0, 0).Fill(), 0);  // a profile that hasn't arrived
  PackExperienceBar full(100, 100, 100);
  full.Gain(5);
  EXPECT_FLOAT_EQ(full.Fill(), 1);
}
