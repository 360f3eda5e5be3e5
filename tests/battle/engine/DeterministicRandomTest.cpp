#include "battle/engine/rules/DeterministicRandom.h"

namespace {

TEST(DeterministicHash, IsTheSameEverywhere) {
  EXPECT_EQ(DeterministicHash::GetDeterministicHashCode("abc"), -320589142);
  EXPECT_EQ(DeterministicHash::GetDeterministicHashCode(""), 757602046);
  EXPECT_EQ(DeterministicHash::GetDeterministicHashCode("é🂡x"), -812303982);  // by UTF-16 units
}

TEST(DeterministicRandom, DrawsTheSameEverywhere) {
  const auto draws = [](int seed) {
    DeterministicRandom random(seed);
    std::vector<int> values;
    for (int i = 0; i < 4; i++) values.push_back(random.Next(1000));
    values.push_back(random.Next(-5, 5));
    values.push_back(random.Next(INT32_MIN, INT32_MAX));
    return values;
  };
  EXPECT_EQ(draws(0), (std::vector<int>{726, 817, 768, 558, -3, -1200195959}));
  EXPECT_EQ(draws(-320589142), (std::vector<int>{961, 677, 903, 540, -4, 1286200558}));
  EXPECT_EQ(draws(INT32_MIN), draws(INT32_MAX));
  EXPECT_EQ(DeterministicRandom(7).Next(0), 0);
}

}  // namespace
