#include "engine/core/Tween.h"
#include "engine/core/World.h"
#include "engine/data/Log.h"
#include "engine/platform/Platform.h"
#include "engine/ui/AssetFolder.h"
#include "engine/ui/Capture.h"
#include "engine/ui/Image.h"
#include "engine/ui/Line.h"
#include "engine/ui/Particles.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Snapshot.h"
#include "engine/ui/Sprites.h"
#include "engine/ui/Templates.h"
#include "engine/ui/TriggerVolume.h"

namespace {

constexpr const char* redSquare =
    "<svg xmlns='http://www.w3.org/2000/svg' width='40' height='20'><rect width='40' height='20' "
    "fill='#f00'/></svg>";

struct GraphicsTest : testing::Test {
  GraphicsTest() { InstallPlatform(); }
  World world;

  // One letter a pixel, for the strongest channel; a dot for none.
  static std::string Look(Object& object, float scale = 0.1f) {
    const TexturePtr picture = Capture::ToPicture(object, scale);
    std::string look;
    for (int y = 0; y < picture->Height(); ++y) {
      for (int x = 0; x < picture->Width(); ++x) {
        const uint32_t pixel = picture->At(x, y);
        const uint32_t red = pixel >> 16 & 255, green = pixel >> 8 & 255, blue = pixel & 255;
        look += (pixel >> 24) < 128 ? '.' : red >= green && red >= blue ? 'r' : green >= blue ? 'g' : 'b';
      }
      look += '/';
    }
    return look;
  }
};

TEST_F(GraphicsTest, WhatIsSeen) {
  const std::pair<const char*, const char*> cases[] = {
      {"<Image src='my cards/RED' size='40 20'/>", "rrrr/rrrr/"},
      {"<Image src='My Cards/Red.png' size='40 40' preserveAspect='true'/>", "..../rrrr/rrrr/..../"},
      {"<Image color='#00f' size='40 20' fill='horizontal' fillAmount='0.5'/>", "bb../bb../"},
      {"<Image color='#00f' size='40 20' fill='horizontal' fillOrigin='right' fillAmount='0.25'/>",
       "...b/...b/"},
      {"<Image color='#00f' size='20 40' fill='vertical' fillAmount='0.25'/>", "../../../bb/"},
      {"<Image color='#00f' size='40 40' fill='round' fillOrigin='top' fillAmount='0.25'/>",
       "..bb/..bb/..../..../"},
      {"<Image color='#00f' size='40 40' fill='round' fillOrigin='top' clockwise='false' fillAmount='0.75'/>",
       "bb../bb../bbbb/bbbb/"},
      {"<Image color='#00f' size='40 40' fill='half' fillOrigin='bottom' fillAmount='0.5'/>",
       "bb../bb../bb../bb../"},
      {"<Image color='#00f' size='40 40' fill='quarter' fillOrigin='topLeft' fillAmount='0.52'/>",
       "bbbb/.bbb/..bb/...b/"},
      {"<Panel fill='#0f0' size='60 60' radius='999'/>", ".gggg./gggggg/gggggg/gggggg/gggggg/.gggg./"},
      {"<Object size='40 20'><Object components='Mask' anchor='0 0 0.5 1'><Image color='#00f' size='90 "
       "90'/></Object></Object>",
       "bb../bb../"},
      {"<Object size='60 60'><Panel radius='999' fill='#0f0' components='Mask' showMask='false'>"
       "<Image color='#00f'/></Panel></Object>",
       ".bbbb./bbbbbb/bbbbbb/bbbbbb/bbbbbb/.bbbb./"},
      {"<Object size='40 20' opacity='0.3'><Image color='#00f'/></Object>", "..../..../"},
      {"<Object size='40 20'><Line points='-20 0 20 0' lineWidth='10' color='#0f0'/><Object/></Object>",
       "gggg/gggg/"},
  };
  for (auto& [layout, look] : cases) {
    AssetFolder assets({{"templates/Made.xml", layout}, {"sprites/My Cards/Red.svg", redSquare}});
    EXPECT_EQ(Look(Templates::Create("Made", world.Root())), look) << layout;
  }
}

TEST_F(GraphicsTest, AMissingPictureIsShownAndReportedOnce) {
  AssetFolder assets({{"templates/Made.xml", "<Image src='No/Such Thing' size='40 20'/>"}});
  const int errors = LoggedErrors();
  for (int i = 0; i < 3; ++i)
    EXPECT_EQ(Look(Templates::Create("Made", world.Root())).find('.'), std::string::npos);
  EXPECT_EQ(LoggedErrors(), errors + 1);
}

TEST_F(GraphicsTest, SlicedCornersKeepTheirSize) {
  AssetFolder assets({{"templates/Made.xml", "<Image src='Red' size='200 100' slice='5 6 7 8'/>"},
                      {"sprites/Red.svg", redSquare}});
  Templates::Create("Made", world.Root());
  DisplayList list;
  world.Get<Screen>().Record(list);
  ASSERT_EQ(list.quads.size(), 9u);
  EXPECT_EQ(list.quads[0].rect.Size(), (Vec2{5, 6}));
  EXPECT_EQ(list.quads[4].rect.Size(), (Vec2{188, 86}));
  EXPECT_EQ(list.quads[8].rect.Size(), (Vec2{7, 8}));
  EXPECT_FLOAT_EQ(list.quads[8].uv.Bottom(), 1);
}

TEST_F(GraphicsTest, VectorPicturesAreSharpAtRestAndNotRedrawnWhileTheyGrow) {
  AssetFolder assets(
      {{"templates/Made.xml", "<Image src='Red' size='200 100'/>"}, {"sprites/Red.svg", redSquare}});
  Object& made = Templates::Create("Made", world.Root());
  const auto width = [&] {
    DisplayList list;
    world.Get<Screen>().Record(list);
    return list.commands.at(0).texture->Width();
  };
  EXPECT_EQ(width(), 200);
  made.rect.SetScale(1.2f);
  EXPECT_EQ(width(), 200);
  made.rect.SetScale(1.3f);
  EXPECT_EQ(width(), 200);
  EXPECT_EQ(width(), 260);
}

TEST_F(GraphicsTest, ASnapshotIsOnePictureUntilSomethingInItChanges) {
  AssetFolder assets(
      {{"templates/Made.xml",
        "<Object size='60 40' snapshot='true' opacity='0.5'><Image color='#00f'/>"
        "<Image id='corner' color='#f00' anchor='topRight' size='20 20' position='20 0'/></Object>"}});
  Object& made = Templates::Create("Made", world.Root());
  Object& twin = Templates::Create("Made", world.Root());
  const auto picture = [&](size_t index = 0) {
    DisplayList list;
    world.Get<Screen>().Record(list);
    EXPECT_EQ(list.commands.size(), 2u);
    EXPECT_FLOAT_EQ(list.commands.at(index).opacity, 0.5f);
    return list.commands.at(index).texture;
  };
  const TexturePtr first = picture();
  EXPECT_EQ(first->Width(), 80) << "what sticks out belongs to it";
  EXPECT_EQ(first->At(10, 30), 0xff0000ffu);
  EXPECT_EQ(first->At(70, 10), 0xffff0000u);
  EXPECT_EQ(picture(1), first) << "equal ones share it";
  made.rect.SetAnchoredPosition({100, 50});
  made.rect.SetRotation(Rotation::Angles({0, 10, 90}));
  EXPECT_EQ(picture(), first);
  made.Find("corner")->Get<Image>()->color = Color::White();
  EXPECT_NE(picture(), first);
  EXPECT_EQ(picture(1), first);

  Object* corner = made.Find("corner");
  EXPECT_EQ(world.Get<Screen>().ObjectAt(corner->rect.WorldRect().Center()), corner);
  twin.Get<Snapshot>()->SetEnabled(false);
  DisplayList list;
  world.Get<Screen>().Record(list);
  EXPECT_EQ(list.commands.size(), 3u);
}

TEST_F(GraphicsTest, ParticlesLiveAndDie) {
  auto& particles = world.Root().AddChild("sparks").Add<Particles>();
  particles.burst = 5;
  particles.rate = 10;
  particles.duration = 1;
  particles.life = {0.5f, 0.5f};
  particles.Play();
  EXPECT_EQ(particles.Count(), 5u);
  world.Run(0.45, 0.05);
  EXPECT_GE(particles.Count(), 8u);
  world.Run(0.2, 0.05);
  EXPECT_LE(particles.Count(), 6u);  // the burst is gone
  world.Run(1, 0.05);
  EXPECT_FALSE(particles.Playing());
  EXPECT_EQ(particles.Count(), 0u);
}

TEST_F(GraphicsTest, LargeVectorPicturesGrowSharpWhileTheGameGoesOn) {
  AssetFolder assets({{"sprites/Sky.svg",
                       "<svg xmlns='http://www.w3.org/2000/svg' width='1080' height='1920'>"
                       "<rect width='1080' height='1920' fill='#00f'/></svg>"},
                      {"sprites/Torn.svg", "<svg width='40'\n height='20'><rect"}});
  auto& sprites = world.Get<Sprites>();
  sprites.sharpensLater = true;
  const Sprite& sky = *sprites.Find("Sky");
  EXPECT_EQ(sky.size, (Vec2{1080, 1920}));
  const TexturePtr shown = sprites.Load(sky, {1080, 1920});
  EXPECT_EQ(shown->Width(), 72);
  const double end = Clock::RealSeconds() + 20;
  while (shown->Width() == 72 && Clock::RealSeconds() < end) world.Step(0.01);
  EXPECT_EQ(shown->Width(), 1080);
  EXPECT_EQ(shown->At(9, 1900), 0xff0000ff);

  std::string log;
  const LogListener listener([&](LogLevel, const std::string& text) { log += text; });
  EXPECT_TRUE(sprites.Find("Torn")->missing);
  EXPECT_NE(log.find("Torn.svg:2"), std::string::npos) << log;
}

TEST_F(GraphicsTest, VolumesTellWhatComesIntoThem) {
  const auto add = [&](float x) -> TriggerVolume& {
    Object& object = world.Root().AddChild("volume");
    object.rect.SetAnchoredPosition({x, 0});
    return object.Add<TriggerVolume>();
  };
  TriggerVolume &tree = add(0), &attack = add(-300);
  int entries = 0;
  tree.entered.Add([&](TriggerVolume& other) { entries += &other == &attack; });
  TweenTo(attack, Property::AnchoredX, 300, 1);
  world.Run(2);
  EXPECT_EQ(entries, 1);
  TweenTo(attack, Property::AnchoredX, 0, 1);
  world.Run(2);
  EXPECT_EQ(entries, 2);
}

}  // namespace
