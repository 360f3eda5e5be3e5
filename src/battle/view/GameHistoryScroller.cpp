#include "battle/view/GameHistoryScroller.h"

#include "app/Localised.h"
#include "battle/view/SideView.h"
#include "engine/data/Unicode.h"
#include "engine/ui/ComponentTypes.h"

namespace {

Registered<GameHistoryScroller> registered;

using EventType = GameEvent::EventType;

std::string StatsOf(const PlayerValues& side) {
  return Localised::Of("Cards [NUMBER]  Best turn [NUMBER]  Rounds [NUMBER]", side.cardsPlayed, side.bigshot,
                       side.roundsWon);
}

}  // namespace

void GameHistoryScroller::Bind(Binder& bind) {
  BluePrintSlideViewController::Bind(bind);
  bind("scroller", scroller)("playerAvatar", player.avatar)("playerName", player.name);
  bind("playerRank", player.rank)("playerStats", player.stats)("opponentAvatar", opponent.avatar);
  bind("opponentName", opponent.name)("opponentRank", opponent.rank)("opponentStats", opponent.stats);
  bind("roundButton", roundButtons);
  bind.Action("RoundPressed", [this](Object& sender) { GoTo(static_cast<int>(sender.SiblingIndex())); });
}

void GameHistoryScroller::Header::Show(const std::string& nickname, const PlayerData& itsData) {
  data = itsData;
  data.nickname = nickname;
  SideView::ShowAvatar(*avatar, data);
  name->SetText(nickname);
  rank->SetText(data.rank.empty() ? "" : ToUpper(Localised::Of(data.rank)));
}

void GameHistoryScroller::LoadData(const MatchState& itsMatch) {
  match = &itsMatch;
  count = static_cast<int>(match->gameHistory.size());
  player.stats->SetText(StatsOf(match->myPlayerValues));
  opponent.stats->SetText(StatsOf(match->opponentPlayerValues));
  for (size_t round = 0; round < roundButtons.size(); round++)
    roundButtons[round]->SetActive(static_cast<int>(round) <= match->roundNumber);
  scroller->SetSource(*this);
  if (IsOpen()) scroller->ReloadData(true);
}

void GameHistoryScroller::GoTo(int round) {
  for (int index = 0; index < count; index++)
    if (EventAt(index).round == round && EventAt(index).turn == 0)
      return scroller->JumpToDataIndex(index, {.seconds = 0.3});
}

float GameHistoryScroller::GetCellViewSize(ListView&, int dataIndex) {
  switch (EventAt(dataIndex).eventType) {
    case EventType::END_OF_ROUND:
      return GameRoundEndCellView::height;
    case EventType::IN_PROGRESS:
      return GameTurnInProgressCellView::height;
    default:
      return GameTurnCellView::height;
  }
}

CellView* GameHistoryScroller::GetCellView(ListView& list, int dataIndex, int) {
  const GameEvent& event = EventAt(dataIndex);
  if (event.eventType == EventType::END_OF_ROUND) {
    auto& cell = list.TakeCell<GameRoundEndCellView>("Battle/HistoryRound");
    cell.SetData(event, player.data, opponent.data);
    return &cell;
  }
  if (event.eventType == EventType::IN_PROGRESS) {
    auto& cell = list.TakeCell<GameTurnInProgressCellView>("Battle/HistoryRunning");
    cell.SetData(event, match->numberOfTurns);
    return &cell;
  }
  auto& cell = list.TakeCell<GameTurnCellView>("Battle/HistoryTurn");
  cell.SetData(event, cardPressed);
  return &cell;
}
