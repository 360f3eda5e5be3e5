#include "engine/draw/QrCode.h"

#include <zbar.h>

namespace {

// As a camera reads it.
std::string Read(Texture& picture) {
  const int width = picture.Width(), height = picture.Height();
  std::string grey;
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) grey += static_cast<char>(picture.At(x, y) & 0xff);
  zbar::ImageScanner scanner;
  zbar::Image image(static_cast<unsigned>(width), static_cast<unsigned>(height), "Y800", grey.data(),
                    grey.size());
  scanner.scan(image);
  return image.symbol_begin() == image.symbol_end() ? "" : image.symbol_begin()->get_data();
}

TEST(QrCodeTest, CamerasReadWhatItSays) {
  for (const std::string& text :
       {std::string("A"), std::string("https://cards.example/open?referral=WAL7Q4X"), std::string(600, 'x')})
    EXPECT_EQ(Read(*QrCode(text, 4)), text);
  EXPECT_FALSE(QrCode(std::string(4000, 'x')));
}

}  // namespace
