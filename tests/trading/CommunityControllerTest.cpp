#include "trading/board/CommunityController.h"

#include "cards/ownership/CardSummaryManager.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "ui/GameScreenTest.h"
#include "ui/navigation/BottomTabBarController.h"
#include "ui/widgets/SearchContainerController.h"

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

// Others post and take back all the time; nothing could be pressed if rows moved for it.
TEST_F(CommunityControllerTest, OthersMoveNoRows) {
  const auto post = [&](const std::string& key, int author, int kind = RWPitlaneMessage::Want,
                        int card = 1101) {
    Write(key, {{"custId", std::to_string(author)},
                {"message", kind},
                {"time", host.Now()},
                {"data", {{"cmid", card}}}});
    Wait(1);
  };
  using Rows = std::vector<std::string>;
  const auto rows = [&] {
    Rows keys;
    for (const CellView* row : world->Find("scroller")->Get<ListView>()->ActiveCells())
      keys.push_back(row->key);
    return keys;
  };
  const auto waiting = [&] {
    const Object* button = world->Find("reloadButton");
    return button ? button->GetInChildren<Text>()->GetText() : "";
  };
  host.Change([&] { host.database.Write(DataPath("basecamp/general"), nullptr, host.Now()); });
  Board();
  Open("TradesScene");
  post("a", 2001);
  EXPECT_EQ(rows(), Rows{"a"}) << "nothing was there that could move";
  post("b", 2002);
  post("c", 2003, RWPitlaneMessage::Want, 1408);
  Write("a", nullptr);
  Wait(1);
  EXPECT_EQ(rows(), Rows{"a"});
  EXPECT_EQ(waiting(), "[NUMBER] NEW MESSAGES");
  Write("b", nullptr);
  Wait(1);
  EXPECT_EQ(waiting(), "1 NEW MESSAGE");
  Press("reloadButton");
  EXPECT_EQ(rows(), Rows{"c"});
  EXPECT_EQ(waiting(), "");

  Write("s",
        {{"custId", "2005"}, {"nickname", "KelpDiver"}, {"time", host.Now()}, {"data", {{"cmid", 1101}}}});
  world->Find<SearchContainerController>()->searchBar->SetText("kelp diver");
  Wait(1);
  EXPECT_EQ(rows(), Rows{"s"}) << "by its author, in other words";
  world->Find<SearchContainerController>()->searchBar->SetText(DatabaseManager::GetCardModel(1408)->name);
  Wait(1);
  EXPECT_EQ(rows(), (Rows{"c", "s"})) << "first the card itself";
  post("d", 2004);
  EXPECT_EQ(waiting(), "") << "a press would bring nothing";
  Board().Post(RWPitlaneMessage::Want, 1408);
  Wait(1);
  EXPECT_EQ(rows().size(), 3u) << "the player's own shows at once";

  Open("FriendsScene");
  world->Find<BottomTabBarController>()->ButtonPressedForIndex(3);
  post("e", 2001, RWPitlaneMessage::LookForFriends);
  post("f", 2002, RWPitlaneMessage::LookForFriends);
  EXPECT_EQ(rows(), (Rows{"2001", "2002"})) << "who comes later joins the end";
}

TEST_F(CommunityControllerTest, APostBearsItsAuthorsPresentName) {
  Board().Post(RWPitlaneMessage::Want, 1101);
  Wait(1);
  host.Change([&] { host.board.Rename(player->custId, "SeaDiver", host.Now()); });
  Wait(1);
  EXPECT_TRUE(
      std::ranges::count(Board().Posts(RWPitlaneMessage::Want), "SeaDiver", &RWPitlaneMessage::nickname));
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
  const auto mayPost = [&](const CommunityController& asked) {
    asked.ShowPause(RWPitlaneMessage::Want, button, label, "POST");
    return button.Interactable();
  };
  EXPECT_TRUE(mayPost(board));
  board.Post(RWPitlaneMessage::Want, 1101);
  Wait(1);
  EXPECT_FALSE(mayPost(board));
  for (const RWPitlaneMessage& post : board.Posts(RWPitlaneMessage::Want))
    if (post.IsMine()) board.RemoveMessage(post);
  Wait(1);
  EXPECT_FALSE(mayPost(board));
  EXPECT_FALSE(mayPost(CommunityController(*player))) << "nor after a restart";
  Wait(300);
  EXPECT_TRUE(mayPost(board));
}

}  // namespace
