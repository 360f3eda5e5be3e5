#include "battle/view/GameHistoryScroller.h"

#include "app/Localised.h"
#include "battle/view/SideView.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"

namespace {

Registered<GameHistoryScroller> scrollers;
Registered<GameTurnCellView> cells;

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

void GameHistoryScroller::Header::Show(const std::string& nickname, const PlayerData& data) {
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
  AlignCells(*scroller, *this, CellAlignment::TOP);
  scroller->SetSource(*this);
  if (IsOpen()) scroller->ReloadData(true);
}

void GameHistoryScroller::GoTo(int round) {
  for (int index = 0; index < count; index++)
    if (EventAt(index).round == round && EventAt(index).turn == 0)
      return scroller->JumpToDataIndex(index, {.seconds = 0.3});
}

CellView* GameHistoryScroller::GetCellView(ListView& list, int dataIndex, int) {
  auto& cell = list.TakeCell<GameTurnCellView>("Battle/HistoryTurn");
  cell.SetData(EventAt(dataIndex), cardPressed);
  return &cell;
}

void GameTurnCellView::Bind(Binder& bind) {
  bind("playerCard", player.cards)("playerPower", player.power)("playerDetails", player.details);
  bind("playerNote", player.note)("opponentCard", opponent.cards)("opponentPower", opponent.power);
  bind("opponentDetails", opponent.details)("opponentNote", opponent.note)("roundLabel", roundLabel);
}

void GameTurnCellView::Awake() {
  for (Button* card : object().GetAllInChildren<Button>())
    card->clicked.Add(this, [this, card] { CardPressed(card->object()); });
}

void GameTurnCellView::SetData(const GameEvent& event, Event<const GameCard&>& cardPressed) {
  pressed = &cardPressed;
  shown.clear();
  roundLabel->SetText(Localised::Of("Round [NUMBER] / Turn [NUMBER]", event.round + 1, event.turn + 1));
  ShowSide(player, event, false);
  ShowSide(opponent, event, true);
}

void GameTurnCellView::ShowSide(SideParts& side, const GameEvent& event, bool opponents) {
  const bool running = event.eventType == GameEvent::EventType::IN_PROGRESS;
  const GameEvent::Snapshots& cards = event.SnapshotsOf(opponents);
  side.note->SetActive(cards.empty());
  side.note->Get<Localised>()->Show(running ? "Now playing" : "No cards played");
  const int power = opponents ? event.opponentPower : event.playerPower;
  const int energy = opponents ? event.opponentEnergy : event.playerEnergy;
  const int powerPerTurn = opponents ? event.opponentPowerPerTurn : event.playerPowerPerTurn;
  const int energyPerTurn = opponents ? event.opponentEnergyPerTurn : event.playerEnergyPerTurn;
  side.power->SetText(running ? "-" : std::to_string(power));
  side.details->SetText(running ? ""
                                : fmt::format("<sprite name=\"energy\">{}<br><sprite name=\"ept\">{:+} "
                                              "<sprite name=\"ppt\">{:+}",
                                              energy, energyPerTurn, powerPerTurn));
  for (const auto& view : side.cards) view->object().SetActive(false);
  for (const auto& card : cards) {
    CardManagerView& view = *side.cards.at(static_cast<size_t>(card->inPlaySlot));
    view.object().SetActive(true);
    view.forceOwned = true;
    view.LoadCardModel(card->cardModel);
    if (view.needTag) view.needTag->SetActive(false);
    view.overlay->SetPowerLabel(card->GetCurrentPower());
    view.overlay->SetEnergy(card->GetCurrentEnergy());
    shown[&view] = card;
  }
}

void GameTurnCellView::CardPressed(const Object& sender) {
  const auto card = shown.find(sender.GetInChildren<CardManagerView>());
  if (card != shown.end()) (*pressed)(*card->second);
}
