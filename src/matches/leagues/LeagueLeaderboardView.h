#pragma once
#include "engine/ui/ListView.h"
#include "matches/leagues/LeagueRecords.h"

class AvatarHelper;
struct RWLeaderboardEntry;
class Text;

// The season's standings.
class LeagueLeaderboardView : public Component, public ListSource {
 public:
  std::string channelId = "0";

  int GetNumberOfCells(ListView&) override { return static_cast<int>(currentLeagueDetailList.size()); }
  float GetCellViewSize(ListView& list, int) override {
    return std::min(list.object().rect.Width() / 5.216783f, 200.0f);
  }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  void Bind(Binder& bind) override;
  void OnEnable() override;

 private:
  Ref<ListView> scroller;
  Ref<Object> waiting, emptyStandings;
  std::vector<LeaguePositionDetail> currentLeagueDetailList;
};

// A player's place on any board.
class LeagueCell : public CellView {
 public:
  void SetData(const LeaguePositionDetail& position);
  void SetData(const RWLeaderboardEntry& entry);
  void LoadAvatar() const;
  void Bind(Binder& bind) override;

 private:
  Ref<AvatarHelper> avatarHelper;
  Ref<Text> usernameLabel, rankLabel, shieldsLabel;
  Ref<Object> containerImage, yourContainerImage;
  int64_t customerId = 0;
  void ShowPlayer(int64_t player, const std::string& nickname, int64_t rank);
};
