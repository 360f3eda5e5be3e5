#pragma once
#include "engine/ui/ListView.h"
#include "matches/leagues/LeaderboardRequests.h"
#include "ui/navigation/TabBarController.h"

class LeagueCell;
class LoadedList;
class Text;

// The best players by experience, with the player's own place above them, and the player's friends.
class Leaderboard : public Component, public ListSource, public TabBarDelegate {
 public:
  struct Row {
    RWLeaderboardEntry entry;
    std::string title;  // stands above the row; most have none
  };
  // The player's neighbours on the board, when the player is among the first hundred; then the first hundred.
  static std::vector<Row> RowsForEveryone(const std::vector<RWLeaderboardEntry>& board,
                                          const std::string& playerId);

  void TabBarButtonPressed(int tab) override;
  int GetNumberOfCells(ListView&) override { return static_cast<int>(Rows().size()); }
  float GetCellViewSize(ListView& list, int dataIndex) override;
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<LoadedList> list;
  std::vector<Row> everyone, friends;
  bool showingFriends = false;

  void LoadRows();
  const std::vector<Row>& Rows() const { return showingFriends ? friends : everyone; }
};

// A row with a title above it.
class LeaderboardHeaderCellView : public CellView {
 public:
  Ref<Text> titleLabel;
  Ref<LeagueCell> row;
  void Bind(Binder& bind) override;
};
