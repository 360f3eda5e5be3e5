#include "battle/view/taunts/TauntHelper.h"
#include "battle/view/taunts/TauntsPopupController.h"
#include "collection/PlayerWorld.h"
#include "engine/ui/Button.h"
#include "engine/ui/Templates.h"

namespace {

struct TauntsTest : testing::Test, PlayerWorld {
  TauntsPopupController* picker = nullptr;
  std::vector<std::string> chosen;

  void SetUp() override {
    picker = &Templates::Create<TauntsPopupController>("Battle/TauntsPopup", world->Root());
    picker->chosen.Add(picker, [this](const TQNonCon& taunt) { chosen.push_back(taunt.tauntText); });
  }
  void Open() {
    picker->LoadTauntsPopup();
    Wait(0.5);
  }
  std::vector<std::string> Shown(const char* part) const {
    std::vector<std::string> texts;
    picker->object().Visit([&](Object& object) {
      if (object.name == part && object.ActiveInHierarchy()) texts.push_back(object.Get<Text>()->GetText());
    });
    return texts;
  }
  void Say(const std::string& words) {
    for (TauntBubble* cell : picker->object().GetAllInChildren<TauntBubble>())
      if (cell->object().Find("tauntLabel")->Get<Text>()->GetText() == words)
        return cell->object().Get<Button>()->clicked();
    FAIL() << words;
  }
};

TEST_F(TauntsTest, WhatIsSaidMostComesFirstAndIsKept) {
  Open();
  EXPECT_EQ(Shown("categoryText").front(), "Classic");
  for (const char* words : {"Thanks!", "Hello!", "Hello!"}) {
    Say(words);
    Say(words);  // on its way out already
    Wait(0.5);
    EXPECT_FALSE(picker->object().ActiveSelf());
    Open();
    picker->TauntCategorySelected("Classic");
  }
  EXPECT_EQ(chosen, (std::vector<std::string>{"Thanks!", "Hello!", "Hello!"}));
  EXPECT_EQ(Shown("categoryText").front(), "Frequently Used");
  picker->TauntCategorySelected("Frequently Used");
  world->Step(0.05);
  EXPECT_EQ(Shown("tauntLabel"), (std::vector<std::string>{"Hello!", "Thanks!"}));
}

TEST_F(TauntsTest, OneSentAfterTheMatchWaitsForTheOpponent) {
  const auto taunt = DatabaseManager::GetNonConWithKey("classic_hello");
  TauntHelper::SendPostGameTaunt(*taunt, "4711");
  Json received;
  WaitUntil([&] {
    received = host.database.Read(DataPath("friend_challenges/4711"));
    return received.is_object();
  });
  ASSERT_EQ(received.size(), 1);
  const Json& record = *received.begin();
  EXPECT_EQ(record["id"], received.begin().key());
  EXPECT_EQ(record["tauntID"], "classic_hello");
  EXPECT_EQ(record["type"], "text");
  EXPECT_EQ(record["custId"], player->custId);
  EXPECT_GT(record["timestamp"], 0);
}

TEST(TauntBubble, LongOnesTakeTwoLines) {
  EXPECT_EQ(TauntBubble::InLines("Twenty letters, yes."), "Twenty letters, yes.");
  EXPECT_EQ(TauntBubble::InLines("You are about to go extinct."), "You are about\nto go extinct.");
  EXPECT_EQ(TauntBubble::InLines("Incomprehensibilities abound"), "Incomprehensibilities abound");
}

}  // namespace
