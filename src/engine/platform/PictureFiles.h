/*
 * Declares the codec that reads picture files into textures and writes pixels as PNG.
 */
#pragma once
#include "engine/draw/Pictures.h"

class PictureFiles : public PictureCodec {
 public:
  PictureFiles();
  TexturePtr Decode(std::span<const uint8_t> bytes, const std::string& name, int width, int height) override;
  std::string EncodePng(int width, int height, const uint32_t* premultiplied) override;
};
