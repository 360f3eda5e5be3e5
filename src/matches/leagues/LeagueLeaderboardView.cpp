#include "matches/leagues/LeagueLeaderboardView.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "app/Numbers.h"
#include "app/ShownName.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "matches/leagues/LeaderboardRequests.h"
#include "matches/leagues/LeagueRequests.h"
#include "social/avatars/AvatarHelper.h"

namespace {
Registered<LeagueLeaderboardView> registered;
Registered<LeagueCell> cells;
}  // namespace

void LeagueLeaderboardView::Bind(Binder& bind) {
  bind("scroller", scroller)("waiting", waiting)("emptyStandings", emptyStandings);
}

void LeagueLeaderboardView::OnEnable() {
  if (!currentLeagueDetailList.empty()) return;
  waiting->SetActive(true);
  emptyStandings->SetActive(false);
  Send<LeagueCurrentRequest>(false, channelId).Then(this, [this](const auto& request) {
    waiting->SetActive(false);
    if (!request->succeeded) return;
    currentLeagueDetailList = request->answer;
    emptyStandings->SetActive(currentLeagueDetailList.empty());
    scroller->SetSource(*this);
    scroller->cellViewVisibilityChanged.Add(this, [](CellView& cell) {
      if (cell.active) static_cast<LeagueCell&>(cell).LoadAvatar();
    });
  });
}

CellView* LeagueLeaderboardView::GetCellView(ListView& list, int dataIndex, int) {
  auto& cell = list.TakeCell<LeagueCell>("Leagues/LeagueCell");
  cell.SetData(currentLeagueDetailList[static_cast<size_t>(dataIndex)]);
  return &cell;
}

void LeagueCell::Bind(Binder& bind) {
  bind("avatar", avatarHelper)("usernameLabel", usernameLabel)("rankLabel", rankLabel);
  bind("shieldsLabel", shieldsLabel)("containerImage", containerImage);
  bind("yourContainerImage", yourContainerImage);
}

void LeagueCell::SetData(const LeaguePositionDetail& position) {
  ShowPlayer(position.customerId, position.nickname, position.rank);
  shieldsLabel->SetText(
      Localised::Of(position.score == 1 ? "[NUMBER] SHIELD" : "[NUMBER] SHIELDS", position.score));
}

void LeagueCell::SetData(const RWLeaderboardEntry& entry) {
  ShowPlayer(entry.customerId, entry.nickname, entry.rank);
  shieldsLabel->SetText(Numbers::Grouped(entry.xp) + " XP");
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
