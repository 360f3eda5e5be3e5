#pragma once
#include "engine/ui/ListView.h"
#include "matches/leagues/LeagueRecords.h"
#include "ui/lists/LoadedList.h"

class LeagueShields;
class TarvoRawImage;
class Text;

// Every tier of the season, the top one first. It opens at the player's own.
class LeagueRanksView : public Component, public ListSource {
 public:
  void SetSeason(const LeagueStatusDetail& season);  // while hidden

  int GetNumberOfCells(ListView&) override { return static_cast<int>(leagueRanksList.size()); }
  float GetCellViewSize(ListView& list, int) override { return list.object().rect.Width() / 2.2f; }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;
  void ShowRewardsView(const std::string& fileKey);  // a prize, from close up

  void Bind(Binder& bind) override;
  void OnEnable() override;

 private:
  Ref<LoadedList> list;
  Ref<Object> prizesView;
  Ref<TarvoRawImage> rewardsView;
  LeagueStatusDetail leagueStatusDetail;
  std::vector<LeagueTierDetail> leagueRanksList;

  void ShowOwnTier();
};

class LeagueRankCell : public CellView {
 public:
  Event<const std::string&> prizesPressed;  // the key of their picture
  void SetData(const LeagueTierDetail& tier, const LeagueStatusDetail& season);
  void Bind(Binder& bind) override;

 private:
  Ref<Text> rankLabel, rankNameLabel, thresholdLabel, rewardsLabel, totalCountLabel;
  std::array<Ref<Object>, 3> amounts;  // cards, coins and gems
  Ref<TarvoRawImage> rankImage;
  Ref<LeagueShields> shieldsContainer;
  Ref<Object> currentFrame, prizesButton;
  std::string prizes;
};
