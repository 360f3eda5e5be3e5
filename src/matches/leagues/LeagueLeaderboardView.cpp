#include "matches/leagues/LeagueLeaderboardView.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "matches/leagues/LeagueRequests.h"
#include "social/AvatarHelper.h"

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
  customerId = position.customerId;
  usernameLabel->SetText(position.nickname);
  rankLabel->SetText(fmt::format("#{}", position.rank));
  shieldsLabel->SetText(
      Localised::Of(position.score == 1 ? "[NUMBER] SHIELD" : "[NUMBER] SHIELDS", position.score));
  const Customer* player = Customer::Instance();
  const bool isPlayer = player && player->custId == std::to_string(customerId);
  yourContainerImage->SetActive(isPlayer);
  containerImage->SetActive(!isPlayer);
}

void LeagueCell::LoadAvatar() const {
  avatarHelper->LoadAvatarForUser(customerId ? std::to_string(customerId) : "");
}
