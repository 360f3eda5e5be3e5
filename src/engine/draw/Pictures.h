#pragma once
#include <memory>
#include <span>
#include <string>

#include "engine/draw/FrameBuffer.h"
#include "engine/draw/Texture.h"

// Reads SVG, PNG, JPEG and WebP pictures and writes PNG. All calls may come from any thread. Failures throw
// an exception that names the picture.
class PictureCodec {
 public:
  virtual ~PictureCodec() = default;

  // An SVG is drawn to fit `width` x `height` with its proportions kept; one of them 0 leaves it to the
  // other, both 0 take the file's own size. Other pictures keep their size.
  virtual TexturePtr Decode(std::span<const uint8_t> bytes, const std::string& name, int width = 0,
                            int height = 0) = 0;
  virtual std::string EncodePng(int width, int height, const uint32_t* premultiplied) = 0;

  static PictureCodec& Get();  // the installed one; throws std::logic_error before that
  static void Install(std::unique_ptr<PictureCodec> codec);
};

TexturePtr LoadPicture(const std::string& file, int width = 0, int height = 0);
std::string EncodePng(const Texture& picture);
std::string EncodePng(const FrameBuffer& frame);
void SavePng(const std::string& file, const Texture& picture);
void SavePng(const std::string& file, const FrameBuffer& frame);
