#pragma once
#include "engine/ui/ListView.h"
#include "matches/leagues/LeagueRecords.h"

class AvatarHelper;
class LeagueCell;
struct RWLeaderboardEntry;
class Text;

// The season's standings, below the player's own.
class LeagueLeaderboardView : public Component, public ListSource {
 public:
  LeagueStatusDetail leagueStatusDetail;

  int GetNumberOfCells(ListView&) override {
    return headings + static_cast<int>(currentLeagueDetailList.size());
  }
  float GetCellViewSize(ListView& list, int dataIndex) override;
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  void Bind(Binder& bind) override;
  void OnEnable() override {
    if (currentLeagueDetailList.empty()) LoadStandings();
  }

 private:
  static constexpr int headings = 2;  // above the list: the player's own place, and what the list is

  Ref<ListView> scroller;
  Ref<Object> waiting, emptyStandings, retryStandings;
  std::vector<LeaguePositionDetail> currentLeagueDetailList;

  LeaguePositionDetail OwnPosition() const;
  void LoadStandings();
  void ShowOwnPlace();
};

// The player's own place, and the way to the next tier.
class LeagueHeaderCell : public CellView {
 public:
  void SetData(const LeaguePositionDetail& position, const LeagueStatusDetail& season);
  void Bind(Binder& bind) override;

 private:
  Ref<LeagueCell> row;
  Ref<Object> progressBarContainer, progressBar, qualifyText;
  Ref<Text> progressBarLabel;

  void SetupProgressBar(const LeagueStatusDetail& season);
};

// Between the player's own place and the best.
struct LeagueTop100Cell : CellView {
  Ref<Text> top100Label;
  void Bind(Binder& bind) override { bind("top100Label", top100Label); }
};

// A player's place on any board.
class LeagueCell : public CellView {
 public:
  void SetData(const LeaguePositionDetail& position);
  void SetData(const RWLeaderboardEntry& entry);  // its experience, or its rating in gold
  void LoadAvatar() const;
  void Bind(Binder& bind) override;

 private:
  Ref<AvatarHelper> avatarHelper;
  Ref<Text> usernameLabel, rankLabel, shieldsLabel;
  Ref<Object> containerImage, yourContainerImage;
  int64_t customerId = 0;
  void ShowPlayer(int64_t player, const std::string& nickname, int64_t rank);
};
