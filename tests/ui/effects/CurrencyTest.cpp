#include "account/CurrencyContainerController.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "services/TestWorld.h"
#include "ui/effects/CollectingEffectController.h"
#include "ui/effects/ItemDisplayerV2.h"

namespace {

struct CurrencyTest : testing::Test, TestWorld {
  CurrencyTest() { InstallPlatform(); }
};

TEST_F(CurrencyTest, ItemsFlyIntoTheirCounterAndTheLastOneTells) {
  auto& currency =
      Templates::Create<CurrencyContainerController>("Effects/CurrencyContainerController", world->Root());
  currency.coinItemDisplayer->SetQuantity(1000);
  int finished = 0;
  CollectingEffectController::collectingEffectDelegate.Add(&currency, [&] { ++finished; });
  currency.CollectCoins(50, 240, 0.5);  // four items, and a rest that no item carries
  currency.CollectGems(0, 10, 0);
  Wait(0.9);
  EXPECT_EQ(currency.coinItemDisplayer->Quantity(), 1000);
  Wait(2);
  EXPECT_EQ(currency.coinItemDisplayer->Quantity(), 1200);
  EXPECT_EQ(currency.coinItemDisplayer->label->GetText(), "1,200");
  EXPECT_EQ(finished, 1);

  currency.CollectCoins(100, 300, 0);  // two at once: each counts its own
  currency.CollectCoins(1, 2, 0);
  Wait(2);
  EXPECT_EQ(currency.coinItemDisplayer->Quantity(), 1502);
  EXPECT_EQ(finished, 3);

  currency.UpdateXpProgressBar(0.5f, 1, 120, 240);
  Wait(1.2);
  EXPECT_FLOAT_EQ(currency.object().Find("xpFill")->rect.AnchorMax().x, 0.5f);
}

}  // namespace
