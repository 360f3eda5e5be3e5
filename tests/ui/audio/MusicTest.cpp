#include "engine/platform/AudioDevice.h"
#include "engine/ui/Assets.h"
#include "services/TestWorld.h"
#include "ui/audio/MusicManager.h"
#include "ui/audio/Sounds.h"

namespace {

struct MusicTest : testing::Test, TestWorld {
  MusicManager& music = *MusicManager::Instance();
};

TEST_F(MusicTest, FadesOutAndGoesOnWhereItWas) {
  music.CreateAndFadeInMusicOverTime(4);
  Wait(2);
  EXPECT_NEAR(music.Volume(), 0.5, 0.1);
  Wait(8);
  music.FadeToPause();
  Wait(1);
  music.FadeUp();  // changed its mind
  Wait(3);
  EXPECT_TRUE(music.Playing());
  EXPECT_FLOAT_EQ(music.Volume(), 1);
  music.FadeToPause();
  Wait(3);
  EXPECT_FALSE(music.Playing());
  const double stopped = music.Position();
  EXPECT_GT(stopped, 12);
  Wait(30);
  music.FadeUp();
  Wait(2);
  EXPECT_NEAR(music.Position(), stopped + 2, 0.3);
}

TEST_F(MusicTest, VolumesLastAndADeviceChangeLeavesABattlesMusicToIt) {
  music.SetMusicVolume(0.25f);
  music.SetEffectsVolume(2);
  EXPECT_FLOAT_EQ(MusicManager::MusicVolume(), 0.25f);
  EXPECT_FLOAT_EQ(MusicManager::EffectsVolume(), 1);

  int told = 0;
  music.audioConfigChanged.Add([&] { ++told; });
  music.CreateAndFadeInMusicOverTime(1);
  Wait(10);
  music.DeviceChanged();
  Wait(2);
  EXPECT_LT(music.Position(), 3);
  EXPECT_EQ(told, 0);
  world->scenes.exists = [](const std::string&) { return true; };
  world->scenes.build = [](const std::string&, Object&) {};
  world->scenes.Load("TutorialGameScene");
  Wait(0.2);
  music.DeviceChanged();
  EXPECT_EQ(told, 1);
  Wait(2.2);
  EXPECT_FALSE(music.Playing());  // it rests until the battle is over
  world->scenes.Load("HomeScreen");
  Wait(2);
  EXPECT_TRUE(music.Playing());
  EXPECT_FLOAT_EQ(music.Volume(), 1);
}

TEST_F(MusicTest, EverySoundCanBePlayed) {
  const auto names = Assets::List("sounds");
  EXPECT_GE(names.size(), 20u);
  for (const std::string& name : names) EXPECT_TRUE(Sounds::Clip(name)) << name;
}

}  // namespace
