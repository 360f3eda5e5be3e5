#include "cards/db/CatalogueRequests.h"
#include "services/Services.h"
#include "social/alerts/AlertsManager.h"
#include "social/friends/FriendRequests.h"
#include "social/profiles/AvatarProfileController.h"
#include "social/profiles/SelectAvatarView.h"
#include "ui/GameScreenTest.h"

namespace {

struct PickersTest : GameScreenTest {
  PickersTest() {
    bool loaded = false;
    Send<NonConRequest>().Then(CanvasOverlay::Instance(), [&](const auto& request) {
      DatabaseManager::InsertNonCons(request->answer);
      loaded = true;
    });
    WaitUntil([&] { return loaded; });
  }
  // The place in view that shows it.
  ChoiceView* Face(const std::string& key) {
    ChoiceView* found = nullptr;
    world->Root().Visit([&](Object& object) {
      auto* view = object.Get<ChoiceView>();
      if (view && object.ActiveInHierarchy() && view->choice.key == key) found = view;
    });
    return found;
  }
  void Tap(const std::string& key) {
    ASSERT_TRUE(Face(key)) << key;
    Face(key)->object().Get<Button>()->Click();
    Wait(0.5);
  }
  Json Stored(const std::string& path) {
    Json value;
    bool read = false;
    Services::Current().database.Reference(path).Read([&](const DataSnapshot& snapshot) {
      value = snapshot.value;
      read = true;
    });
    WaitUntil([&] { return read; });
    return value;
  }
};

TEST_F(PickersTest, OnlyOwnFacesAreWornAndTheOthersSayHowToGetThem) {
  SelectAvatarView::Open();
  ASSERT_TRUE(Appears("choice"));
  const std::string worn = "cust_profiles/" + player->custId + "/avatar";
  Tap("classic_avatar_owl");
  EXPECT_EQ(Stored(worn), "classic_avatar_owl");
  Tap("avatar_axolotl");
  EXPECT_EQ(Stored(worn), "classic_avatar_owl");
  EXPECT_TRUE(Appears("doneButton")) << "told that it comes with level 2";
}

TEST_F(PickersTest, WhoeverAcceptsAFriendshipIsOfferedATradeAtOnce) {
  player->Get<AlertsManager>().GetAlerts();
  AvatarProfileController::LoadCustomerSummary("1001", world->Root());
  Press("friendButton");
  EXPECT_TRUE(Appears("tradeButton", 5));
}

TEST_F(PickersTest, ANameIsReportedOnceOnWhateverDevice) {
  bool found = false;
  std::string other, name;
  Send<SuggestFriendsRequest>("Tide").Then(CanvasOverlay::Instance(), [&](const auto& request) {
    found = true;
    other = std::to_string(request->answer.front().custId);
    name = request->answer.front().nickname;
  });
  WaitUntil([&] { return found; });
  AvatarProfileController::LoadCustomerSummary(other, world->Root());
  const auto press = [&](const Json& count) {
    Press("reportButton");
    Wait(0.5);
    EXPECT_EQ(Stored("reported_usernames/" + name), count);
  };
  for (const Json& count : {Json(1), Json(), Json(1)}) press(count);
  services->preferences.Delete(player->custId + "_reported_" + name);  // another device
  for (const Json& count : {Json(1), Json()}) press(count);
}

}  // namespace
