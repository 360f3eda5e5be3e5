#include "battle/engine/debug/InGameCheatMenu.h"
#include "battle/engine/match/DropZone.h"
#include "tests/battle/engine/TestBattle.h"

namespace {

using Drop = DropZone::Drop;
using enum CardInPlaySlot;

class CardInputTest : public testing::Test {
 protected:
  TestBattle battle;
  std::optional<DropZone> zone;

  void Begin(const std::string& placed = "") {
    battle.Begin();
    zone.emplace(*battle.match);
    for (size_t slot = 0; slot < placed.size(); slot++)
      if (placed[slot] != '-') battle.Place(placed.substr(slot, 1), static_cast<int>(slot));
  }
  std::string Slots() {
    std::string slots = "---";
    for (const GameCard* card : battle.match->myPlayerValues.CardsInPlay())
      slots[static_cast<int>(card->inPlaySlot)] = card->cardModel->code[0];
    return slots;
  }
};

TEST_F(CardInputTest, ACardLandsWhereItCanBePlayed) {
  battle.rules.startingEnergy = 2;
  Begin();
  EXPECT_EQ(zone->EndDrag(battle.Mine("A"), MIDDLE), Drop::Placed);
  EXPECT_EQ(zone->EndDrag(battle.Mine("A"), MIDDLE), Drop::Placed);
  EXPECT_EQ(zone->EndDrag(battle.Mine("B"), MIDDLE), Drop::BackToHand);  // taken
  EXPECT_EQ(zone->EndDrag(battle.Mine("D"), LEFT), Drop::NotEnoughEnergy);
  EXPECT_EQ(Slots(), "-A-");
  EXPECT_EQ(zone->EndDrag(battle.Mine("A"), RIGHT), Drop::Placed);
  EXPECT_EQ(Slots(), "--A");
  EXPECT_EQ(zone->EndDrag(battle.Mine("A"), NONE), Drop::BackToHand);
  EXPECT_EQ(Slots(), "---");
  battle.match->PlayCards();
  battle.match->gameState = MatchState::GameState::RESOLVING_CARDS;
  EXPECT_EQ(zone->EndDrag(battle.Mine("A"), LEFT), Drop::Ignored);
}

TEST_F(CardInputTest, CardsMakeRoomForTheOneThatIsHeld) {
  const struct {
    std::string placed, held;
    CardInPlaySlot over;
    bool onRightHalf;
    std::string after;
  } cases[] = {
      {"A--", "C", LEFT, false, "-A-"},   {"AB-", "C", LEFT, false, "-AB"},
      {"AB-", "C", LEFT, true, "AB-"},    {"-AB", "C", RIGHT, true, "AB-"},
      {"-AB", "C", RIGHT, false, "-AB"},  {"-A-", "C", MIDDLE, true, "A--"},
      {"-A-", "C", MIDDLE, false, "--A"}, {"ABC", "E", LEFT, false, "ABC"},
      {"AB-", "A", MIDDLE, true, "BA-"},  {"ABC", "C", LEFT, false, "CAB"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.placed + " " + c.held);
    Begin(c.placed);
    zone->CardHovered(battle.Mine(c.held), c.over, c.onRightHalf);
    EXPECT_EQ(Slots(), c.after);
  }
}

TEST_F(CardInputTest, TestersEndMatchesAgainstTheBot) {
  Begin();
  InGameCheatMenu menu(*battle.match);
  EXPECT_EQ(menu.Buttons()[4].label, "300s Turn");
  menu.Buttons()[4].press();
  EXPECT_EQ(menu.Buttons()[4].label, "30s Turn");
  menu.Buttons()[0].press();
  battle.Play("A");
  EXPECT_EQ(battle.match->myPlayerValues.roundsWon, 1);
  menu.Buttons()[3].press();
  battle.Play("A");
  EXPECT_TRUE(battle.match->gameOver);
  EXPECT_FALSE(GameStaticData::gameOutcome->gameWon);
}

}  // namespace
