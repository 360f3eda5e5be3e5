#include "social/profiles/ProfileViewController.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "social/profiles/ProfileSlot.h"
#include "ui/GameScreenTest.h"

namespace {

struct ProfileTest : GameScreenTest {
  Object* Part(const char* name) { return world->Find<ProfileViewController>()->object().Find(name); }
  void OpenOf(const std::string& customer) {
    ProfileViewController::Open(customer);
    ASSERT_TRUE(Appears("usernameLabel"));
    Wait(0.5);
  }
};

TEST_F(ProfileTest, OnlyOnesOwnHasPlacesToFill) {
  const std::string me = Customer::Instance()->custId;
  OpenOf(me);
  EXPECT_TRUE(world->Find("deckToggle"));
  EXPECT_TRUE(world->Find("cardsSection"));
  EXPECT_FALSE(world->Find("recentSection"));
  world->Find<ProfileViewController>()->Close();
  Wait(1);

  std::string other;
  host.Change([&] { other = host.customers.Enter("other", host.Now()); });
  OpenOf(other);
  EXPECT_EQ(Part("usernameLabel")->Get<Text>()->GetText(), host.customers.ShownNameOf(other));
  for (const char* part :
       {"deckToggle", "backgroundButton", "nameColourButton", "cardsSection", "avatarsSection"})
    EXPECT_FALSE(world->Find(part)) << part;
}

TEST_F(ProfileTest, WhatSomebodyWithoutANameHasAchievedIsNotThePlayers) {
  std::string guest;
  host.Change([&] {
    guest = host.customers.Enter("guest", host.Now());
    host.customers.GainXp(guest, 1'000'000, host.Now());
    host.achievements.Look(guest, "en_GB", host.Now());
  });
  OpenOf(guest);
  Part("recentSection")->GetInChildren<ProfileSlot>()->pressed();
  ASSERT_TRUE(Appears("AchievementDetailView"));
  EXPECT_FALSE(world->Find("notificationRow"));
}

TEST_F(ProfileTest, ASwitchTellsTheTruthAboutTheDeck) {
  OpenOf(Customer::Instance()->custId);
  auto* toggle = Part("deckToggle")->Get<Toggle>();
  EXPECT_TRUE(toggle->IsOn());
  services->network->faults = {.lostAnswers = 100, .only = "deckVisibility"};
  toggle->SetOn(false);
  WaitUntil([&] { return toggle->IsOn(); });
}

}  // namespace
