#include "engine/draw/QrCode.h"

namespace {

TEST(QrCodeTest, CamerasReadWhatItSays) {
  for (const std::string& text :
       {std::string("A"), std::string("https://cards.example/open?referral=WAL7Q4X"), std::string(600, 'x')})
    EXPECT_EQ(ReadQrCode(*QrCode(text, 4)), text);
  EXPECT_FALSE(QrCode(std::string(4000, 'x')));
  EXPECT_EQ(ReadQrCode(Texture(100, 100)), "");
}

}  // namespace
