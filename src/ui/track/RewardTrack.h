#pragma once
#include "engine/core/Event.h"
#include "engine/ui/ListView.h"
#include "ui/track/RewardNode.h"
#include "ui/track/TrackProgress.h"

// A step of a track: its place on the road, and what lies beside it.
struct TrackStep {
  int64_t threshold = 0;             // points that reach it
  std::vector<TrackReward> rewards;  // as many as its row has nodes
  std::string label;                 // on the road; else the threshold
  std::string shield, rank;          // in place of the label: a file key, and the name below it
};

// A road of rewards that fills with the player's points: levels, achievements, seasons and events.
//
//   <Object components="RewardTrack" row="Track/TrackRow">       row="Track/SeasonRow" has two rewards a step
//     ... <Panel id="progressFill"/> <Text id="centreText"/>     the present step; any of them may be
//     missing,
//     ... <Text id="leftText"/> <Text id="rightText"/>           also its two ends
//     <ListView id="scroller"/>
//   </Object>
//
// `unit="[NUMBER] points"` words the text in the middle, `countsEachStep="true"` starts it anew at each step,
// and `start="1"` is the label of the place where the road begins.
//
//   track->claimed.Add(this, [this](int step, int reward) { ... });
//   track->Show(std::move(steps), points);
//
// Rewards say `Ready` and `Done` themselves; the track finds the next goal.
class RewardTrack : public Component, public ListSource {
 public:
  Event<int, int> claimed;
  bool isOver = false;  // no further step can be reached
  Rect claimedPlace;    // on the screen, of the picture of what was claimed last

  // From the lowest on. The first time, the list stands at the first reward to claim, or else at the next
  // goal.
  void Show(std::vector<TrackStep> newSteps, int64_t points);

  int GetNumberOfCells(ListView&) override { return static_cast<int>(steps.size()); }
  float GetCellViewSize(ListView&, int) override { return rowHeight; }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;
  void Bind(Binder& bind) override;
  void OnEnable() override { ShowTop(); }

 private:
  Ref<ListView> scroller;
  Ref<Object> progressFill, rightPip;
  Ref<Text> centreText, leftText, rightText;
  std::string row = "Track/TrackRow", unit, start = "0";
  float rowHeight = 230;
  bool countsEachStep = false, placed = false;
  std::vector<TrackStep> steps;
  TrackProgress progress;

  std::string LabelAt(int64_t threshold) const;
  int FirstOfInterest() const;
  void ShowTop();
};

class TrackRow : public CellView {
 public:
  void Show(const TrackStep& step, const TrackProgress& progress, bool isLast);
  std::vector<Ref<RewardNode>> nodes;
  void Bind(Binder& bind) override;

 private:
  Ref<Object> path, pathFill, pip, reachedPip, shield;
  Ref<TarvoRawImage> shieldImage;
  Ref<Text> pipLabel, shieldLabel;
};
