#pragma once
#include "engine/ui/ListView.h"
#include "matches/leagues/LeagueRecords.h"

class TarvoRawImage;
class Text;

// How far a score has come among an event's rewards.
struct EventProgress {
  int64_t currentScore = 0;
  int64_t previousLevel = 0;  // the threshold reached last; 0 before the first
  int64_t nextLevel = 0;      // the one to come; 0 at the final level
  bool atFinalLevel = false;

  // `tiers` from the lowest on.
  static EventProgress Of(const std::vector<LeagueTierDetail>& tiers, int64_t score);
  // The way from a threshold to the next one, 0 to 1.
  float FillAfter(int64_t threshold) const;
};

// The rewards of an event as a path, with the player's points on it.
class EventRewardsController : public Component, public ListSource {
 public:
  void Initialise(std::vector<LeagueTierDetail> tiers, int64_t score);

  int GetNumberOfCells(ListView&) override { return static_cast<int>(rewardTiers.size()); }
  float GetCellViewSize(ListView&, int) override { return 230; }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  void Bind(Binder& bind) override;
  void OnEnable() override { ShowTopBar(); }

 private:
  Ref<ListView> scroller;
  Ref<Text> currentScoreLabel, previousLevelLabel, nextLevelLabel;
  Ref<Object> topFill, nextLevelPip;
  std::vector<LeagueTierDetail> rewardTiers;
  EventProgress progress;

  void ShowTopBar();
};

// One reward on the path, by turns on its left and its right.
class EventRewardItem : public CellView {
 public:
  void SetData(const LeagueTierDetail& tier, const EventProgress& progress, bool onTheLeft, bool isLast);
  void Bind(Binder& bind) override;

 private:
  Ref<Object> node, path, pathFill, tick, nextObjective, nextFrame, reachedPip;
  Ref<Text> numberLabel, nameLabel, rewardLabel;
  Ref<TarvoRawImage> rewardImage;
};
