#pragma once
#include "engine/ui/ListView.h"
#include "matches/leagues/LeagueRecords.h"

class AvatarHelper;
class LeagueCell;
class LoadedList;
struct RWLeaderboardEntry;
class Text;

// The season's standings, below the player's own.
class LeagueLeaderboardView : public Component, public ListSource {
 public:
  void SetSeason(const LeagueStatusDetail& season);  // while hidden

  int GetNumberOfCells(ListView&) override {
    return headings + static_cast<int>(currentLeagueDetailList.size());
  }
  float GetCellViewSize(ListView& list, int dataIndex) override;
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  void Bind(Binder& bind) override;
  void Awake() override;
  void OnEnable() override;

 private:
  static constexpr int headings = 2;  // above the list: the player's own place, and what the list is

  Ref<LoadedList> list;
  LeagueStatusDetail leagueStatusDetail;
  std::vector<LeaguePositionDetail> currentLeagueDetailList;

  LeaguePositionDetail OwnPosition() const;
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
