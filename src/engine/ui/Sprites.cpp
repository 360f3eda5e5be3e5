/*
 * Looks pictures up by name, remembers their sizes, and hands out textures made for the size that
 * is asked for. Find fills one entry for each name, and Load takes that entry to a texture in the
 * cache or has Draw make one. A large vector picture may first get a coarse texture while a thread
 * draws the sharp one; TakeSharpened, run as a frame system, then puts the result into the texture
 * that is already shown.
 */
#include "engine/ui/Sprites.h"

#include <charconv>

#include "engine/core/World.h"
#include "engine/data/Log.h"
#include "engine/draw/Background.h"
#include "engine/draw/Pictures.h"
#include "engine/ui/Assets.h"
#include "engine/ui/CoarsePictures.h"
#include "engine/ui/Markup.h"
#include "engine/ui/SceneChange.h"

namespace {
Vec2 SizeOf(const Texture& texture) {
  return {static_cast<float>(texture.Width()), static_cast<float>(texture.Height())};
}

// Only a bare number or one in px counts. "50%" gives 0, and SizeOfVector then draws the picture
// to measure it. The character at `end` can be read even if all was used up, as a std::string ends
// with a zero.
float Length(const Markup& picture, const char* attribute) {
  const std::string* text = picture.Find(attribute);
  float length = 0;
  if (!text) return 0;
  const auto [end, error] = std::from_chars(text->data(), text->data() + text->size(), length);
  const bool pixels = *end == '\0' || std::string_view(end) == "px";
  return error == std::errc() && pixels ? length : 0;
}

// As the file says: drawing it to find out takes long.
Vec2 SizeOfVector(const std::string& file) {
  const Markup picture = Markup::Load(file);
  const Vec2 size{Length(picture, "width"), Length(picture, "height")};
  return size.x > 0 && size.y > 0 ? size : SizeOf(*LoadPicture(file));
}
}  // namespace

Sprites::Sprites() {
  World& world = World::Current();
  world.frameSystems.Add([this] { TakeSharpened(); });
  world.lowMemory.Add([this] { textures.Drop(); });
}

// The entry exists before anything is loaded, so a name that fails is kept too, marked and with a
// size of 100 by 100, and isn't tried again. The pointer outlasts later additions: an
// unordered_map doesn't move its elements when it grows.
const Sprite* Sprites::Find(const std::string& name) {
  const auto [slot, added] = sprites.try_emplace(name);
  Sprite& sprite = slot->second;
  if (!added) return &sprite;
  sprite = {.name = name, .size = {100, 100}};
  try {
    const auto* file = Assets::Find("sprites", name);
    if (!file) throw std::runtime_error(fmt::format("there is no picture '{}'", name));
    sprite.file = file->string();
    sprite.isVector = file->extension() == ".svg";
    if (sprite.isVector) {
      sprite.size = SizeOfVector(sprite.file);
    } else {
      const TexturePtr texture = LoadPicture(sprite.file);
      sprite.size = SizeOf(*texture);
      // Measuring has loaded it already; this is the key under which Load looks for it.
      textures.Keep(sprite.file, texture);
    }
  } catch (const std::exception& error) {
    LogError("{}", error.what());
    sprite.missing = true;
  }
  return &sprite;
}

TexturePtr Sprites::Load(const Sprite& sprite, Vec2 pixels) {
  if (sprite.missing) return nullptr;
  // The larger ratio wins, so that both sides are covered: a sprite of 100 by 50 asked for at 150
  // by 100 gets the scale 2 and a width of 200.
  const float scale = std::max(pixels.x / sprite.size.x, pixels.y / sprite.size.y);
  const int width =
      sprite.isVector ? std::clamp(static_cast<int>(std::ceil(sprite.size.x * scale)), 1, 4096) : 0;
  const std::string key = sprite.isVector ? fmt::format("{}@{}", sprite.file, width) : sprite.file;
  if (TexturePtr known = textures.Find(key)) return known;
  try {
    return textures.Keep(key, Draw(sprite, width));
  } catch (const std::exception& error) {
    LogError("{}", error.what());
    sprites[sprite.name].missing = true;
    return nullptr;
  }
}

TexturePtr Sprites::Draw(const Sprite& sprite, int width) {
  constexpr float longWork = 40'000;  // pixels
  // The height follows from the sprite's proportions. At 100 by 50, a width of 200 makes 20,000
  // pixels and is drawn at once, a width of 400 makes 80,000 and may wait.
  const float pixels = static_cast<float>(width) * static_cast<float>(width) * sprite.size.y / sprite.size.x;
  if (!sharpensLater || !sprite.isVector || pixels < longWork) return LoadPicture(sprite.file, width);
  // One that is hardly wider serves as well: nobody sees the difference.
  for (const int more : {1, 2})
    if (TexturePtr alike = textures.Find(fmt::format("{}@{}", sprite.file, width + more))) return alike;
  // A screen that isn't seen yet waits for the sharp one.
  const bool hidden = World::Current().Get<SceneChange>().Covers();
  TexturePtr coarse = hidden ? Texture::Create(1, 1) : Coarse(sprite, width);
  World::Current().Get<CoarsePictures>().Add(coarse);
  // The thread gets its own copies of file name and width, so it depends on neither the sprite nor
  // this object.
  sharpenings.push_back({coarse, Background::Begin([file = sprite.file, width] {
                           TexturePtr sharp = LoadPicture(file, width);
                           sharp->Prepare();
                           return sharp;
                         })});
  return coarse;
}

// What is there already at another size, so that a picture that grows never gets worse first.
TexturePtr Sprites::Coarse(const Sprite& sprite, int width) const {
  const Texture* nearest = nullptr;  // the smallest that is large enough, or the largest
  textures.Visit([&](const std::string& key, const Texture& one) {
    const int has = nearest ? nearest->Width() : 0;
    // Until one is wide enough any wider one is better, after that only a narrower one that still
    // suffices. For a width of 150, the widths 50, 300 and 200 are taken in turn, and 200 stays.
    const bool nearer = has < width ? one.Width() > has : one.Width() >= width && one.Width() < has;
    if (nearer && key.starts_with(sprite.file + "@")) nearest = &one;
  });
  const int least = std::min(width / 4, 72);  // more takes too long for a frame
  if (!nearest || nearest->Width() < least) return LoadPicture(sprite.file, least);
  // No more of its pixels than will be seen: new memory takes long.
  constexpr size_t large = 1'000'000;
  // Only whole steps, rounded down: 350 pixels for a width of 100 give step 3 and a copy 116 wide.
  const int step = std::max(Texture::SizeOf(*nearest) > large ? 2 : 1, nearest->Width() / width);
  TexturePtr copy = Texture::Create(nearest->Width() / step, nearest->Height() / step);
  for (int y = 0; y < copy->Height(); ++y) {
    const uint32_t* row = nearest->Pixels() + static_cast<size_t>(y) * step * nearest->Width();
    for (int x = 0; x < copy->Width(); ++x) copy->At(x, y) = row[x * step];
  }
  copy->Changed();
  return copy;
}

void Sprites::TakeSharpened() {
  std::erase_if(sharpenings, [](Sharpening& one) {
    if (one.sharp.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return false;
    // Comes before get(), which throws what the thread threw: a picture that failed mustn't stay
    // among the coarse ones.
    World::Current().Get<CoarsePictures>().Remove(one.shown);
    Guarded("A sharper picture", [&] { one.shown->Take(*one.sharp.get()); });
    return true;
  });
  if (!sharpenings.empty()) World::Current().Get<SceneChange>().StillWaiting();
}
