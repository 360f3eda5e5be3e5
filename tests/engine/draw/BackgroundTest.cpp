#include "engine/draw/Background.h"

#include <gtest/gtest.h>

TEST(Background, GivesBackWhatWorkMakesOrThrows) {
  std::vector<std::future<std::string>> results;
  for (int i = 0; i < 200; ++i)
    results.push_back(Background::Begin([i, copy = std::to_string(i)] {
      if (i == 100) throw std::runtime_error("no such picture");
      return copy;
    }));
  for (int i = 0; i < 200; ++i) {
    if (i == 100) {
      EXPECT_THROW(results[i].get(), std::runtime_error);
    } else {
      EXPECT_EQ(results[i].get(), std::to_string(i));
    }
  }
}
