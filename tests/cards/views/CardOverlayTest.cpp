#include "cards/views/CardOverlay.h"

#include "app/LocalisationManager.h"
#include "cards/CardWorld.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Templates.h"

namespace {

struct CardOverlayTest : testing::Test, CardWorld {
  static void SetUpTestSuite() { InstallPlatform(); }
  CardOverlay& overlay = Templates::Create<CardOverlay>("Cards/CardView", world->Root());

  void Show(int power, int energy, const std::string& abilityTitle = {}) {
    RWCardModel card = TestCard(1);
    card.power = power;
    card.energy = energy;
    card.albumKey = "SEA";
    card.abilityTitle = abilityTitle;
    overlay.LayoutForCardModel(std::make_shared<RWCardModel>(card));
  }
};

TEST_F(CardOverlayTest, NumbersTellWhetherTheyAreBetterThanUsual) {
  Show(10, 3);
  const Color usual = overlay.powerText->color;
  overlay.SetPower(12);
  overlay.SetEnergy(2);
  const Color better = overlay.powerText->color;
  EXPECT_EQ(overlay.energyText->color, better);
  overlay.SetPower(8);
  overlay.SetEnergy(4);
  EXPECT_EQ(overlay.energyText->color, overlay.powerText->color);
  EXPECT_NE(overlay.powerText->color, better);
  overlay.ResetValues();
  EXPECT_EQ(overlay.powerText->color, usual);
  EXPECT_EQ(overlay.powerText->GetText(), "10");
}

TEST_F(CardOverlayTest, InABattlePowerIsCountedThrough) {
  Show(3, 1);
  overlay.inGameMode = true;
  overlay.SetPower(6);
  EXPECT_EQ(overlay.currentPower, 3);
  world->Step(0.25);
  EXPECT_EQ(overlay.currentPower, 4);  // 4.5
  world->Step(0.3);
  EXPECT_EQ(overlay.powerText->GetText(), "6");
  overlay.SetPower(9);
  Show(5, 1);  // another card ends it
  Wait(1);
  EXPECT_EQ(overlay.currentPower, 5);
}

TEST_F(CardOverlayTest, TheAbilityIsShownWhereThereIsOne) {
  Show(1, 1, "Shoal");
  EXPECT_TRUE(overlay.ShowsAbility());
  EXPECT_EQ(overlay.abilityLozenge->SpriteName(), "Cards/CardOverlay/oceansAndSeasTxtContainer");
  Show(1, 1);
  EXPECT_FALSE(overlay.ShowsAbility());
}

TEST_F(CardOverlayTest, ASmallCardShowsWhenItsAbilityWorks) {
  auto& small = Templates::Create<CardOverlay>("Cards/SmallCardView", world->Root());
  for (const auto& [text, sign] : {std::pair(":return: :lock: a card, then :play: +2", "Text/return"),
                                   {":turnstart: +1:energy:", "Text/turnStart"},
                                   {"", ""}}) {
    RWCardModel card = TestCard(1);
    card.abilityText = text;
    small.LayoutForCardModel(std::make_shared<RWCardModel>(card));
    EXPECT_EQ(small.abilitySign->SpriteName(), sign);
    EXPECT_EQ(small.abilitySign->object().ActiveSelf(), *sign != '\0');
  }
}

TEST_F(CardOverlayTest, TokensBecomePictures) {
  const std::string text = ":play: +2:power: and +1:power/turn: :emu:";
  EXPECT_EQ(
      CardOverlay::WithIcons(text),
      "<sprite name=\"play\"> +2\u00A0<sprite name=\"power\"> and +1\u00A0<sprite name=\"power\"><sprite "
      "name=\"ppt\"> :emu:");
  LocalisationManager::Get().languageKey = "pt_BR";
  EXPECT_EQ(CardOverlay::WithIcons(":draw::lock:"), "<sprite name=\"draw_pt\"><sprite name=\"lock\">");
  LocalisationManager::Get().languageKey = "en_GB";
}

}  // namespace
