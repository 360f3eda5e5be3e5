#include "matches/leagues/LeagueLeaderboardView.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "app/Numbers.h"
#include "app/ShownName.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/Theme.h"
#include "matches/leagues/LeaderboardRequests.h"
#include "matches/leagues/LeagueRequests.h"
#include "social/avatars/AvatarHelper.h"
#include "ui/lists/LoadedList.h"

namespace {
Registered<LeagueLeaderboardView> registered;
Registered<LeagueCell> cells;
Registered<LeagueHeaderCell> headers;
Registered<LeagueTop100Cell> headings;
}  // namespace

void LeagueLeaderboardView::Bind(Binder& bind) { bind("list", list); }

void LeagueLeaderboardView::Awake() {
  list->whenEmpty.state = EmptyStateEnum::STANDINGS;
  list->whenEmpty.headings = headings;
  list->scroller->cellViewVisibilityChanged.Add(this, [](CellView& cell) {
    const auto* row = cell.object().GetInChildren<LeagueCell>();
    if (cell.active && row) row->LoadAvatar();
  });
}

void LeagueLeaderboardView::SetSeason(const LeagueStatusDetail& season) {
  leagueStatusDetail = season;
  currentLeagueDetailList.clear();
}

void LeagueLeaderboardView::OnEnable() {
  if (!currentLeagueDetailList.empty()) return;
  list->SetSource(*this);
  list->Load<LeagueCurrentRequest>(
      [this](const auto& standings) {
        currentLeagueDetailList = standings;
        ShowOwnPlace();
      },
      false, leagueStatusDetail.Channel());
}

// In the middle, between its neighbours. Who isn't listed finds it at the top.
void LeagueLeaderboardView::ShowOwnPlace() {
  const auto own =
      std::ranges::find(currentLeagueDetailList, OwnPosition().customerId, &LeaguePositionDetail::customerId);
  if (own == currentLeagueDetailList.end()) return;
  const auto index = static_cast<int>(own - currentLeagueDetailList.begin());
  list->scroller->ReloadData();
  list->scroller->JumpToDataIndex(headings + index, {.scrollerOffset = 0.5f, .cellOffset = 0.5f});
}

float LeagueLeaderboardView::GetCellViewSize(ListView& list, int dataIndex) {
  if (dataIndex < headings) return dataIndex == 0 ? 350 : 90;
  return std::min(list.object().rect.Width() / 5.216783f, 200.0f);
}

CellView* LeagueLeaderboardView::GetCellView(ListView& list, int dataIndex, int) {
  if (dataIndex == 0) {
    auto& cell = list.TakeCell<LeagueHeaderCell>("Leagues/LeagueHeaderCell");
    cell.SetData(OwnPosition(), leagueStatusDetail);
    return &cell;
  }
  if (dataIndex == 1) return &list.TakeCell<LeagueTop100Cell>("Leagues/LeagueTop100Cell");
  auto& cell = list.TakeCell<LeagueCell>("Leagues/LeagueCell");
  cell.SetData(currentLeagueDetailList[static_cast<size_t>(dataIndex - headings)]);
  return &cell;
}

// Also when it lies below those that are listed.
LeaguePositionDetail LeagueLeaderboardView::OwnPosition() const {
  return {.rank = leagueStatusDetail.currentRank,
          .customerId = std::stoll(Customer::Instance()->custId),
          .score = leagueStatusDetail.currentScore};
}

void LeagueHeaderCell::Bind(Binder& bind) {
  bind("row", row)("progressBarContainer", progressBarContainer)("progressBar", progressBar);
  bind("qualifyText", qualifyText)("progressBarLabel", progressBarLabel);
}

void LeagueHeaderCell::SetData(const LeaguePositionDetail& position, const LeagueStatusDetail& season) {
  row->SetData(position);
  SetupProgressBar(season);
}

void LeagueHeaderCell::SetupProgressBar(const LeagueStatusDetail& season) {
  const bool hasTier = season.currentTier && !season.currentTier->tierName.empty();
  progressBarContainer->SetActive(hasTier);
  qualifyText->SetActive(!hasTier);
  if (!hasTier) return;
  const bool isOnTop = !season.nextTier || season.nextTier->tierName.empty();
  float part = 1;
  if (isOnTop) {
    progressBarLabel->SetText(Localised::Of("YOU'RE IN THE TOP TIER!"));
  } else {
    const auto from = static_cast<float>(season.currentTier->thresholdScore);
    const auto to = static_cast<float>(season.nextTier->thresholdScore);
    part = std::clamp((static_cast<float>(season.currentScore) - from) / (to - from), 0.0f, 1.0f);
    progressBarLabel->SetText(Localised::Of("Next league: {0} · {1} / {2}", season.nextTier->tierName,
                                            Numbers::Grouped(season.currentScore),
                                            Numbers::Grouped(season.nextTier->thresholdScore)));
  }
  TweenValue(this, 0.0f, part, 0.35, [this](float now) { progressBar->rect.SetAnchors({0, 0}, {now, 1}); });
}

void LeagueCell::Bind(Binder& bind) {
  bind("avatar", avatarHelper)("usernameLabel", usernameLabel)("rankLabel", rankLabel);
  bind("shieldsLabel", shieldsLabel)("containerImage", containerImage);
  bind("yourContainerImage", yourContainerImage);
  bind.Action("PlayerPressed", [this](Object&) { avatarHelper->object().Get<Button>()->Click(); });
}

void LeagueCell::SetData(const LeaguePositionDetail& position) {
  ShowPlayer(position.customerId, position.nickname, position.rank);
  shieldsLabel->SetText(Localised::Count(position.score, "[NUMBER] SHIELD", "[NUMBER] SHIELDS"));
}

void LeagueCell::SetData(const RWLeaderboardEntry& entry) {
  ShowPlayer(entry.customerId, entry.nickname, entry.rank);
  const bool isRating = entry.metric == "rating";
  shieldsLabel->SetText(isRating ? Numbers::Grouped(entry.rating) : Numbers::Grouped(entry.xp) + " XP");
  shieldsLabel->color = Theme::Get().ColorOf(isRating ? ThemeColour("accent") : "ink");
}

void LeagueCell::ShowPlayer(int64_t player, const std::string& nickname, int64_t rank) {
  customerId = player;
  const Customer* customer = Customer::Instance();
  const bool isYou = customer && customer->custId == std::to_string(player);
  usernameLabel->SetText(isYou ? Localised::Of("You") : ShownName(nickname));
  rankLabel->SetText(fmt::format("#{}", rank));
  yourContainerImage->SetActive(isYou);
  containerImage->SetActive(!isYou);
}

void LeagueCell::LoadAvatar() const {
  avatarHelper->LoadAvatarForUser(customerId ? std::to_string(customerId) : "");
}
