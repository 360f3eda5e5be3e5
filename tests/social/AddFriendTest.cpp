#include "app/AppStaticData.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/QrCode.h"
#include "engine/ui/TextField.h"
#include "services/Camera.h"
#include "social/friends/FriendRequests.h"
#include "ui/GameScreenTest.h"
#include "ui/widgets/SearchContainerController.h"

namespace {

TEST_F(GameScreenTest, ACodeLeadsToWhomItNames) {
  AppStaticData::Get().appLoaded = true;  // links open their scene at once
  Open("FriendsScene");
  Press("scanButton");
  ASSERT_TRUE(Appears("doneButton")) << "there is no picture yet";
  Press("doneButton");
  for (const char* code :
       {"https://cards.example/?pnAction=1&pnData=Friends&metadata=TideTurnersceneTab1", "TideTurner"}) {
    SavePng(Camera::Pictures() / "code.png", *QrCode(code));
    Press("scanButton");
    ASSERT_TRUE(Appears("sendInviteButton"));
    auto& search = *world->Find<SearchContainerController>();
    EXPECT_EQ(search.searchBar->GetText(), "TideTurner");
    search.Clear();
    Wait(1);
  }
  world->Find<SearchContainerController>()->searchBar->SetText("TideTurner");
  ASSERT_TRUE(Appears("sendInviteButton"));
  services->network->faults.offline = true;
  Press("sendInviteButton");
  EXPECT_TRUE(world->Find("leaveButton")) << "it waits for the connection";
  Press("leaveButton");
  EXPECT_FALSE(CanvasOverlay::Instance()->LoadingViewActive());
  services->network->faults.offline = false;
  Send<BlockUserRequest>(
      TQBlockedUser{*host.store.Value<int64_t>("SELECT id FROM customer WHERE nickname = 'TideTurner'")});
  WaitUntil([&] { return !world->Find("sendInviteButton"); });
  world->Find<SearchContainerController>()->Clear();
  Wait(1);
  SavePng(Camera::Pictures() / "code.png", *QrCode("https://cards.example/?referral=WAL7Q4X&from=SeaDiver"));
  Press("scanButton");
  WaitUntil([&] { return world->scenes.Active() == "HomeScreen"; });  // which answers invitations
}

}  // namespace
