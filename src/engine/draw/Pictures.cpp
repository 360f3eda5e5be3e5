#include "engine/draw/Pictures.h"

#include <fstream>
#include <stdexcept>

#include "engine/draw/Installed.h"

namespace {
Installed<PictureCodec> installed;

void Save(const std::string& file, const std::string& bytes) {
  std::ofstream out(file, std::ios::binary);
  if (!out.write(bytes.data(), static_cast<std::streamsize>(bytes.size())).flush()) {
    throw std::runtime_error("can't write picture " + file);
  }
}
}  // namespace

PictureCodec& PictureCodec::Get() { return installed.Get("PictureCodec"); }
void PictureCodec::Install(std::unique_ptr<PictureCodec> codec) { installed.Set(std::move(codec)); }

TexturePtr LoadPicture(const std::string& file, int width, int height) {
  std::ifstream in(file, std::ios::binary);
  std::string bytes{std::istreambuf_iterator<char>(in), {}};
  if (!in || bytes.empty()) throw std::runtime_error("can't read picture " + file);
  return PictureCodec::Get().Decode({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()}, file,
                                    width, height);
}

std::string EncodePng(const Texture& picture) {
  return PictureCodec::Get().EncodePng(picture.Width(), picture.Height(), picture.Pixels());
}

std::string EncodePng(const FrameBuffer& frame) {
  return PictureCodec::Get().EncodePng(frame.width, frame.height, frame.pixels.data());
}

void SavePng(const std::string& file, const Texture& picture) { Save(file, EncodePng(picture)); }
void SavePng(const std::string& file, const FrameBuffer& frame) { Save(file, EncodePng(frame)); }
