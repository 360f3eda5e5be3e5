#include "cards/decks/DeckSharingRequests.h"
#include "crafting/formulas/CraftingRequests.h"
#include "store/adverts/AdvertRequests.h"
#include "store/products/ProductRequests.h"
#include "ui/GameScreenTest.h"

// The game can ask more than its screens do, and is answered in full.
TEST_F(GameScreenTest, RequestsThatNoScreenSends) {
  const auto succeeds = [&](const auto& sent) {
    WaitUntil([&] { return sent.Ready(); });
    return sent.Value()->succeeded;
  };
  EXPECT_TRUE(succeeds(Send<FusionListRequest>())) << "jobs";
  EXPECT_TRUE(succeeds(Send<GetCuratedDeckCodeRequest>("1"))) << "one recommended deck";
  EXPECT_TRUE(succeeds(Send<VideoRewardsStatusRequest>())) << "adverts";
  const auto shown = Send<ShopRequestManager>(false);
  ASSERT_TRUE(succeeds(shown)) << "products without the hidden ones";
  EXPECT_TRUE(std::ranges::none_of(shown.Value()->answer, &RWProduct::hidden));
}
