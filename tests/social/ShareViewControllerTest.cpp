#include "social/sharing/ShareViewController.h"

#include "engine/draw/Pictures.h"
#include "ui/GameScreenTest.h"

namespace {

struct ShareViewControllerTest : GameScreenTest {
  static RWDeck Deck() {
    RWDeck deck;
    deck.name = "Two fish";
    deck.cards = {DatabaseManager::GetCardModelWithCode("CLOWNFISH")->id, 0,
                  DatabaseManager::GetCardModelWithCode("BLUETANG")->id};
    return deck;
  }
};

TEST_F(ShareViewControllerTest, SendsThePictureOnceAllThatComesIsThere) {
  std::filesystem::path sent;
  struct Listener : Referable {
  } listener;
  Services::Current().shareSheet.shared.Add(&listener, [&](const auto& file) { sent = file; });
  ShareViewController::ShareDeck(Deck());
  auto* view = world->Find<ShareViewController>();
  ASSERT_TRUE(view);
  auto* share = view->object().Find("shareButton")->Get<Button>();
  world->Step(0.01);
  EXPECT_FALSE(share->Interactable());
  WaitUntil([&] { return share->Interactable(); });
  share->Click();
  WaitUntil([&] { return !sent.empty(); });
  const TexturePtr picture = LoadPicture(sent.replace_extension(".png").string());
  EXPECT_EQ(std::pair(picture->Width(), picture->Height()), std::pair(1080, 2190));
  Wait(1);
  EXPECT_FALSE(world->Find<ShareViewController>());
}

TEST_F(ShareViewControllerTest, AnEmptyDeckIsNotShared) {
  ShareViewController::ShareDeck({});
  EXPECT_FALSE(world->Find<ShareViewController>());
}

}  // namespace
