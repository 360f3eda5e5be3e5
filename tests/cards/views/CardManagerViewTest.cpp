#include "cards/views/CardManagerView.h"

#include "account/Customer.h"
#include "cards/CardWorld.h"
#include "cards/views/DragRotator.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Templates.h"
#include "ui/images/ImageManager.h"

namespace {

struct CardManagerViewTest : testing::Test, CardWorld {
  static void SetUpTestSuite() { InstallPlatform(); }
  CardManagerViewTest() {
    AppStaticData::Get().configuration.cdnPath = services->network->Address() + "cdn";
    Enter("1");
  }

  CardManagerView& Make(const std::string& layout = "Cards/CardView") {
    return Templates::Create<CardManagerView>(layout, world->Root());
  }
  static CardModel Card(const std::string& code) { return DatabaseManager::GetCardModelWithCode(code); }
  static void Own(const std::string& code) {
    CardSummaryManager::Instance()->SetCardOwnedIfNotAlready(Card(code)->id);
  }
  void WaitForPictures() {
    WaitUntil([] { return ImageManager::Instance()->Loading() == 0; });
    Wait(0.5);
  }
  static float GreyOf(const Ref<Image>& image) { return image->material ? image->material->greyscale : 0; }
};

TEST_F(CardManagerViewTest, ACardThatCameUnseenIsThereOnceItIsShown) {
  Object& panel = world->Root().AddChild("panel");
  auto& view = Templates::Create<CardManagerView>("Cards/SmallCardView", panel);
  panel.SetActive(false);
  view.LoadCardModel(Card("CLOWNFISH"));
  panel.SetActive(true);
  view.LoadCardModel(Card("CLOWNFISH"));
  EXPECT_EQ(view.frontFace->nameText->GetText(), "CLOWNFISH");
}

TEST_F(CardManagerViewTest, EachRarityHasItsFrameAndGem) {
  const struct {
    const char *card, *layout, *frame, *gem;
  } cases[] = {
      {"CLOWNFISH", "Cards/CardView", "Cards/Frames/SEA_frame", nullptr},
      {"CLOWNFISH", "Cards/SmallCardView", "Cards/Frames/SEA_frame_small", nullptr},
      {"BLUETANG", "Cards/CardView", "Cards/Frames/SEA_frame", "Cards/Rarity/rarityRare"},
      {"MONALISA", "Cards/SmallCardView", "Cards/Special Frames/ARTS_Frame_Legendary",
       "Cards/Rarity/rarityLegendary"},
      {"RAINFOREST", "Cards/CardView", "Cards/Special Frames/LOL_Frame_Fusion", "Cards/Rarity/fusion_2"},
      {"SOLARSYSTEM", "Cards/CardView", "Cards/Special Frames/SPA_Frame_Fusion_2", "Cards/Rarity/fusion_3"},
      {"BLACKHOLE", "Cards/CardView", "Cards/Special Frames/SPA_Frame_Mythic", "Cards/Rarity/rarityMythic"},
  };
  for (const auto& [code, layout, frame, gem] : cases) {
    CardManagerView& view = Make(layout);
    view.LoadCardModel(Card(code));
    EXPECT_EQ(view.frontFace->frameImage->SpriteName(), frame) << code;
    EXPECT_EQ(view.frontFace->rarityImage->object().ActiveSelf(), gem != nullptr) << code;
    if (gem) EXPECT_EQ(view.frontFace->rarityImage->SpriteName(), gem) << code;
    EXPECT_EQ(view.overlay->powerText->GetText(), std::to_string(Card(code)->power)) << code;
  }
}

TEST_F(CardManagerViewTest, WhatThePlayerLacksIsGreyAndMarked) {
  Own("CLOWNFISH");
  CardSummaryManager::Instance()->cardSummary[Card("CLOWNFISH")->id].count_protected = 1;
  CardManagerView& view = Make();
  view.LoadCardModel(Card("CLOWNFISH"));
  WaitForPictures();
  EXPECT_FALSE(view.needTag->ActiveSelf());
  EXPECT_TRUE(view.protectedImage->ActiveSelf());
  EXPECT_EQ(GreyOf(view.frontFace->mainImage), 0);

  view.LoadCardModel(Card("BLUETANG"));
  WaitForPictures();
  EXPECT_TRUE(view.needTag->ActiveSelf());
  EXPECT_FALSE(view.protectedImage->ActiveSelf());
  for (const auto& part : {view.frontFace->mainImage, view.frontFace->frameImage, view.overlay->powerImage})
    EXPECT_EQ(GreyOf(part), 1);
  EXPECT_EQ(GreyOf(view.frontFace->collectionLogoImage), 0);
  EXPECT_FALSE(view.flippableObject->Enabled());
  view.flippableObject->Flip();
  EXPECT_TRUE(view.flippableObject->dragRotator->Enabled()) << "as a finger has leant it, it comes back";

  view.forceOwned = true;
  view.LoadCardModel(Card("SATURN"));
  WaitForPictures();
  EXPECT_EQ(GreyOf(view.frontFace->mainImage), 0);
  view.LoadCardModel(Card("CLOWNFISH"));
  EXPECT_FALSE(view.protectedImage->ActiveSelf()) << "it may be anybody's";
}

TEST_F(CardManagerViewTest, AReusedViewIgnoresThePicturesOfTheCardBefore) {
  const Customer player("uid");
  CardManagerView& view = Make("Cards/SmallCardView");
  services->network->faults = {.delay = 3, .only = "FISH"};
  view.LoadCardModel(Card("CLOWNFISH"));
  world->Step(0.1);
  view.CardRecycled();
  EXPECT_TRUE(view.frontFace->loadingImage->object().ActiveSelf());
  view.LoadCardModel(Card("SATURN"));
  WaitForPictures();
  const TexturePtr saturn = ImageManager::Instance()->textures.Find("card_SATURN_r");
  ASSERT_TRUE(saturn);
  EXPECT_EQ(view.frontFace->mainImage->NaturalSize().x, 390);
  EXPECT_GT(ImageManager::Instance()->textures.Count("card_SATURN_r"), 1);
  EXPECT_FALSE(view.frontFace->loadingImage->object().ActiveSelf());
}

TEST_F(CardManagerViewTest, WhatAListShowsStandsInForTheLargePicture) {
  const Customer player("uid");
  Make("Cards/SmallCardView").LoadCardModel(Card("SATURN"));
  WaitForPictures();
  services->network->faults = {.delay = 3, .only = "SATURN"};
  CardManagerView& view = Make();
  view.LoadCardModel(Card("SATURN"));
  const float small = view.frontFace->mainImage->NaturalSize().x;
  EXPECT_EQ(small, 390);
  Wait(1);  // the emblem has come
  EXPECT_FALSE(view.frontFace->loadingImage->object().ActiveSelf());
  EXPECT_FALSE(view.frontFace->Settled());
  WaitForPictures();
  EXPECT_GT(view.frontFace->mainImage->NaturalSize().x, small);
  EXPECT_TRUE(view.frontFace->Settled());
}

TEST_F(CardManagerViewTest, APictureThatDoesNotComeLeavesThePlaceholder) {
  const Customer player("uid");
  services->network->faults.offline = true;
  CardManagerView& view = Make();
  view.LoadCardModel(Card("CLOWNFISH"));
  WaitForPictures();
  EXPECT_TRUE(view.frontFace->loadingImage->object().ActiveSelf());
  EXPECT_EQ(view.frontFace->nameText->GetText(), "CLOWNFISH");
}

TEST_F(CardManagerViewTest, AFlipEndsOnTheOtherSideAndTellsOnce) {
  Own("CLOWNFISH");
  CardManagerView& view = Make();
  view.LoadCardModel(Card("CLOWNFISH"));
  FlippableObject& flip = *view.flippableObject;
  int first = 0, second = 0;
  flip.Flip([&](bool) { ++first; });
  world->Step(0.1);
  EXPECT_FALSE(view.backFaceObject->ActiveSelf());
  flip.Flip([&](bool) { ++second; });  // only takes the first one's place
  world->Step(0.2);
  EXPECT_TRUE(view.backFaceObject->ActiveSelf());
  Wait(1);
  EXPECT_FALSE(flip.frontFacing);
  EXPECT_EQ(std::pair(first, second), std::pair(0, 1));

  flip.FlipToFront();
  world->Step(0.1);
  flip.SetVisibleFace(true);
  Wait(1);
  EXPECT_TRUE(flip.frontFacing);
  EXPECT_FALSE(view.backFaceObject->ActiveSelf());
  EXPECT_TRUE(flip.object().rect.LocalRotation().IsIdentity());
}

TEST_F(CardManagerViewTest, ACardThatLiesFaceDownLeansAndStaysSo) {
  CardManagerView& view = Make();
  view.forceOwned = true;
  view.LoadCardModel(Card("CLOWNFISH"));
  view.flippableObject->SetVisibleFace(false);
  view.object().rect.SetAnchoredPosition({0, 300});  // as when the page below it is scrolled
  Wait(0.1);
  EXPECT_NE(view.flippableObject->object().rect.LocalRotation().Angles().x, 0);
  Wait(3);
  EXPECT_NEAR(view.flippableObject->object().rect.LocalRotation().Angles().y, 180, 0.1);
}

TEST_F(CardManagerViewTest, TheBackTellsAboutTheCardItShows) {
  SignIn();
  CardManagerView& view = Make();
  view.forceOwned = true;
  const auto turnUp = [&](const char* code) {
    DatabaseManager::KeepDYKText(Card(code)->id, "");  // yet to be fetched
    view.LoadCardModel(Card(code));
    view.flippableObject->SetVisibleFace(false);
  };
  turnUp("CLOWNFISH");
  const auto fact = [&] { return view.backFace->dykCopyText->GetText(); };
  WaitUntil([&] { return !fact().empty(); });
  const std::string first = fact();
  EXPECT_NE(first.find("clownfish"), first.npos);

  services->network->faults.delay = 1;
  turnUp("SATURN");
  EXPECT_EQ(fact(), "");
  WaitUntil([&] { return !fact().empty(); });
  EXPECT_NE(fact(), first);
}

}  // namespace
