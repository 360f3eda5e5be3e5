#include "onboarding/games/TeachingGame.h"

#include "battle/view/audio/DynamicAudioMixer.h"
#include "engine/ui/Screen.h"
#include "ui/GameScreenTest.h"

namespace {

// Plays a teaching game as a beginner does: touches what can't be touched, lets a card go beside the table,
// is called away in between, and then does what is shown.
struct TeachingGames : GameScreenTest {
  TeachingGame* game = nullptr;
  std::set<size_t> steps;  // that were seen

  TeachingGames() { world->Get<Screen>().SetPixels({1080, 1920}); }

  void Begin(int number) {
    GameStaticData::ClearData();
    steps.clear();
    Open(fmt::format("OnboardingGame{}", number).c_str());
    game = world->Find<TeachingGame>();
    Press("startButton");
  }
  void Touch(InputEvent::Type type, Vec2 place) {
    Screen& screen = world->Get<Screen>();
    screen.Handle({.type = type, .position = screen.ToPixels(place)});
    Frame(0.05);
  }
  void Drag(Vec2 from, Vec2 to) {
    Touch(InputEvent::Type::PointerDown, from);
    for (const float part : {0.5f, 1.0f}) Touch(InputEvent::Type::PointerMove, from + (to - from) * part);
    Touch(InputEvent::Type::PointerUp, to);
  }
  void Frame(double seconds) {
    world->Step(seconds);
    size_t index = 0;
    for (const Object* step : StepObjects()) {
      if (step->ActiveInHierarchy()) steps.insert(index);
      index++;
    }
  }
  std::vector<Object*> StepObjects() const {
    std::vector<Object*> found;
    for (const auto& child : game->object().Children())
      if (child->name == "step") found.push_back(child.get());
    return found;
  }
  static Vec2 PlaceOf(const Object& object) { return object.rect.WorldRect().Center(); }

  // False when nothing has led on for a long time.
  bool PlayUntil(const std::vector<const char*>& ends) {
    constexpr double longest = 90;
    double done = world->clock.time;
    while (std::ranges::none_of(ends, [&](const char* end) { return world->Find(end) != nullptr; })) {
      if (world->clock.time - done > longest) return false;
      Frame(0.1);
      Object* next = game->NextTouch();
      if (!next || waits-- > 0) continue;
      waits = 10;
      const Ref<Object> target = next;
      Touch(InputEvent::Type::PointerDown, {20, 960});
      Touch(InputEvent::Type::PointerUp, {20, 960});
      if (!target || game->NextTouch() != target) continue;
      if (const Object* slot = game->SlotFor(*target)) {
        Drag(PlaceOf(*target), {540, 1900});
        for (int i = 0; i < 10; i++) Frame(0.05);
        Touch(InputEvent::Type::PointerDown, PlaceOf(*target));
        Touch(InputEvent::Type::PointerMove, PlaceOf(*slot));
        world->paused(true);
        world->paused(false);
        Touch(InputEvent::Type::PointerUp, PlaceOf(*slot));
        for (int i = 0; i < 10; i++) Frame(0.05);
        Drag(PlaceOf(*target), PlaceOf(*slot));
      } else {
        Touch(InputEvent::Type::PointerDown, PlaceOf(*target));
        Touch(InputEvent::Type::PointerUp, PlaceOf(*target));
      }
      if (game->NextTouch() != target) done = world->clock.time;
    }
    return true;
  }
  int waits = 10;  // frames until the step's light has come
};

TEST_F(TeachingGames, EachStepLeadsOnToAWonMatch) {
  for (const auto& [number, stepCount] : {std::pair(1, 6), {2, 7}, {3, 6}, {4, 12}}) {
    SCOPED_TRACE(number);
    Begin(number);
    const double begun = world->clock.time;
    ASSERT_TRUE(PlayUntil({"rewardObject", "tutorialLostPopup"}));
    EXPECT_TRUE(world->Find("rewardObject"));
    EXPECT_EQ(steps.size(), stepCount);
    if (number == 1) EXPECT_LT(world->clock.time - begun, 120);
  }
}

TEST_F(TeachingGames, TheLastOneIsAWholeMatch) {
  Begin(5);
  EXPECT_TRUE(PlayUntil({"GameOutroAnimationViewV3", "tutorialLostPopup"}));
}

TEST_F(TeachingGames, TheLastVictorysMusicBeginsOnce) {
  Begin(5);
  while (!world->Find<UIController>()) Frame(0.1);
  Wait(5);
  world->Find<UIController>()->gameMaster->GameOver(true, GameOutcome::WinCondition::STANDARD);
  Wait(5);
  EXPECT_EQ(world->Find<DynamicAudioMixer>()->OutroVolume(), 0);
  Wait(2);
  EXPECT_GT(world->Find<DynamicAudioMixer>()->OutroVolume(), 0);
}

TEST_F(TeachingGames, WhoGivesUpTheLastOneWhileATurnIsCountedHasLost) {
  Begin(5);
  while (!world->Find<UIController>()) Frame(0.1);
  GameMaster& match = *world->Find<UIController>()->gameMaster;
  while (!match.IsPlacingCards()) Frame(0.1);
  match.PlayCards();
  while (match.gameState != MatchState::GameState::RESOLVING_CARDS) Frame(0.1);
  match.LeaveGameButtonPressed();
  match.GameOver(true, GameOutcome::WinCondition::STANDARD);  // as soon as it has been counted
  Wait(3);
  EXPECT_TRUE(world->Find("tutorialLostPopup"));
  EXPECT_FALSE(world->Find("GameOutroAnimationViewV3"));
}

TEST_F(TeachingGames, WhoSkipsTheLastOneGoesOnWithoutAVictory) {
  Begin(5);
  while (!world->Find<UIController>()) Frame(0.1);
  Wait(5);
  world->Find<UIController>()->gameMaster->GameOver(false, GameOutcome::WinCondition::STANDARD);
  const int wins = player->gameWins;
  Press("skipButton");
  WaitUntil([&] { return world->scenes.Active() == "HomeScreen"; });
  EXPECT_EQ(player->gameWins, wins);
}

TEST_F(TeachingGames, WithoutAConnectionThereIsAWayBackToTheStart) {
  services->network->faults.offline = true;
  Begin(1);
  Wait(20);  // the pauses between attempts have grown
  ASSERT_TRUE(world->Find("loadingView"));
  world->backPressed();
  Wait(1);
  EXPECT_FALSE(world->Find("loadingView"));
  services->network->faults.offline = false;
  Wait(4);
  Press("startButton");
  Wait(5);
  EXPECT_TRUE(game->NextTouch());
}

TEST_F(TeachingGames, OfTwoCardsTheSecondMayGoFirst) {
  Begin(1);
  WaitUntil([&] { return game->NextTouch(); });
  Wait(1);
  const Object& first = *game->NextTouch();
  Drag(PlaceOf(first), PlaceOf(*game->SlotFor(first)));
  auto& battle = *world->Find<UIController>();
  const auto hand = [&] { return battle.gameMaster->myPlayerValues.CardsInHand(); };
  WaitUntil([&] { return hand().size() == 2 && game->NextTouch(); });
  Wait(6);  // a step tells of energy before
  const Object& second = battle.cards->ViewOf(*hand().back())->object();
  ASSERT_NE(game->NextTouch(), &second);
  Drag(PlaceOf(second), PlaceOf(*game->SlotFor(second)));
  EXPECT_EQ(hand().size(), 1);
}

// The first pack speaks of the cards that were won on the way to it.
TEST_F(TeachingGames, ShowEachCardThatIsWon) {
  std::vector<std::string> won;
  for (const Json& match : host.database.Read(DataPath("tutorial_decks/games")))
    if (const Json* cards = FindMember(match, "won"))
      for (const Json& card : *cards) won.push_back(card);
  EXPECT_EQ(Json(won), host.database.Read(DataPath("starter_packs/won")));
}

// A lost game is offered again, and begins anew.
TEST_F(TeachingGames, ALostMatchIsPlayedAgain) {
  Begin(1);
  while (!game->NextTouch()) Frame(0.1);
  world->Find<UIController>()->gameMaster->GameOver(false, GameOutcome::WinCondition::STANDARD);
  Press("retryButton");
  Wait(1);
  game = world->Find<TeachingGame>();
  Press("startButton");
  EXPECT_TRUE(PlayUntil({"rewardObject"}));
}

TEST_F(TeachingGames, TheStartWaitsForAConnection) {
  services->network->faults.offline = true;
  Begin(1);
  Wait(30);
  EXPECT_FALSE(world->Find<UIController>());
  EXPECT_TRUE(world->Find("blueprints")) << "nothing else is there to see";
  services->network->faults = {};
  EXPECT_TRUE(PlayUntil({"rewardObject"}));
}

TEST_F(TeachingGames, LeaveAnInvitationThatWasJustAcceptedAlone) {
  services->network->faults.offline = true;
  Begin(1);
  GameStaticData::ClearData();
  const auto friends = GameStaticData::gameConfig = std::make_shared<GameConfig>();
  services->network->faults = {};
  Wait(20);
  EXPECT_EQ(GameStaticData::gameConfig, friends);
  EXPECT_FALSE(world->Find<UIController>());
  GameStaticData::gameConfig = nullptr;  // the friend has left
  EXPECT_TRUE(PlayUntil({"rewardObject"}));
}

}  // namespace
