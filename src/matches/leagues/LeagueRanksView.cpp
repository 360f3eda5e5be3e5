#include "matches/leagues/LeagueRanksView.h"

#include "app/Numbers.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/Theme.h"
#include "matches/leagues/LeagueRequests.h"
#include "matches/leagues/LeagueShields.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"

namespace {
Registered<LeagueRanksView> registered;
Registered<LeagueRankCell> cells;
}  // namespace

void LeagueRanksView::Bind(Binder& bind) {
  bind("list", list)("prizesView", prizesView)("rewardsView", rewardsView);
  bind.Action("HidePrizes", [this](Object&) { prizesView->SetActive(false); });
}

void LeagueRanksView::SetSeason(const LeagueStatusDetail& season) {
  leagueStatusDetail = season;
  leagueRanksList.clear();
}

void LeagueRanksView::OnEnable() {
  if (!leagueRanksList.empty()) return ShowOwnTier();
  list->SetSource(*this);
  list->Load<LeagueTiersRequest>(
      [this](const auto& tiers) {
        leagueRanksList = tiers;
        ShowOwnTier();
      },
      leagueStatusDetail.Channel());
}

void LeagueRanksView::ShowOwnTier() {
  const auto own = std::ranges::find_if(
      leagueRanksList, [this](const LeagueTierDetail& tier) { return leagueStatusDetail.IsIn(tier); });
  if (own == leagueRanksList.end()) return;
  list->scroller->ReloadData();
  list->scroller->JumpToDataIndex(static_cast<int>(own - leagueRanksList.begin()),
                                  {.scrollerOffset = 0.5f, .cellOffset = 0.5f});
}

CellView* LeagueRanksView::GetCellView(ListView& list, int dataIndex, int) {
  auto& cell = list.TakeCell<LeagueRankCell>("Leagues/LeagueRankCell");
  cell.SetData(leagueRanksList[static_cast<size_t>(dataIndex)], leagueStatusDetail);
  cell.prizesPressed.Clear();
  cell.prizesPressed.Add(this, &LeagueRanksView::ShowRewardsView);
  return &cell;
}

void LeagueRanksView::ShowRewardsView(const std::string& fileKey) {
  prizesView->SetActive(true);
  ImageManager::LoadImageForKey(fileKey, rewardsView);
}

void LeagueRankCell::Bind(Binder& bind) {
  bind("rankLabel", rankLabel)("rankNameLabel", rankNameLabel)("rewardsLabel", rewardsLabel);
  bind("totalCountLabel", totalCountLabel)("rankImage", rankImage)("shieldsContainer", shieldsContainer);
  bind("currentFrame", currentFrame)("prizesButton", prizesButton)("thresholdLabel", thresholdLabel);
  bind("cardAmount", amounts[0])("coinAmount", amounts[1])("gemAmount", amounts[2]);
  bind.Action("PrizesButtonPressed", [this](Object&) { prizesPressed(prizes); });
}

void LeagueRankCell::SetData(const LeagueTierDetail& tier, const LeagueStatusDetail& season) {
  const bool isCurrent = season.IsIn(tier), isPassed = season.HasPassed(tier);
  rankLabel->SetText(fmt::format("#{}", tier.tier));
  rankNameLabel->SetText(tier.tierName);
  rankNameLabel->color = Theme::Get().ColorOf(isPassed ? ThemeColour("quiet") : "ink");
  rewardsLabel->SetText(tier.rewardHeading.empty() ? tier.rewardDscr : tier.rewardHeading);
  thresholdLabel->SetText(tier.upperThreshold.empty()
                              ? tier.rankThreshold + "+"
                              : fmt::format("{}–{}", tier.rankThreshold, tier.upperThreshold));
  const int64_t held[] = {tier.cardAmount, tier.coinAmount, tier.gemAmount};
  for (size_t i = 0; i < std::size(held); ++i) {
    amounts[i]->SetActive(held[i] > 0);
    amounts[i]->Find("amountLabel")->Get<Text>()->SetText(Numbers::Grouped(held[i]) + (i > 0 ? "+" : ""));
  }
  currentFrame->SetActive(isCurrent);
  shieldsContainer->Show(tier, season);
  // Nothing lies above the top tier: its points are counted.
  const bool countsPoints = isCurrent && tier.tier == 1;
  totalCountLabel->SetText(countsPoints ? fmt::format("+{}", season.currentScore - tier.thresholdScore) : "");
  prizes = tier.tier == 1 ? tier.Asset("reward") : "";
  prizesButton->SetActive(!prizes.empty());
  ImageManager::LoadImageForKey(tier.Asset(isCurrent  ? "bgSelected"
                                           : isPassed ? "bgCompleted"
                                                      : "bg"),
                                rankImage);
}
