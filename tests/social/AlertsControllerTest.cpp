#include "social/AlertsController.h"

#include "account/Customer.h"
#include "social/alerts/AlertsManager.h"
#include "ui/GameScreenTest.h"

namespace {

struct AlertsControllerTest : GameScreenTest {
  AlertsManager& inbox = Customer::Instance()->Get<AlertsManager>();
  void Receive(const Alerts::Alert& alert) {
    host.Change([&] { host.alerts.Send(Customer::Instance()->custId, alert, host.Now()); });
  }
  int Rows() const { return world->Find<AlertsController>()->GetNumberOfCells(*world->Find<ListView>()); }
};

TEST_F(AlertsControllerTest, AnswersMoveAlertsToTheReadOnes) {
  host.store.Run("INSERT INTO follow VALUES (1001, ?, 0)", player->custId);  // as who asks to be a friend
  Receive({.type = Alerts::FriendRequest, .sender = "1001"});
  Receive({.type = Alerts::ReferralUsed, .sender = "1002"});
  inbox.GetAlerts();
  Wait(1);
  Open("AlertsScene");
  EXPECT_EQ(Rows(), 2);
  Press("acceptButton");
  Wait(1);
  EXPECT_EQ(Rows(), 1);
  EXPECT_EQ(inbox.UnreadCount(), 1);
  EXPECT_EQ(host.store.Value<int>("SELECT count(*) FROM follow WHERE follower = ? AND followed = 1001",
                                  Customer::Instance()->custId),
            1);

  Press("readAllButton");
  EXPECT_EQ(Rows(), 0);
  EXPECT_EQ(inbox.UnreadCount(), 0);
  world->Find<TabBarController>()->ButtonTwoPressed();
  EXPECT_EQ(Rows(), 2);
  Press("clearAllButton");
  EXPECT_EQ(Rows(), 0);
  EXPECT_TRUE(inbox.alerts.empty());
}

TEST_F(AlertsControllerTest, AFingerAnswersWhomItMeant) {
  const auto follows = [&](const char* other) {
    return host.store.Has("SELECT 1 FROM follow WHERE follower = ? AND followed = ?", player->custId, other);
  };
  inbox.GetAlerts();
  Receive({.type = Alerts::FriendRequest, .sender = "1001"});
  Open("AlertsScene");
  const Vec2 first = world->Find("acceptButton")->rect.WorldRect().Center();
  Touch(InputEvent::Type::PointerDown, first);
  Receive({.type = Alerts::FriendRequest, .sender = "1002"});
  Wait(1);
  Touch(InputEvent::Type::PointerUp, first);
  Wait(1);
  EXPECT_TRUE(follows("1001"));
  EXPECT_FALSE(follows("1002"));

  Receive({.type = Alerts::FriendRequest, .sender = "1003"});
  WaitUntil([&] { return Rows() == 2; });
  Wait(0.2);
  Tap(first);
  Wait(1);
  EXPECT_FALSE(follows("1003")) << "it has just come to where the other one was";
  Tap(first);
  Wait(1);
  EXPECT_TRUE(follows("1003"));
}

TEST_F(AlertsControllerTest, FollowsTheInbox) {
  Open("AlertsScene");
  EXPECT_FALSE(world->Find("emptyState")) << "nobody knows yet";
  inbox.GetAlerts();
  EXPECT_TRUE(Appears("emptyState"));
  EXPECT_EQ(Rows(), 0);
  Receive({.type = Alerts::FriendRequest, .sender = "1001"});
  Wait(1);
  EXPECT_EQ(Rows(), 1);
  host.Change([&] { host.alerts.Settle(Customer::Instance()->custId, "1001", "", host.Now()); });
  Wait(1);
  EXPECT_EQ(Rows(), 0) << "it was taken back";
}

}  // namespace
