/*
 * Checks which rows Leaderboard::RowsForEveryone returns, and in what order, by flattening them
 * into a string of ranks.
 */
#include "matches/leagues/Leaderboard.h"

#include <gtest/gtest.h>

namespace {

// The ranks of the rows; a row with a title stands in brackets.
std::string RowsFor(int players, int playersRank, size_t shown) {
  std::vector<RWLeaderboardEntry> board;
  for (int rank = 1; rank <= players; ++rank) board.push_back({.customerId = 1000 + rank, .rank = rank});
  std::string text;
  for (const auto& row : Leaderboard::RowsForEveryone(board, std::to_string(1000 + playersRank))) {
    // A limit above the row count, like the 9 below, also proves no extra rows follow.
    if (shown-- == 0) break;
    const std::string rank = std::to_string(row.entry.rank);
    text += (row.title.empty() ? rank : "[" + rank + "]") + " ";
  }
  return text;
}

TEST(LeaderboardTest, ShowsThePlayerAmongNeighboursAboveTheBest) {
  EXPECT_EQ(RowsFor(150, 50, 6), "[48] 49 50 51 [1] 2 ");
  EXPECT_EQ(RowsFor(150, 1, 5), "[1] 2 3 4 [1] ");
  // The four-row window shifts to end at 100; rank 101 gets no window at all.
  EXPECT_EQ(RowsFor(150, 100, 5), "[97] 98 99 100 [1] ");
  EXPECT_EQ(RowsFor(150, 101, 2), "[1] 2 ");
  EXPECT_EQ(RowsFor(2, 2, 9), "[1] 2 [1] 2 ");
  EXPECT_EQ(RowsFor(0, 1, 9), "");
}

}  // namespace
