#include "ui/track/RewardTrack.h"

#include "app/Localised.h"
#include "app/Numbers.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/Theme.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"

namespace {
Registered<RewardTrack> registered;
Registered<TrackRow> rows;

std::string LabelOf(const TrackStep& step) {
  return step.label.empty() ? Numbers::Grouped(step.threshold) : step.label;
}
}  // namespace

void RewardTrack::Bind(Binder& bind) {
  bind("scroller", scroller).Value("row", row).Value("rowHeight", rowHeight);
  bind.Value("countsEachStep", countsEachStep).Value("unit", unit).Value("start", start);
  bind.Optional("progressFill", progressFill).Optional("centreText", centreText);
  bind.Optional("leftText", leftText).Optional("rightText", rightText).Optional("rightPip", rightPip);
}

void RewardTrack::Show(std::vector<TrackStep> newSteps, int64_t points) {
  steps = std::move(newSteps);
  std::vector<int64_t> thresholds;
  for (const TrackStep& step : steps) thresholds.push_back(step.threshold);
  progress = TrackProgress::Of(thresholds, points);
  for (TrackStep& step : steps) {
    if (isOver || step.threshold != progress.next) continue;
    for (TrackReward& reward : step.rewards)
      if (reward.state == TrackReward::Ahead) reward.state = TrackReward::Next;
  }
  scroller->SetSource(*this);
  scroller->ReloadData(placed);
  if (!std::exchange(placed, !steps.empty())) scroller->JumpToDataIndex(FirstOfInterest());
  ShowTop();
}

int RewardTrack::FirstOfInterest() const {
  auto first = std::ranges::find_if(steps, [](const TrackStep& step) {
    return std::ranges::count(step.rewards, TrackReward::Ready, &TrackReward::state) > 0;
  });
  if (first == steps.end()) first = std::ranges::find(steps, progress.next, &TrackStep::threshold);
  if (first == steps.end()) return static_cast<int>(steps.size()) - 1;
  return std::max(0, static_cast<int>(first - steps.begin()) - 1);  // with the step before it in sight
}

std::string RewardTrack::LabelAt(int64_t threshold) const {
  const auto step = std::ranges::find(steps, threshold, &TrackStep::threshold);
  return step == steps.end() ? start : LabelOf(*step);
}

void RewardTrack::ShowTop() {
  if (steps.empty()) return;  // they are on their way
  const int64_t start = countsEachStep && !progress.atEnd ? progress.previous : 0;
  std::string amount = Numbers::Grouped(progress.points - start);
  if (!progress.atEnd) amount += "/" + Numbers::Grouped(progress.next - start);
  if (centreText) centreText->SetText(unit.empty() ? amount : Localised::Of(unit, amount));
  if (leftText) leftText->SetText(LabelAt(progress.previous));
  if (rightText) rightText->SetText(LabelAt(progress.next));
  if (rightPip) rightPip->SetActive(!progress.atEnd);
  if (!progressFill) return;
  KillTweens(progressFill);
  progressFill->rect.SetAnchors({0, 0}, {0, 1});
  TweenTo(progressFill, Property::AnchorMax, Vec2{progress.Fill(), 1}, 0.8);
}

CellView* RewardTrack::GetCellView(ListView& list, int dataIndex, int) {
  auto& cell = list.TakeCell<TrackRow>(row);
  cell.Show(steps[static_cast<size_t>(dataIndex)], progress, dataIndex + 1 == GetNumberOfCells(list));
  for (size_t i = 0; i < cell.nodes.size(); ++i)
    cell.nodes[i]->claim = [this, dataIndex, i, node = cell.nodes[i]] {
      claimedPlace = node->PicturePlace();
      claimed(dataIndex, static_cast<int>(i));
    };
  return &cell;
}

void TrackRow::Bind(Binder& bind) {
  bind("node", nodes)("path", path)("pathFill", pathFill)("pip", pip)("reachedPip", reachedPip);
  bind("pipLabel", pipLabel);
  bind.Optional("shield", shield).Optional("shieldImage", shieldImage).Optional("shieldLabel", shieldLabel);
}

void TrackRow::Show(const TrackStep& step, const TrackProgress& progress, bool isLast) {
  const bool reached = step.threshold <= progress.points;
  path->SetActive(!isLast);
  pathFill->rect.SetAnchors({0, 1 - (reached ? progress.FillAfter(step.threshold) : 0)}, {1, 1});
  reachedPip->SetActive(reached);
  pipLabel->SetText(LabelOf(step));
  pipLabel->color = Theme::Get().ColorOf(reached ? ThemeColour("onAccent") : "ink");
  for (size_t i = 0; i < nodes.size(); ++i) {
    nodes[i]->object().SetActive(i < step.rewards.size());
    if (i < step.rewards.size()) nodes[i]->Show(step.rewards[i]);
  }
  if (!shield) return;
  shield->SetActive(!step.shield.empty());
  pip->SetActive(step.shield.empty());
  shieldLabel->SetText(step.rank);
  ImageManager::LoadImageForKey(step.shield, shieldImage);
}
