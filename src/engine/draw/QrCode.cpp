#include "engine/draw/QrCode.h"

#include <qrencode.h>

TexturePtr QrCode(const std::string& text, int pixelsOfADot) {
  constexpr int edge = 4;  // dots
  constexpr uint32_t black = 0xff000000, white = 0xffffffff;
  const std::unique_ptr<QRcode, decltype(&QRcode_free)> code(
      QRcode_encodeData(static_cast<int>(text.size()), reinterpret_cast<const unsigned char*>(text.data()), 0,
                        QR_ECLEVEL_M),
      &QRcode_free);
  if (!code) return nullptr;
  const int size = (code->width + 2 * edge) * pixelsOfADot;
  const TexturePtr picture = Texture::Create(size, size);
  for (int y = 0; y < size; ++y)
    for (int x = 0; x < size; ++x) {
      const int column = x / pixelsOfADot - edge, row = y / pixelsOfADot - edge;
      const bool inside = column >= 0 && row >= 0 && column < code->width && row < code->width;
      picture->At(x, y) = inside && code->data[row * code->width + column] & 1 ? black : white;
    }
  return picture;
}
