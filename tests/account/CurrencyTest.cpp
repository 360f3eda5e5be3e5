#include "account/Currency.h"
#include "account/CurrencyContainerController.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "services/TestWorld.h"
#include "ui/effects/CollectingEffectController.h"
#include "ui/effects/ItemDisplayerV2.h"
#include "ui/track/TrackProgress.h"

namespace {

struct CurrencyTest : testing::Test, TestWorld {
  CurrencyTest() { InstallPlatform(); }
};

TEST_F(CurrencyTest, ItemsFlyIntoTheirCounterAndTheLastOneTells) {
  auto& currency =
      Templates::Create<CurrencyContainerController>("Effects/CurrencyContainerController", world->Root());
  auto& coins = currency.Counter(Currency::coins);
  coins.SetQuantity(1000);
  int finished = 0;
  CollectingEffectController::collectingEffectDelegate.Add(&currency, [&] { ++finished; });
  currency.Collect(Currency::coins, 243, 0.5);  // three of them fly with nobody
  currency.Collect(Currency::goldSpins, 10);    // which have no counter
  Wait(0.4);
  EXPECT_EQ(coins.Quantity(), 1003);
  Wait(4);
  EXPECT_EQ(coins.Quantity(), 1243);
  EXPECT_EQ(coins.label->GetText(), "1,243");
  EXPECT_EQ(finished, 1);

  currency.Collect(Currency::coins, 300, 0);  // two at once: each counts its own
  currency.Collect(Currency::coins, 2, 0);
  Wait(5);
  EXPECT_EQ(coins.Quantity(), 1545);
  EXPECT_EQ(finished, 3);

  ItemDisplayerV2& experience = currency.Counter(Currency::experience);
  experience.SetQuantity(190);
  currency.ShowProgress(Currency::experience, {.points = 220, .previous = 200, .next = 240}, 1);
  currency.Collect(Currency::experience, 30, 0);
  Wait(5);
  EXPECT_EQ(experience.label->GetText(), "220");
  EXPECT_FLOAT_EQ(currency.object().Find("xpFill")->rect.AnchorMax().x, 0.5f);
}

}  // namespace
