#include "battle/view/CardZoomManager.h"
#include "battle/view/UIController.h"
#include "collection/PlayerWorld.h"
#include "engine/ui/Button.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Templates.h"

namespace {

struct BattleScreenTest : testing::Test, PlayerWorld {
  UIController* battle = nullptr;
  GameCard* card = nullptr;  // the first one in the hand

  void SetUp() override {
    world->Get<Screen>().SetPixels({1080, 1920});
    Templates::InstallScenes(*world);
    world->scenes.Load("GameScene");
    WaitUntil([&] { return world->Find("endTurnButton") != nullptr; });
    battle = world->Find("endTurnButton")->GetInParent<UIController>();
    WaitUntil([&] { return bool(battle->gameMaster); });
    battle->gameMaster->aiOpponent.cardsToPlayForTurn[0] = "-1";  // none: they could change the player's
    WaitUntil([&] { return battle->gameMaster->DragEnabled(); });
    Wait(1);
    card = battle->gameMaster->myPlayerValues.CardsInHand().front();
  }

  void Touch(InputEvent::Type type, Vec2 place) {
    Screen& screen = world->Get<Screen>();
    screen.Handle({.type = type, .position = screen.ToPixels(place)});
    world->Step(0.05);
  }
  Vec2 PlaceOf(const Object& object) { return object.rect.Position().Flat(); }
  void Take() { Touch(InputEvent::Type::PointerDown, PlaceOf(battle->cards->ViewOf(*card)->object())); }
  void Hold(int slot) {
    for (int i = 0; i < 3; i++)
      Touch(InputEvent::Type::PointerMove, PlaceOf(*battle->playerSide->playSlots[slot]) + Vec2(0, i * 5.0f));
  }
  void Drop(int slot) {
    Touch(InputEvent::Type::PointerUp, PlaceOf(*battle->playerSide->playSlots[slot]));
    Wait(1);
  }
  // The view lies where the rules have the card.
  void ExpectAt(CardPosition position) {
    EXPECT_EQ(card->position, position);
    const Vec2 shown = PlaceOf(battle->cards->ViewOf(*card)->object());
    EXPECT_LT((shown - PlaceOf(battle->playerSide->PlaceOf(*card))).Length(), 1);
  }
};

TEST_F(BattleScreenTest, ADropIsTakenOrRefused) {
  std::string reason;
  battle->cards->refused.Add(battle, [&](const std::string& text) { reason = text; });
  battle->gameMaster->myPlayerValues.energyStartOfTurn = 0;
  Take();
  Hold(1);
  Drop(1);
  ExpectAt(CardPosition::IN_HAND);
  EXPECT_NE(reason, "");

  battle->gameMaster->myPlayerValues.energyStartOfTurn = 20;
  Take();
  Hold(1);
  Drop(1);
  ExpectAt(CardPosition::IN_PLAY);
}

TEST_F(BattleScreenTest, ACardOverASlotShowsWhatTheTurnWouldBe) {
  battle->gameMaster->myPlayerValues.energyStartOfTurn = 20;
  const NumberLabel& energy = *battle->playerSide->energyLabel;
  battle->UpdateManaBar();
  const int cost = card->GetCurrentEnergy();
  Take();
  Hold(1);
  EXPECT_EQ(energy.Value(), 20 - cost);
  Touch(InputEvent::Type::PointerCancel, {});
  EXPECT_EQ(energy.Value(), 20);
}

TEST_F(BattleScreenTest, ATapOnTheSmallHandOnlyEnlargesIt) {
  auto* hand = battle->playerSide->object().GetInChildren<HandResizer>();
  int taps = 0;
  battle->cards->cardTapped.Add(battle, [&](const GameCard&) { taps++; });
  hand->ResetHandSizeButtonPressed();
  Wait(1);
  ExpectAt(CardPosition::IN_HAND);
  for (const int expected : {0, 1}) {
    Take();
    Touch(InputEvent::Type::PointerUp, PlaceOf(battle->cards->ViewOf(*card)->object()));
    Wait(1);
    EXPECT_TRUE(hand->HandIsLarge());
    EXPECT_EQ(taps, expected);
    ExpectAt(CardPosition::IN_HAND);
  }
}

TEST_F(BattleScreenTest, ADragFromTheSmallHandOnlyEnlargesItToo) {
  auto* hand = battle->playerSide->object().GetInChildren<HandResizer>();
  hand->ResetHandSizeButtonPressed();
  Wait(1);
  Take();
  Hold(1);
  Drop(1);
  EXPECT_TRUE(hand->HandIsLarge());
  ExpectAt(CardPosition::IN_HAND);
}

TEST_F(BattleScreenTest, AnInterruptedDragPutsTheCardBack) {
  battle->gameMaster->myPlayerValues.energyStartOfTurn = 20;
  for (const auto interruption : {InputEvent::Type::PointerCancel, InputEvent::Type::Paused}) {
    Take();
    Hold(0);
    if (interruption == InputEvent::Type::Paused) {
      world->paused(true);
      world->paused(false);
    } else {
      Touch(interruption, {});
    }
    Wait(1);
    ExpectAt(CardPosition::IN_HAND);
    Touch(InputEvent::Type::PointerUp, {});
    ExpectAt(CardPosition::IN_HAND);
  }
}

TEST_F(BattleScreenTest, AFaceFollowsTheEffectsOnItsCard) {
  const CardOverlay& face = *battle->cards->ViewOf(*card)->card->overlay;
  const int power = card->GetCurrentPower(), energy = card->GetCurrentEnergy();
  Ability stronger, dearer;
  dearer.abilityEffect = AbilityEffectEnum::ENERGY;
  card->AddAbilityEffect({*card, stronger, 7});
  card->AddAbilityEffect({*card, dearer, 2});
  Wait(1);
  EXPECT_EQ(face.powerText->GetText(), std::to_string(power + 7));
  EXPECT_EQ(face.energyText->GetText(), std::to_string(energy + 2));
  card->RemoveEffectForGameAgent(stronger, *card, true);
  card->RemoveEffectForGameAgent(dearer, *card, true);
  Wait(1);
  EXPECT_EQ(face.powerText->GetText(), std::to_string(power));
  EXPECT_EQ(face.energyText->GetText(), std::to_string(energy));
}

// Whatever abilities have done: in each turn once cards are placed, and again when all of them are scored.
TEST_F(BattleScreenTest, EveryFaceTellsWhatItsCardIsWorth) {
  GameMaster& match = *battle->gameMaster;
  const auto compare = [&](const char* moment) {
    for (PlayerValues* side : match.SidesInOrder())
      for (const GameCard* shown : side->CardsNotInDeck()) {
        if (!shown->isFaceUp) continue;
        const CardOverlay& face = *battle->cards->ViewOf(*shown)->card->overlay;
        SCOPED_TRACE(
            fmt::format("{}, turn {}: {}", moment, match.absoluteTurnNumber, shown->cardModel->code));
        EXPECT_EQ(face.currentPower, shown->GetCurrentPower());
        EXPECT_EQ(face.currentEnergy, shown->GetCurrentEnergy());
      }
  };
  for (int turn = 0; turn < 8 && !match.gameOver; turn++) {
    WaitUntil([&] { return match.DragEnabled() || match.gameOver; });
    int slot = 0;
    for (GameCard* played : match.myPlayerValues.CardsInHand())
      if (slot < 3 && match.PlaceCard(*played, static_cast<CardInPlaySlot>(slot))) slot++;
    Wait(1);
    compare("placed");
    const auto count = [&] {
      return match.myPlayerValues.cardsPlayed + match.opponentPlayerValues.cardsPlayed;
    };
    const int before = count();
    match.PlayCards();
    WaitUntil([&] { return count() > before || match.absoluteTurnNumber > turn; });
    Wait(1);
    compare("scored");
  }
}

TEST_F(BattleScreenTest, TheScoreHoldsWhileATurnIsWorkedOut) {
  GameMaster& match = *battle->gameMaster;
  PlayerValues& me = match.myPlayerValues;
  PlayerValues& other = match.opponentPlayerValues;
  me.energyStartOfTurn = 50;
  int slot = 0;
  // Two that wait for the opponent's cards, and take their time, before one that has given something already.
  for (const char* code : {"STEGOSAURUS", "ANKYLOSAURUS", "HEART"}) {
    const auto place = static_cast<CardInPlaySlot>(slot++);
    other.MoveCard(other.CreateGameCard(DatabaseManager::GetCardModelWithCode("HYDROGEN")),
                   CardPosition::IN_PLAY, place, false);
    GameCard& placed = me.CreateGameCard(DatabaseManager::GetCardModelWithCode(code));
    me.MoveCard(placed, CardPosition::IN_HAND, CardInPlaySlot::NONE, false);
    ASSERT_TRUE(match.PlaceCard(placed, place));
  }
  Wait(1);
  const NumberLabel& shown = *battle->playerSide->turnScoreLabel;
  const auto score = shown.Value();
  EXPECT_GT(score, 5);
  match.PlayCards();
  for (; me.turnScore == 0; world->Step(0.05)) ASSERT_EQ(shown.Value(), score);
}

// A touch on a card is to read it, and nothing is hurried that somebody has to decide.
TEST_F(BattleScreenTest, ATouchBesideTheCardsHurriesTheirCounting) {
  GameMaster& match = *battle->gameMaster;
  const Vec2 table{1070, 1000}, avatar = PlaceOf(*battle->playerSide->avatar);
  for (const auto& [place, hurries] : {std::pair(avatar, false), {table, true}}) {
    match.PlayCards();
    WaitUntil([&] { return !match.IsPlacingCards(); });
    Touch(InputEvent::Type::PointerDown, place);
    const double begun = world->clock.time;
    double watched = 0;  // seconds, by the player
    for (; match.gameState != MatchState::GameState::DRAWING_CARDS; watched += 0.05) world->Step(0.05);
    EXPECT_EQ(world->clock.time - begun > 2 * watched, hurries);
    WaitUntil([&] { return match.DragEnabled(); });
    EXPECT_EQ(world->clock.scale, 1);
  }
}

TEST_F(BattleScreenTest, EachCounterOpensItsOwnList) {
  PlayerValues& me = battle->gameMaster->myPlayerValues;
  Ability power, energy;
  power.abilityEffect = AbilityEffectEnum::POWER_TURN;
  energy.abilityEffect = AbilityEffectEnum::ENERGY_TURN;
  for (const Ability* ability : {&power, &energy}) me.playerAbilityEffects.emplace_back(*card, *ability, 3);
  const auto press = [&](const Ref<NumberLabel>& label) {
    label->object().GetInParent<Button>()->object().Fire("click");
    world->Step(0.05);
    return world->Find("sideEffectsPanel") != nullptr;
  };
  EXPECT_TRUE(press(battle->playerSide->powerPerTurnLabel));
  EXPECT_TRUE(press(battle->playerSide->energyPerTurnLabel));
  EXPECT_FALSE(press(battle->playerSide->energyLabel)) << "the same list";
}

TEST_F(BattleScreenTest, ATouchAnywhereClosesWhatIsOpenToRead) {
  const auto tap = [&](Vec2 place) {
    Touch(InputEvent::Type::PointerDown, place);
    Wait(0.3);  // a calm finger
    Touch(InputEvent::Type::PointerUp, place);
    Wait(1);
  };
  for (const Vec2 place : {Vec2{540, 1270}, Vec2{540, 100}, Vec2{20, 960}}) {
    tap(PlaceOf(battle->cards->ViewOf(*card)->object()));
    ASSERT_TRUE(world->Find("cardZoomManager"));
    tap(place);
    EXPECT_FALSE(world->Find("cardZoomManager")) << place.y;
  }
  for (const bool open : {true, false, true}) {
    tap(PlaceOf(*world->Find("roundToken")));
    EXPECT_EQ(world->Find("infoPopUp") != nullptr, open);
  }
  tap({20, 960});
  EXPECT_FALSE(world->Find("infoPopUp"));
}

TEST_F(BattleScreenTest, TheBackKeyClosesWhatWasOpenedLast) {
  const auto expectClosedInTurn = [&](std::vector<const char*> opened) {
    for (; !opened.empty(); opened.pop_back()) {
      for (const char* part : opened) EXPECT_TRUE(world->Find(part)) << part;
      world->backPressed();
      Wait(1);
      EXPECT_FALSE(world->Find(opened.back())) << opened.back();
    }
  };
  battle->ToggleHistorySlider();
  Wait(1);
  battle->cards->cardTapped(*card);
  Wait(1);
  expectClosedInTurn({"gameHistory", "cardZoomManager"});
  Ability power;
  power.abilityEffect = AbilityEffectEnum::POWER_TURN;
  battle->gameMaster->myPlayerValues.playerAbilityEffects.emplace_back(*card, power, 3);
  battle->playerSide->powerPerTurnLabel->object().GetInParent<Button>()->object().Fire("click");
  Wait(1);
  expectClosedInTurn({"sideEffectsPanel"});
  world->Find("settingsButton")->Fire("click");
  Wait(1);
  expectClosedInTurn({"settingsPanel"});
  battle->playerSide->avatar->Fire("click");
  Wait(1);
  expectClosedInTurn({"tauntsPopup"});
}

TEST_F(BattleScreenTest, HiddenAbilitiesAreASecretBeforeTheOtherSideOnly) {
  GameMaster& match = *battle->gameMaster;
  for (PlayerValues* side : {&match.opponentPlayerValues, &match.myPlayerValues}) {
    GameCard& hidden = side->CreateGameCard(DatabaseManager::GetCardModelWithCode("JEANNEBARET"));
    hidden.isFaceUp = true;
    battle->cards->cardTapped(hidden);
    EXPECT_EQ(world->Find("cardZoomManager")->Find("abilityLozenge")->ActiveSelf(), !side->IsOpponents());
  }
}

TEST_F(BattleScreenTest, BaseValuesAreOfferedWhereTheyDiffer) {
  GameCard& plain =  // abilities may have changed those in the hand
      battle->gameMaster->myPlayerValues.CreateGameCard(DatabaseManager::GetCardModelWithCode("CLOWNFISH"));
  plain.isFaceUp = true;
  const auto isOffered = [&] {
    battle->cards->cardTapped(plain);
    return world->Find("cardZoomManager")->Find("toggle")->ActiveSelf();
  };
  for (const int bonus : {0, 10}) {
    plain.environmentBonus = bonus;
    EXPECT_EQ(isOffered(), bonus > 0);
  }
}

TEST_F(BattleScreenTest, ACardCanBeTakenInTheFrameInWhichItIsDealt) {
  GameCard& dealt = *battle->gameMaster->myPlayerValues.CardsInDeck().front();
  battle->gameMaster->myPlayerValues.MoveCard(dealt, CardPosition::IN_HAND, CardInPlaySlot::NONE, false);
  auto* draggable = battle->cards->ViewOf(dealt)->object().Get<Draggable>();
  Pointer finger;
  EXPECT_TRUE(draggable->OnBeginDrag(finger));
  EXPECT_TRUE(draggable->dragBegan);
}

TEST_F(BattleScreenTest, NothingThatWasOpenCoversTheResult) {
  battle->ToggleHistorySlider();
  world->Find("settingsButton")->Fire("click");
  Wait(1);
  world->Find("concedeButton")->Fire("click");
  world->Step(0.05);
  for (const char* part : {"gameHistory", "settingsPanel"}) EXPECT_EQ(world->Find(part), nullptr) << part;
  battle->ToggleHistorySlider();  // one press of the end screen's button opens it
  EXPECT_NE(world->Find("gameHistory"), nullptr);
}

TEST_F(BattleScreenTest, TheHistoryTellsOfTurnsAndRounds) {
  GameMaster& match = *battle->gameMaster;
  match.gameHistory.push_back(
      {.eventType = GameEvent::EventType::END_OF_ROUND, .turn = 3, .playerPower = 20, .opponentPower = 30});
  match.gameHistory.push_back({.eventType = GameEvent::EventType::IN_PROGRESS, .round = 1, .turn = 3});
  battle->UpdateHistory();
  battle->ToggleHistorySlider();
  Wait(1);
  const Object& history = *world->Find("gameHistory");
  EXPECT_EQ(history.Find("turnLabel")->Get<Text>()->GetText(), "SUDDEN DEATH");
  EXPECT_TRUE(
      history.Find("roundTitle")->Get<Text>()->GetText().starts_with(GameStaticData::opponentData->nickname));
  EXPECT_TRUE(history.Find("opponentCup")->ActiveSelf());
  EXPECT_FALSE(history.Find("playerCup")->ActiveSelf());
}

TEST_F(BattleScreenTest, TheArenasBonusIsShownOnTheTableAndOnlyOnce) {
  GameCardManagerView& view = *battle->cards->ViewOf(*card);
  Object& badge = *view.object().Find("arenaBonus");
  card->boostedKey = "SEA";
  card->environmentBonus = 10;
  card->shownArenaBonus = 0;
  card->UpdateOverlay();
  Wait(0.1);
  EXPECT_FALSE(badge.ActiveSelf()) << "in the hand";
  battle->gameMaster->myPlayerValues.energyStartOfTurn = 20;
  Take();
  Hold(1);
  Touch(InputEvent::Type::PointerUp, PlaceOf(*battle->playerSide->playSlots[1]));
  EXPECT_TRUE(badge.ActiveSelf());
  EXPECT_EQ(badge.Find("segment6")->Get<Image>()->SpriteName(), "Game/ArenaSegments/oceansSegment06");
  Wait(2);
  card->UpdateOverlay();
  Wait(0.1);
  EXPECT_FALSE(badge.ActiveSelf());
}

TEST_F(BattleScreenTest, AnEffectShowsOnceForEachCauseAndEnds) {
  GameCardManagerView& view = *battle->cards->ViewOf(*card);
  const auto effects = [&] {
    world->Step(0.05);
    return view.effectLayer->Children().size();
  };
  for (const void* cause : {&view, &view}) view.PlayEffect("hit", cause);
  EXPECT_EQ(effects(), 1);
  view.PlayEffect("hit", card);  // takes the place of the first
  EXPECT_EQ(effects(), 1);
  Wait(3);
  EXPECT_EQ(effects(), 0);
  player->vfxEnabled = false;
  view.PlayEffect("hit");
  EXPECT_EQ(effects(), 0);
}

}  // namespace
