#include "trading/board/CommunityController.h"

#include "cards/ownership/CardSummaryManager.h"
#include "ui/GameScreenTest.h"

namespace {

struct CommunityControllerTest : GameScreenTest {
  void Write(const std::string& key, const Json& post) {
    host.Change([&] { host.database.Write(DataPath("basecamp/general/" + key), post, host.Now()); });
  }
  CommunityController& Board() {
    auto& board = Customer::Instance()->Get<CommunityController>();
    WaitUntil([&] { return board.initialDataLoaded; });
    Wait(1);
    return board;
  }
};

TEST_F(CommunityControllerTest, LeavesOutWhatMakesNoSense) {
  const Json card = {{"cmid", 1101}};
  Write("a", {{"custId", "1001"}, {"message", 0}, {"time", 1.5}, {"data", card}});
  Write("b", {{"custId", "1002"}, {"message", 0}, {"data", card}});
  Write("c", {{"custId", "1003"}, {"message", 0}, {"time", 5}});
  Write("d", {{"custId", "../x"}, {"message", 0}, {"time", 5}, {"data", card}});
  Write("e", {{"custId", "1004"}, {"message", 7}, {"time", 5}, {"data", card}});
  std::vector<std::string> keys;
  for (const RWPitlaneMessage& post : Board().Posts(RWPitlaneMessage::Want))
    if (post.key.size() == 1) keys.push_back(post.key);
  EXPECT_EQ(keys, (std::vector<std::string>{"a", "b"})) << "a strange time is now, none is long ago";
}

TEST_F(CommunityControllerTest, TakesBackOffersOfCardsThatAreGone) {
  Write("mine",
        {{"custId", Customer::Instance()->custId}, {"message", 1}, {"time", 5}, {"data", {{"cmid", 999}}}});
  Board();
  player->possessionsChanged();
  EXPECT_TRUE(std::ranges::none_of(Board().Posts(RWPitlaneMessage::Offer), &RWPitlaneMessage::IsMine));
}

TEST_F(CommunityControllerTest, WithoutALineTheBoardSaysWhyItTurns) {
  services->network->faults.offline = true;
  Open("TradesScene");
  EXPECT_NE(overlay.waiting, "");
  services->network->faults = {};
  Wait(5);
  EXPECT_EQ(overlay.waiting, "");
}

TEST_F(CommunityControllerTest, ThePauseBetweenPostsOutlivesThePost) {
  auto& board = Board();
  auto& button = world->Root().AddChild("button").Add<Button>();
  auto& label = world->Root().AddChild("label").Add<Text>();
  const auto mayPost = [&] {
    board.ShowPause(RWPitlaneMessage::Want, button, label, "POST");
    return button.Interactable();
  };
  EXPECT_TRUE(mayPost());
  board.Post(RWPitlaneMessage::Want, 1101);
  Wait(1);
  EXPECT_FALSE(mayPost());
  for (const RWPitlaneMessage& post : board.Posts(RWPitlaneMessage::Want))
    if (post.IsMine()) board.RemoveMessage(post);
  Wait(1);
  EXPECT_FALSE(mayPost());
  Wait(300);
  EXPECT_TRUE(mayPost());

  // The one between calls for friends also outlives a restart.
  board.Post(RWPitlaneMessage::LookForFriends);
  CommunityController(*player).ShowPause(RWPitlaneMessage::LookForFriends, button, label, "POST");
  EXPECT_FALSE(button.Interactable());
}

}  // namespace
