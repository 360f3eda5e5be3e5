#include "cards/views/CurrencyCardManager.h"

#include "cards/CardWorld.h"
#include "cards/views/CurrencyCardCellView.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Templates.h"

namespace {

struct CurrencyCardManagerTest : testing::Test, CardWorld {
  static void SetUpTestSuite() { InstallPlatform(); }
  CurrencyCardManagerTest() {
    AppStaticData::Get().configuration.cdnPath = services->network->Address() + "cdn";
    SignIn();
  }
};

TEST_F(CurrencyCardManagerTest, PicturesThatDoNotShipAreAskedForOnce) {
  auto& card = Templates::Create<CurrencyCardManager>("Cards/CurrencyCardManager", world->Root());
  card.SetCurrencyAndQuantity("0", "250");
  EXPECT_EQ(card.frontImage->SpriteName(), "Cards/Currency/coinCard");
  card.SetCurrencyAndQuantity("0", "many");
  EXPECT_EQ(card.quantity, 250);

  card.object().SetActive(false);
  card.SetCurrencyAndQuantity("6003", "2");
  WaitUntil([&] { return services->preferences.Has("currency_6003"); });
  EXPECT_EQ(card.frontImage->fileKey, "");
  card.object().SetActive(true);
  WaitUntil([&] { return !card.frontImage->fileKey.empty(); });
  const std::string key = services->preferences.GetText("currency_6003");
  EXPECT_EQ(card.frontImage->fileKey, key);

  services->network->faults = {.offline = true, .only = "currency/"};
  card.SetCurrencyAndQuantity("4000", "5");
  card.SetCurrencyAndQuantity("6003", "1");
  EXPECT_EQ(card.frontImage->fileKey, key);
}

TEST_F(CurrencyCardManagerTest, ARowHidesThePlacesWithoutAReward) {
  auto& row = Templates::Create<CurrencyCardCellView>("Cards/CurrencyCardCellView", world->Root());
  row.SetData({{"0", "5"}, {"-1", "50"}});
  EXPECT_TRUE(row.rowCellViews[1]->container->ActiveSelf());
  EXPECT_FALSE(row.rowCellViews[2]->container->ActiveSelf());
}

}  // namespace
