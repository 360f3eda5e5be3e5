#include "cards/views/CardScratchInputHandler.h"

#include "account/Customer.h"
#include "engine/ui/Image.h"
#include "services/TestWorld.h"

namespace {

struct CardScratchInputHandlerTest : testing::Test, TestWorld {
  Object& layer = world->Root().AddChild("layer");
  CardScratchInputHandler* scratch = nullptr;
  Image* image = nullptr;

  CardScratchInputHandlerTest() {
    layer.rect.SetSize({325, 220});
    image = &layer.Add<Image>();
    scratch = &layer.Add<CardScratchInputHandler>();
    scratch->cmid = 7;
  }
};

TEST_F(CardScratchInputHandlerTest, TheRestFadesOnceMostIsRubbedAway) {
  Customer player("uid");
  player.custId = "12";
  const Vec2 corner = layer.rect.WorldRect().Position();
  Pointer pointer;
  const auto rub = [&](float y) {
    pointer.position = corner + Vec2{-40, y};
    scratch->OnPointerDown(pointer);
    pointer.position = corner + Vec2{365, y};  // one event: the band has no gaps
    scratch->OnDrag(pointer);
    scratch->OnPointerUp(pointer);
  };
  rub(30);
  Wait(1);
  EXPECT_TRUE(layer.ActiveSelf());
  for (const float y : {75.0f, 120.0f, 165.0f}) rub(y);
  Wait(1);
  EXPECT_FALSE(layer.ActiveSelf());
}

}  // namespace
