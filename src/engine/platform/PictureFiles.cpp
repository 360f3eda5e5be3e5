/*
 * Turns the bytes of picture files into textures, and pixels into PNG bytes, with SDL and
 * SDL_image. Textures hold colours multiplied by alpha while files hold them straight, so Decode
 * sends the pixels through Premultiplied and EncodePng through Straight. What goes wrong is thrown
 * by Fail with the picture's name.
 */
#include "engine/platform/PictureFiles.h"

#include <SDL_image.h>

#include "engine/platform/PictureHeader.h"

namespace {

using SurfacePtr = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;
constexpr int longestSide = 4096;

[[noreturn]] void Fail(const std::string& name, const std::string& why) {
  throw std::runtime_error(fmt::format("picture {}: {}", name, why));
}

// Adding 127 rounds to the nearest: a channel of 200 at alpha 128 gives 25727 / 255 = 100.
uint32_t Premultiplied(uint32_t pixel) {
  uint32_t alpha = pixel >> 24;
  auto channel = [&](int shift) { return ((pixel >> shift & 255) * alpha + 127) / 255 << shift; };
  return alpha << 24 | channel(16) | channel(8) | channel(0);
}

// The way back loses a little: 100 at alpha 128 gives 25564 / 128 = 199, not the 200 it came from.
// Alpha 0 would divide by zero, and a channel larger than its alpha would spill into its neighbour
// without the limit of 255.
uint32_t Straight(uint32_t pixel) {
  uint32_t alpha = pixel >> 24;
  if (alpha == 0) return 0;
  auto channel = [&](int shift) {
    return std::min(255u, ((pixel >> shift & 255) * 255 + alpha / 2) / alpha) << shift;
  };
  return alpha << 24 | channel(16) | channel(8) | channel(0);
}

// SDL keeps its last error for each thread, and threads that it didn't start have to let it go.
struct ThreadEnd {
  ~ThreadEnd() { SDL_TLSCleanup(); }
};

}  // namespace

PictureFiles::PictureFiles() { IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG | IMG_INIT_WEBP); }

TexturePtr PictureFiles::Decode(std::span<const uint8_t> bytes, const std::string& name, int width,
                                int height) {
  // Made when a thread first decodes, and destroyed when that thread ends.
  static thread_local const ThreadEnd end;
  // Two zeros ask for the picture's own size. It is read from the header, so one that is too large
  // is refused before it is unpacked.
  if (width == 0 && height == 0) {
    const PictureSize own = SizeInHeader(bytes);
    if (own.width <= 0 || own.height <= 0) Fail(name, "no picture with a size");
    if (std::max(own.width, own.height) > longestSide) Fail(name, "too large");
    // A vector picture holds to it.
    width = own.width;
    height = own.height;
  }
  SDL_RWops* reader = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
  if (!reader) Fail(name, SDL_GetError());
  bool vector = IMG_isSVG(reader);
  // Neither loader closes the reader, so it is closed once below, also when loading failed. Only
  // vector pictures use the size asked for.
  SurfacePtr loaded(vector ? IMG_LoadSizedSVG_RW(reader, width, height) : IMG_Load_RW(reader, 0),
                    SDL_FreeSurface);
  SDL_RWclose(reader);
  if (!loaded) Fail(name, IMG_GetError());
  // Whatever the file held, alpha is now in the top byte, where Premultiplied looks for it.
  SurfacePtr surface(SDL_ConvertSurfaceFormat(loaded.get(), SDL_PIXELFORMAT_ARGB8888, 0), SDL_FreeSurface);
  if (!surface) Fail(name, SDL_GetError());

  TexturePtr texture = Texture::Create(surface->w, surface->h);
  for (int y = 0; y < surface->h; y++) {
    auto* row =
        reinterpret_cast<const uint32_t*>(static_cast<const char*>(surface->pixels) + y * surface->pitch);
    std::transform(row, row + surface->w, &texture->At(0, y), Premultiplied);
  }
  texture->Changed();
  return texture;
}

std::string PictureFiles::EncodePng(int width, int height, const uint32_t* premultiplied) {
  SurfacePtr surface(SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888),
                     SDL_FreeSurface);
  if (!surface) Fail("to write", SDL_GetError());
  for (int y = 0; y < height; y++) {
    const uint32_t* row = premultiplied + static_cast<size_t>(y) * width;
    auto* to = reinterpret_cast<uint32_t*>(static_cast<char*>(surface->pixels) + y * surface->pitch);
    std::transform(row, row + width, to, Straight);
  }
  // Packing can't make a picture larger than its pixels by more than headers.
  std::string bytes(static_cast<size_t>(width) * height * 5 + 65536, '\0');
  // This writer can't grow: 100 x 100 pixels get 50000 + 65536 bytes of room.
  SDL_RWops* writer = SDL_RWFromMem(bytes.data(), static_cast<int>(bytes.size()));
  int failed = IMG_SavePNG_RW(surface.get(), writer, 0);
  // The position after writing is the length of the file, and has to be asked for before closing.
  auto size = SDL_RWtell(writer);
  SDL_RWclose(writer);
  if (failed) Fail("to write", IMG_GetError());
  bytes.resize(static_cast<size_t>(size));
  return bytes;
}
