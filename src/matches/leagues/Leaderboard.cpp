#include "matches/leagues/Leaderboard.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "matches/leagues/LeagueLeaderboardView.h"
#include "services/Services.h"
#include "ui/lists/LoadedList.h"

namespace {

Registered<Leaderboard> registered;
Registered<LeaderboardHeaderCellView> headers;

constexpr int boardLength = 100;

}  // namespace

void Leaderboard::Bind(Binder& bind) { bind("list", list); }

void Leaderboard::Start() {
  list->SetSource(*this);
  list->scroller->cellViewVisibilityChanged.Add(this, [](CellView& cell) {
    if (cell.active) cell.object().GetInChildren<LeagueCell>()->LoadAvatar();
  });
  list->whenEmpty = {EmptyStateEnum::FRIENDS, "Find friends",
                     [this] { world().scenes.Load("FriendsScene", SceneMode::Add); }};
  // Friendships begin and end while this is open.
  Services::Current()
      .database.Reference("following/" + Customer::Instance()->custId)
      .On(DataEvent::Value, this,
          [this](const DataSnapshot&) { showingFriends ? LoadRows() : friends.clear(); });
  TabBarButtonPressed(0);
}

void Leaderboard::TabBarButtonPressed(int tab) {
  showingFriends = tab == 1;
  Rows().empty() ? LoadRows() : list->ShowRows();
  list->scroller->JumpToDataIndex(0);
}

void Leaderboard::LoadRows() {
  list->Load<GetLeaderboardRequest>(
      [this, ofFriends = showingFriends](const std::vector<RWLeaderboardEntry>& board) {
        const Customer* player = Customer::Instance();
        if (!player) return;
        if (!ofFriends) {
          everyone = RowsForEveryone(board, player->custId);
          return;
        }
        friends.clear();
        if (board.size() > 1)  // the player is on it, too
          for (const RWLeaderboardEntry& entry : board) friends.push_back({entry, ""});
      },
      "xp", showingFriends);
}

std::vector<Leaderboard::Row> Leaderboard::RowsForEveryone(const std::vector<RWLeaderboardEntry>& board,
                                                           const std::string& playerId) {
  constexpr int neighbours = 4;
  const int count = std::min(static_cast<int>(board.size()), boardLength);
  const auto own = std::ranges::find(
      board, playerId, [](const RWLeaderboardEntry& entry) { return std::to_string(entry.customerId); });
  const int position = static_cast<int>(own - board.begin());
  std::vector<Row> rows;
  if (position < count) {
    const int last = std::min(position == 0 ? neighbours - 1 : position + 1, count - 1);
    const int first = std::max(last - neighbours + 1, 0);
    for (int i = first; i <= last; ++i)
      rows.push_back({board[static_cast<size_t>(i)], i == first ? "YOUR STANDING" : ""});
  }
  for (int i = 0; i < count; ++i) rows.push_back({board[static_cast<size_t>(i)], i == 0 ? "TOP 100" : ""});
  return rows;
}

float Leaderboard::GetCellViewSize(ListView&, int dataIndex) {
  return Rows()[static_cast<size_t>(dataIndex)].title.empty() ? 186 : 276;
}

CellView* Leaderboard::GetCellView(ListView& list, int dataIndex, int) {
  const Row& row = Rows()[static_cast<size_t>(dataIndex)];
  if (row.title.empty()) {
    auto& cell = list.TakeCell<LeagueCell>("Leagues/LeagueCell");
    cell.SetData(row.entry);
    return &cell;
  }
  auto& cell = list.TakeCell<LeaderboardHeaderCellView>("Leagues/LeaderboardHeaderCell");
  cell.titleLabel->SetText(Localised::Of(row.title));
  cell.row->SetData(row.entry);
  return &cell;
}

void LeaderboardHeaderCellView::Bind(Binder& bind) { bind("titleLabel", titleLabel)("row", row); }
