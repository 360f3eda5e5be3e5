#include "engine/data/Files.h"
#include "engine/platform/Platform.h"

#include <SDL.h>
#include <SDL_image.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/draw/Font.h"
#include "engine/draw/Pictures.h"
#include "engine/platform/Application.h"
#include "engine/platform/AudioDevice.h"
#include "engine/platform/FontFiles.h"
#include "engine/platform/Window.h"
#include "engine/ui/TextField.h"

namespace {

const std::string Fonts = ProjectRoot().string() + "/assets/fonts/";

class Platform : public testing::Test {
 protected:
  Platform() { InstallPlatform(); }

  static TexturePtr Decode(const std::string& bytes, int width = 0, int height = 0) {
    return PictureCodec::Get().Decode({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()}, "a.pic",
                                      width, height);
  }
  template <class Action>
  static std::string ErrorOf(Action action) {
    try {
      action();
    } catch (const std::exception& error) {
      return error.what();
    }
    return "no error";
  }
};

}  // namespace

TEST_F(Platform, PicturesSurviveWritingAndReading) {
  Texture picture(3, 2);
  picture.At(0, 0) = 0xff102030;
  picture.At(2, 1) = 0x80402010;
  TexturePtr read = Decode(EncodePng(picture));
  ASSERT_EQ(read->Width(), 3);
  EXPECT_TRUE(std::equal(picture.Pixels(), picture.Pixels() + 6, read->Pixels()));
}

TEST_F(Platform, ReadsWhatCamerasAndServersSend) {
  std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> photo(
      SDL_CreateRGBSurfaceWithFormat(0, 16, 8, 32, SDL_PIXELFORMAT_ARGB8888), SDL_FreeSurface);
  SDL_FillRect(photo.get(), nullptr, 0xffff0000);
  std::string jpeg(10000, '\0');
  IMG_SaveJPG_RW(photo.get(), SDL_RWFromMem(jpeg.data(), static_cast<int>(jpeg.size())), 1, 95);
  const TexturePtr read = Decode(jpeg);
  EXPECT_EQ(read->Width(), 16);
  EXPECT_GT(read->At(8, 4) >> 16 & 255, 240u);
  const std::string_view webp(
      "RIFF\x1a\0\0\0WEBPVP8L\x0d\0\0\0\x2f\0\0\0\x10\x07\x10\x11\x11\x88\x88\xfe\x07\0", 34);
  EXPECT_EQ(Decode(std::string(webp))->Width(), 1);
}

TEST_F(Platform, VectorPicturesFitTheAskedSize) {
  std::string svg = R"(<svg xmlns="http://www.w3.org/2000/svg" width="20" height="10" viewBox="0 0 20 10">
                       <rect width="20" height="10" fill="#ff0000"/></svg>)";
  struct {
    int askedWidth, askedHeight, width, height;
  } cases[] = {{0, 0, 20, 10}, {200, 0, 200, 100}, {0, 50, 100, 50}, {60, 60, 60, 30}};
  for (auto& expected : cases) {
    TexturePtr picture = Decode(svg, expected.askedWidth, expected.askedHeight);
    EXPECT_EQ(picture->Width(), expected.width);
    EXPECT_EQ(picture->Height(), expected.height);
    EXPECT_EQ(picture->At(picture->Width() / 2, picture->Height() / 2), 0xffff0000);
  }
}

// What is unpacked fills the memory, so the size counts that the file says, whatever else it says.
TEST_F(Platform, HugePicturesAreRefusedUnread) {
  const std::string jpeg("\xff\xd8\xff\xe0\0\x04zz\xff\xc0\0\x11\x08\x75\x30\x75\x30", 17);
  for (const std::string& bytes :
       {std::string("<svg width='30000' height='30000'><rect width='9' height='9'/></svg>"),
        std::string("\x89PNG\r\n\x1a\n\0\0\0\x0dIHDR\0\0\x75\x30\0\0\x75\x30", 24), jpeg,
        std::string("RIFF\x1a\0\0\0WEBPVP8X\x0a\0\0\0\0\0\0\0\x2f\x75\0\x2f\x75\0", 30)})
    EXPECT_EQ(ErrorOf([&] { Decode(bytes); }), "picture a.pic: too large") << bytes;
  const TexturePtr nested = Decode("<svg width='8' height='4'><svg width='9000' height='9000'/></svg>");
  EXPECT_LE(nested->Width(), 8);
}

TEST_F(Platform, BrokenFilesAreNamed) {
  for (std::string bytes : {"", "nonsense", "\x89PNG\r\n\x1a\n", "<svg width='1e9' height='9'/>"}) {
    EXPECT_NE(ErrorOf([&] { Decode(bytes); }).find("a.pic"), std::string::npos) << bytes;
  }
  EXPECT_NE(ErrorOf([] { LoadPicture("missing.png"); }).find("missing.png"), std::string::npos);
  EXPECT_NE(ErrorOf([] { FontLibrary::Get().Open(__FILE__, 20); }).find("PlatformTest"), std::string::npos);
}

TEST_F(Platform, FontsMeasureKernAndFallBack) {
  FontFiles own;  // other tests keep their fallbacks
  FontLibrary& fonts = own;
  EXPECT_FALSE(fonts.Open(Fonts + "Sora-Bold.otf", 40)->Has(U'Ж'));
  fonts.SetFallbacks({Fonts + "NotoSans-Bold.ttf"});
  FontFacePtr face = fonts.Open(Fonts + "Sora-Bold.otf", 40);
  EXPECT_TRUE(face->Has(U'Ж'));
  EXPECT_NE(face->Find(U'Ж').atlas, nullptr);
  EXPECT_LT(face->Kerning(U'A', U'V'), -0.5f);
  EXPECT_EQ(face->Find(U' ').atlas, nullptr);
  EXPECT_GT(face->Find(U' ').advance, 4);

  const Glyph& letter = face->Find(U'H');
  EXPECT_NEAR(letter.rect.Bottom(), 1, 1) << "stands on the baseline";
  EXPECT_LT(-letter.rect.y, face->Ascent());
  const Glyph& outlined = fonts.Open(Fonts + "Sora-Bold.otf", 40, 3)->Find(U'H');
  EXPECT_NEAR(outlined.rect.width, letter.rect.width + 6, 1);
  EXPECT_EQ(outlined.advance, letter.advance);
}

TEST_F(Platform, SizesOfTextThatNobodyShowsAreForgotten) {
  const auto letter = [](float size) {
    return FontLibrary::Get().Open(Fonts + "Sora-Bold.otf", size, 2.5f)->Find(U'W').atlas;
  };
  const std::weak_ptr<Texture> gone = letter(110);
  const TexturePtr shown = letter(111);
  for (int size = 112; size < 130; ++size) letter(static_cast<float>(size));
  EXPECT_TRUE(gone.expired());
  EXPECT_GT(shown->Width(), 0);
}

TEST_F(Platform, FingersBecomePointersAndEndWithTheFocus) {
  Window window("test", 200, 100);
  window.TakeEvents();
  auto finger = [](uint32_t type, SDL_FingerID id, float x, float y) {
    SDL_Event event{};
    event.tfinger = {.type = type, .fingerId = id, .x = x, .y = y};
    SDL_PushEvent(&event);
  };
  finger(SDL_FINGERDOWN, 77, 0.5f, 0.5f);
  finger(SDL_FINGERDOWN, 99, 0.25f, 0.5f);
  finger(SDL_FINGERUP, 77, 0.5f, 0.5f);
  SDL_Event event{};
  event.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST};
  SDL_PushEvent(&event);
  event = {};
  event.key = {.type = SDL_KEYDOWN, .keysym = {.sym = SDLK_AC_BACK}};
  SDL_PushEvent(&event);

  using Type = InputEvent::Type;
  std::vector<InputEvent> events = window.TakeEvents();
  ASSERT_EQ(events.size(), 6u);
  EXPECT_EQ(events[0].type, Type::PointerDown);
  EXPECT_EQ(events[0].pointer, 0);
  EXPECT_EQ(events[0].position, (Vec2{100, 50}));
  EXPECT_EQ(events[1].pointer, 1);
  EXPECT_EQ(events[2].type, Type::PointerUp);
  EXPECT_EQ(events[3].type, Type::PointerCancel);
  EXPECT_EQ(events[3].pointer, 1);
  EXPECT_EQ(events[4].type, Type::FocusLost);
  EXPECT_EQ(events[5].key, "Escape");
}

TEST_F(Platform, TheGameEndsWhileSomebodyTypes) {
  Application application({.title = "test"});
  World& world = application.GameWorld();
  auto& field = world.Root().AddChild("field").Add<TextField>();
  world.Step(0.1);
  field.TakeFocus();
  EXPECT_TRUE(field.Focused());
}

// As after a headset was gone for a moment: nothing tells the game that it is back.
TEST_F(Platform, SoundComesBackWithThePlayer) {
  const auto playOn = [](const char* driver) { setenv("SDL_AUDIODRIVER", driver, 1); };
  playOn("dummy");
  Application application({.title = "test"});
  auto& sound = application.GameWorld().Get<AudioDevice>();
  ASSERT_TRUE(sound->Silent());
  setenv("SDL_DISKAUDIOFILE", "/dev/null", 1);
  playOn("disk");
  for (const uint32_t type : {SDL_WINDOWEVENT, SDL_QUIT}) {
    SDL_Event event{};
    event.window = {.type = type, .event = SDL_WINDOWEVENT_FOCUS_GAINED};
    SDL_PushEvent(&event);
  }
  application.Run();
  EXPECT_FALSE(sound->Silent());
  playOn("dummy");  // the other tests stay silent
}
