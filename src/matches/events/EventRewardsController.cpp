#include "matches/events/EventRewardsController.h"

#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"

namespace {
Registered<EventRewardsController> registered;
Registered<EventRewardItem> items;
}  // namespace

EventProgress EventProgress::Of(const std::vector<LeagueTierDetail>& tiers, int64_t score) {
  EventProgress progress{.currentScore = score};
  for (const LeagueTierDetail& tier : tiers) {
    if (score < tier.thresholdScore) {
      progress.nextLevel = tier.thresholdScore;
      return progress;
    }
    progress.previousLevel = tier.thresholdScore;
  }
  progress.atFinalLevel = !tiers.empty();
  return progress;
}

float EventProgress::FillAfter(int64_t threshold) const {
  if (threshold < previousLevel || atFinalLevel) return 1;
  if (threshold > previousLevel || nextLevel <= previousLevel) return 0;
  return static_cast<float>(currentScore - previousLevel) / static_cast<float>(nextLevel - previousLevel);
}

void EventRewardsController::Bind(Binder& bind) {
  bind("scroller", scroller)("currentScoreLabel", currentScoreLabel)("topFill", topFill);
  bind("previousLevelLabel", previousLevelLabel)("nextLevelLabel", nextLevelLabel);
  bind("nextLevelPip", nextLevelPip);
}

void EventRewardsController::Initialise(std::vector<LeagueTierDetail> tiers, int64_t score) {
  rewardTiers = std::move(tiers);
  std::ranges::stable_sort(rewardTiers, {}, &LeagueTierDetail::thresholdScore);
  progress = EventProgress::Of(rewardTiers, score);
  scroller->SetSource(*this);
  ShowTopBar();
}

void EventRewardsController::ShowTopBar() {
  currentScoreLabel->SetText(Localised::Of("[NUMBER] points", progress.currentScore));
  previousLevelLabel->SetText(std::to_string(progress.previousLevel));
  nextLevelLabel->SetText(std::to_string(progress.nextLevel));
  nextLevelPip->SetActive(!progress.atFinalLevel);
  KillTweens(topFill);
  topFill->rect.SetAnchors({0, 0}, {0, 1});
  TweenTo(topFill, Property::AnchorMax, Vec2{progress.FillAfter(progress.previousLevel), 1}, 0.8);
}

CellView* EventRewardsController::GetCellView(ListView& list, int dataIndex, int) {
  auto& cell = list.TakeCell<EventRewardItem>("Events/EventRewardItem");
  cell.SetData(rewardTiers[static_cast<size_t>(dataIndex)], progress, dataIndex % 2 == 0,
               dataIndex + 1 == GetNumberOfCells(list));
  return &cell;
}

void EventRewardItem::Bind(Binder& bind) {
  bind("node", node)("path", path)("pathFill", pathFill)("tick", tick)("nextObjective", nextObjective);
  bind("nextFrame", nextFrame)("reachedPip", reachedPip)("numberLabel", numberLabel);
  bind("nameLabel", nameLabel)("rewardLabel", rewardLabel)("rewardImage", rewardImage);
}

void EventRewardItem::SetData(const LeagueTierDetail& tier, const EventProgress& progress, bool onTheLeft,
                              bool isLast) {
  const bool isReached = tier.thresholdScore <= progress.currentScore;
  const bool isNext = !isReached && tier.thresholdScore == progress.nextLevel;
  const auto half = [](bool left) { return left ? std::pair(0.0f, 0.43f) : std::pair(0.57f, 1.0f); };
  const auto [nodeLeft, nodeRight] = half(onTheLeft);
  const auto [nextLeft, nextRight] = half(!onTheLeft);
  node->rect.SetAnchors({nodeLeft, 0}, {nodeRight, 1});
  nextObjective->rect.SetAnchors({nextLeft, 0}, {nextRight, 1});
  nextObjective->SetActive(isNext);
  nextFrame->SetActive(isNext);
  tick->SetActive(isReached);
  reachedPip->SetActive(isReached);
  path->SetActive(!isLast);
  pathFill->rect.SetAnchors({0, 1 - (isReached ? progress.FillAfter(tier.thresholdScore) : 0)}, {1, 1});
  numberLabel->SetText(std::to_string(tier.thresholdScore));
  nameLabel->SetText(tier.tierName);
  rewardLabel->SetText(tier.rewardHeading.empty() ? tier.rewardDscr : tier.rewardHeading);
  rewardImage->RemoveTexture();
  for (const char* asset : {"bgClaim", "bg", "rewardBg"}) {
    if (tier.Asset(asset).empty()) continue;
    ImageManager::LoadImageForKey(tier.Asset(asset), rewardImage);
    break;
  }
}
