#include "battle/view/GameEventCells.h"

#include "app/Localised.h"
#include "battle/view/SideView.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<GameTurnCellView> turns;
Registered<GameRoundEndCellView> results;
Registered<GameTurnInProgressCellView> runningTurns;
}  // namespace

// --- A finished turn ---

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
  const GameEvent::Snapshots& cards = event.SnapshotsOf(opponents);
  side.note->SetActive(cards.empty());
  const int power = opponents ? event.opponentPower : event.playerPower;
  const int energy = opponents ? event.opponentEnergy : event.playerEnergy;
  const int powerPerTurn = opponents ? event.opponentPowerPerTurn : event.playerPowerPerTurn;
  const int energyPerTurn = opponents ? event.opponentEnergyPerTurn : event.playerEnergyPerTurn;
  side.power->SetText(std::to_string(power));
  side.details->SetText(
      fmt::format("<sprite name=\"energy\">{}<br><sprite name=\"ept\">{:+} <sprite name=\"ppt\">{:+}", energy,
                  energyPerTurn, powerPerTurn));
  for (const auto& view : side.cards) view->object().SetActive(false);
  for (const auto& card : cards) {
    CardManagerView& view = *side.cards.at(static_cast<size_t>(card->inPlaySlot));
    view.object().SetActive(true);
    view.forceOwned = true;
    view.LoadCardModel(card->cardModel);
    view.overlay->SetPowerLabel(card->GetCurrentPower());
    view.overlay->SetEnergy(card->GetCurrentEnergy());
    shown[&view] = card;
  }
}

void GameTurnCellView::CardPressed(const Object& sender) {
  const auto card = shown.find(sender.GetInChildren<CardManagerView>());
  if (card != shown.end()) (*pressed)(*card->second);
}

// --- The result of a round ---

void GameRoundEndCellView::Bind(Binder& bind) {
  bind("roundTitle", roundTitle)("playerAvatar", player.avatar)("opponentAvatar", opponent.avatar);
  bind("playerWon", player.won)("playerCup", player.cup)("playerScore", player.score);
  bind("opponentWon", opponent.won)("opponentCup", opponent.cup)("opponentScore", opponent.score);
}

void GameRoundEndCellView::SetData(const GameEvent& event, const PlayerData& playerData,
                                   const PlayerData& opponentData) {
  const bool won = event.playerPower > event.opponentPower;
  roundTitle->SetText(fmt::format("{} {} {}!", (won ? playerData : opponentData).nickname,
                                  Localised::Of("Wins Round"), event.round + 1));
  player.Show(playerData, event.playerPower, won);
  opponent.Show(opponentData, event.opponentPower, event.opponentPower > event.playerPower);
}

void GameRoundEndCellView::SideParts::Show(const PlayerData& data, int points, bool hasWon) {
  if (std::exchange(shown, data.nickname) != data.nickname) SideView::ShowAvatar(*avatar, data);
  score->SetText(std::to_string(points));
  won->SetActive(hasWon);
  cup->SetActive(hasWon);
}

// --- The running turn ---

void GameTurnInProgressCellView::Bind(Binder& bind) {
  bind("roundLabel", roundLabel)("turnLabel", turnLabel)("turnInProgressImage", turnInProgressImage);
  bind("suddenDeath", suddenDeath);
}

void GameTurnInProgressCellView::SetData(const GameEvent& event, int numberOfTurns) {
  constexpr int drawn = 3;  // there are pictures for so many turns
  const bool isLast = event.turn >= numberOfTurns;
  roundLabel->SetText(Localised::Of("Round [NUMBER]", event.round + 1));
  turnLabel->SetText(isLast ? Localised::Of("SUDDEN DEATH") : Localised::Of("Turn [NUMBER]", event.turn + 1));
  turnInProgressImage->SetSprite(isLast ? "Game/Turns/SuddenDeath"
                                        : fmt::format("Game/Turns/Turn{}", std::min(event.turn + 1, drawn)));
  suddenDeath->SetActive(isLast);
}
