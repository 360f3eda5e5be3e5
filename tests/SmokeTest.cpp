#include <gtest/gtest.h>
TEST(Build, Runs) { EXPECT_TRUE(true); }
