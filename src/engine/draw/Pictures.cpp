/*
 * Passes decoding and encoding on to the one installed codec, which must be there before the first
 * picture is loaded or saved.
 */
#include "engine/draw/Pictures.h"

#include "engine/data/Files.h"
#include "engine/draw/Installed.h"

namespace {
Installed<PictureCodec> installed;
}  // namespace

PictureCodec& PictureCodec::Get() { return installed.Get("PictureCodec"); }
// Another call destroys the codec before it, and references from Get end with it.
void PictureCodec::Install(std::unique_ptr<PictureCodec> codec) { installed.Set(std::move(codec)); }

TexturePtr LoadPicture(const std::string& file, int width, int height) {
  const std::string bytes = ReadFile(file);
  return PictureCodec::Get().Decode({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()}, file,
                                    width, height);
}

std::string EncodePng(const Texture& picture) {
  return PictureCodec::Get().EncodePng(picture.Width(), picture.Height(), picture.Pixels());
}

std::string EncodePng(const FrameBuffer& frame) {
  return PictureCodec::Get().EncodePng(frame.width, frame.height, frame.pixels.data());
}

// Encoding comes first, so when it throws, the file hasn't been touched.
void SavePng(const std::string& file, const Texture& picture) { WriteFile(file, EncodePng(picture)); }
void SavePng(const std::string& file, const FrameBuffer& frame) { WriteFile(file, EncodePng(frame)); }
