#include "cards/views/FoilPicture.h"

#include "cards/CardWorld.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Sprites.h"

namespace {

struct FoilPictureTest : testing::Test, CardWorld {
  static void SetUpTestSuite() { InstallPlatform(); }
};

TEST_F(FoilPictureTest, ThreadsPaintTheSameFoil) {
  const TexturePtr atOnce = FoilPicture::Paint(CardRarityTier::MYTHIC, 0, 480);
  world->Get<Sprites>().sharpensLater = true;
  const TexturePtr later = FoilPicture::Resting(CardRarityTier::MYTHIC);
  const int plainWidth = later->Width();
  EXPECT_LT(plainWidth, 100);
  EXPECT_GT(later->At(0, 0) >> 24, 0u);  // its light is there from the first frame on
  const double end = Clock::RealSeconds() + 20;
  while (later->Width() == plainWidth && Clock::RealSeconds() < end) world->Step(0.01);
  ASSERT_EQ(later->Width(), atOnce->Width());
  EXPECT_TRUE(std::equal(atOnce->Pixels(), atOnce->Pixels() + Texture::SizeOf(*atOnce), later->Pixels()));
}

}  // namespace
