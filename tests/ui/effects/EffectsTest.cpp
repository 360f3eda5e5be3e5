#include "engine/core/Tweens.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Image.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "services/TestWorld.h"
#include "ui/effects/FloatAndWobbleTween.h"
#include "ui/effects/ImageFills.h"
#include "ui/effects/ParticleHandler.h"
#include "ui/effects/PieChart.h"
#include "ui/effects/ShakeOccasionallyTween.h"
#include "ui/effects/SpriteSwapAnimation.h"

namespace {

struct EffectsTest : testing::Test, TestWorld {
  EffectsTest() { InstallPlatform(); }
  Object& Make(const char* name = "thing") { return world->Root().AddChild(name); }
  template <class T>
  T& Make(const std::string& path) {
    return Templates::Create<T>(path, world->Root());
  }
};

TEST_F(EffectsTest, WhatMovesComesBackToItsPlace) {
  Object& floating = Make();
  floating.rect.SetAnchoredPosition({100, 50});
  auto& wobble = floating.Add<FloatAndWobbleTween>();
  Wait(7);
  const Vec2 away = floating.rect.AnchoredPosition();
  EXPECT_NE(away, (Vec2{100, 50}));
  EXPECT_LT((away - Vec2{100, 50}).Length(), 60);
  floating.SetActive(false);
  EXPECT_EQ(floating.rect.AnchoredPosition(), (Vec2{100, 50}));
  floating.SetActive(true);
  Wait(1);
  wobble.Stop();
  EXPECT_EQ(floating.rect.AnchoredPosition(), (Vec2{100, 50}));
  EXPECT_FALSE(IsTweening(floating));

  Object& shaking = Make();
  auto& shake = shaking.Add<ShakeOccasionallyTween>();
  Wait(20);
  shake.ShakeOnce();
  world->Step(0.05);
  EXPECT_NE(shaking.rect.AnchoredPosition(), Vec2{});
  shake.StopShakeLoop();
  EXPECT_EQ(shaking.rect.AnchoredPosition(), Vec2{});
}

TEST_F(EffectsTest, AChainFillsPieceByPieceFromEitherEnd) {
  Object& parent = Make();
  for (int i = 0; i < 4; ++i) parent.AddChild("piece").Add<Image>().fill = Image::Fill::Horizontal;
  auto& chain = parent.Add<ImageFillChain>();
  const auto fills = [&] {
    std::vector<float> amounts;
    for (auto& piece : parent.Children()) amounts.push_back(piece->Get<Image>()->fillAmount);
    return amounts;
  };
  chain.SetFillAmount(0.625f);
  EXPECT_EQ(fills(), (std::vector<float>{1, 1, 0.5f, 0}));
  chain.ReverseFillDirection();
  chain.SetFillAmount(0.25f);
  EXPECT_EQ(fills(), (std::vector<float>{0, 0, 0, 1}));
  EXPECT_EQ(parent.Child(0).Get<Image>()->origin, Image::Origin::Right);
  chain.ResetFillDirection();
  chain.SetFillAmount(0.25f);
  EXPECT_EQ(fills(), (std::vector<float>{1, 0, 0, 0}));
  EXPECT_EQ(parent.Child(0).Get<Image>()->origin, Image::Origin::Left);
}

TEST_F(EffectsTest, AFlipBookEndsAsItIsTold) {
  auto& image = Make().Add<Image>();
  auto& book = image.object().Add<SpriteSwapAnimation>();
  book.targetImage = image;
  book.sprites = {"Icons/Star", "Icons/Heart", "Icons/Gift"};
  book.framesPerSecond = 10;
  book.doubleUpFrames = true;
  book.PlayAnimation();
  world->Run(0.25, 0.05);
  EXPECT_EQ(image.SpriteName(), "Icons/Heart");
  world->Run(2, 0.05);
  EXPECT_EQ(image.SpriteName(), "Icons/Gift");
  book.willDisableWhenFinished = true;
  book.PlayAnimation();
  EXPECT_EQ(image.SpriteName(), "Icons/Star");
  world->Run(2, 0.05);
  EXPECT_FALSE(image.object().ActiveSelf());
}

TEST_F(EffectsTest, PieChart) {
  auto& chart = Make<PieChart>("Effects/PieChart");
  const Object &wedges = *chart.object().Find("wedges"), &labels = *chart.object().Find("labels");
  for (int round = 0; round < 2; ++round) {  // the second one replaces the first
    chart.SetPieChartValues({{"RARE", 3}, {"EPIC", 0}, {"MYTHIC", 1}},
                            {{"RARE", Color::Hex("#3FB4FF")}, {"MYTHIC", std::string("mythicTexture")}},
                            false);
    world->Step(0.1);
    ASSERT_EQ(wedges.ChildCount(), 3u);  // with the template
    EXPECT_FLOAT_EQ(wedges.Child(2).Get<Image>()->fillAmount, 0.25f);
    EXPECT_NEAR(wedges.Child(2).rect.Angle(), 90, 0.01);
    ASSERT_EQ(labels.ChildCount(), 2u);  // a single card needs no number
    EXPECT_EQ(labels.Child(1).Get<Text>()->GetText(), "3");
    EXPECT_NEAR(labels.Child(1).rect.AnchoredPosition().Length(), 110, 0.01);
  }
  chart.SetPieChartValues({{"RARE", 4}}, {}, false);
  world->Step(0.1);
  EXPECT_EQ(labels.Child(1).rect.AnchoredPosition(), Vec2{});
}

TEST_F(EffectsTest, AlbumColours) {
  EXPECT_EQ(AlbumColorableObject::ColourForAlbum("no such album"), Color::White());
  EXPECT_EQ(AlbumColorableObject::ColourForAlbum("SEA"), Color::Hex("#345EFD"));
  EXPECT_EQ(AlbumsData::GetColourForAlbum(AlbumsData::Album::History), Color::Hex("#FFDF00"));
  EXPECT_EQ(AlbumsData::GetColourForAlbum(static_cast<AlbumsData::Album>(99)), Color::White());
  auto& burst = Make<ParticleHandler>("Effects/CardSparkle");
  burst.Recolour("SEA");
  burst.SetAlpha(0.5f);
  ASSERT_FALSE(burst.particleSystems.empty());
  EXPECT_EQ(burst.particleSystems[0]->startColor, Color::Hex("#345EFD").WithAlpha(0.5f));
}

}  // namespace
