/*
 * Draws texts as QR codes with one library and reads them from pictures with another.
 */
#include "engine/draw/QrCode.h"

#include <qrencode.h>
#include <zbar.h>

TexturePtr QrCode(const std::string& text, int pixelsOfADot) {
  constexpr int edge = 4;  // dots
  constexpr uint32_t black = 0xff000000, white = 0xffffffff;
  // The deleter gives the code back to its library on every way out.
  const std::unique_ptr<QRcode, decltype(&QRcode_free)> code(
      QRcode_encodeData(static_cast<int>(text.size()), reinterpret_cast<const unsigned char*>(text.data()), 0,
                        QR_ECLEVEL_M),
      &QRcode_free);
  if (!code) return nullptr;
  // The edge counts on both sides: 21 dots of 8 pixels make (21 + 8) * 8 = 232.
  const int size = (code->width + 2 * edge) * pixelsOfADot;
  const TexturePtr picture = Texture::Create(size, size);
  for (int y = 0; y < size; ++y)
    for (int x = 0; x < size; ++x) {
      // Negative within the left and top edge, where no dot may be looked up.
      const int column = x / pixelsOfADot - edge, row = y / pixelsOfADot - edge;
      const bool inside = column >= 0 && row >= 0 && column < code->width && row < code->width;
      // Only the lowest bit of a dot's byte says whether it is black.
      picture->At(x, y) = inside && code->data[row * code->width + column] & 1 ? black : white;
    }
  return picture;
}

std::string ReadQrCode(const Texture& picture) {
  std::string grey;
  const size_t size = static_cast<size_t>(picture.Width()) * picture.Height();
  grey.reserve(size);
  for (size_t i = 0; i < size; ++i)
    grey += static_cast<char>(picture.Pixels()[i] >> 8);  // green is near enough
  zbar::ImageScanner scanner;
  // Everything off, then QR codes on, so that a bar code in the picture isn't taken for the
  // answer.
  scanner.set_config(zbar::ZBAR_NONE, zbar::ZBAR_CFG_ENABLE, 0);
  scanner.set_config(zbar::ZBAR_QRCODE, zbar::ZBAR_CFG_ENABLE, 1);
  // The image borrows the grey bytes, which must stay unchanged until the scan is over.
  zbar::Image image(static_cast<unsigned>(picture.Width()), static_cast<unsigned>(picture.Height()), "Y800",
                    grey.data(), grey.size());
  scanner.scan(image);
  // Of several codes the first one found counts.
  return image.symbol_begin() == image.symbol_end() ? "" : image.symbol_begin()->get_data();
}
