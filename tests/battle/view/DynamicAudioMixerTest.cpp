#include "battle/view/audio/DynamicAudioMixer.h"

#include "engine/platform/SoundClip.h"
#include "services/TestWorld.h"
#include "ui/audio/Sounds.h"

namespace {

using enum ArenaType;
using enum MusicLayer;

struct DynamicAudioMixerTest : testing::Test, TestWorld {
  DynamicAudioMixer& music = world->Root().Add<DynamicAudioMixer>();
  std::vector<SoundClipPtr> decoded;

  void SetUp() override {
    for (const char* album : {"LOL", "SEA", "SCI"})
      for (const char* layer : {"Calm", "Dramatic", "Winning"})
        decoded.push_back(Sounds::Clip(fmt::format("Music/{} {}", album, layer)));
    for (const SoundClipPtr& clip : decoded) clip->Frames();
  }
  void Begin(const char* album) {
    music.BeginArenaMusic(album);
    Wait(2.3);
  }
  float Total() const {
    float total = 0;
    for (const ArenaType arena : {LifeOnLand, OceansAndSeas, Science})
      for (const MusicLayer layer : {Calm, Dramatic, Winning}) total += music.VolumeOf(arena, layer);
    return total;
  }
  void ExpectOnly(ArenaType arena, MusicLayer layer) {
    EXPECT_FLOAT_EQ(music.VolumeOf(arena, layer), 1);
    EXPECT_FLOAT_EQ(Total(), 1);
  }
};

TEST_F(DynamicAudioMixerTest, TheScoreChoosesTheLayer) {
  Begin("SEA");
  for (const auto& [lead, layer] : {std::pair(26, Winning), {25, Calm}, {-26, Dramatic}, {-25, Calm}}) {
    music.ParseScore(lead);
    Wait(2.3);
    ExpectOnly(OceansAndSeas, layer);
  }
}

TEST_F(DynamicAudioMixerTest, TheLatestChangeWinsWithoutAGap) {
  Begin("SEA");
  const auto change = [&](const std::function<void()>& now) {
    now();
    for (int i = 0; i < 7; i++) {
      Wait(0.1);
      EXPECT_NEAR(Total(), 1, 0.001);
    }
  };
  change([&] { music.ParseScore(100); });
  change([&] { music.BeginArenaMusic("LOL"); });
  change([&] { music.ParseScore(-100); });
  change([&] { music.BeginArenaMusic("SEA"); });  // it still fades out
  change([&] { music.BeginArenaMusic("GEO"); });
  change([&] { music.BeginArenaMusic("unknown"); });
  Wait(2);
  ExpectOnly(Science, Calm);
  change([&] { music.BeginArenaMusic("TECH"); });  // the same music
  Wait(2);
  ExpectOnly(Science, Calm);
}

TEST_F(DynamicAudioMixerTest, AWonRoundSettlesWhenThePieceHasEndedUnlessTheNextBegins) {
  Begin("SEA");
  music.ParseScore(100);
  Wait(2.3);
  music.PlayEndSting();
  Wait(1);
  ExpectOnly(OceansAndSeas, Winning);
  Wait(50);
  ExpectOnly(OceansAndSeas, Calm);

  music.PlayEndSting();
  Begin("LOL");
  music.ParseScore(100);
  Wait(60);
  ExpectOnly(LifeOnLand, Winning);
}

TEST_F(DynamicAudioMixerTest, TheOutroFollowsTheArenaAndLeavingEndsBoth) {
  Begin("SEA");
  music.PlayOutroTrackWithDelay(5.5);
  music.ParseScore(100);  // too late
  Wait(2.3);
  EXPECT_EQ(Total(), 0);
  Wait(3);
  EXPECT_EQ(music.OutroVolume(), 0);
  Wait(2.6);
  EXPECT_FLOAT_EQ(music.OutroVolume(), 1);
  music.ResetMusicEffects();
  Wait(2.3);
  EXPECT_EQ(music.OutroVolume(), 0);

  Begin("LOL");
  music.PlayOutroTrackWithDelay(1);
  music.ResetMusicEffects();
  Wait(4);
  EXPECT_EQ(Total() + music.OutroVolume(), 0);
}

TEST_F(DynamicAudioMixerTest, QueuedChangesEachHaveTheirTime) {
  Begin("SEA");
  music.EnqueueTransition(OceansAndSeas, Dramatic);
  music.EnqueueTransition(LifeOnLand, Winning);
  Wait(1);
  EXPECT_EQ(music.VolumeOf(LifeOnLand, Winning), 0);
  Wait(1.2);
  EXPECT_GT(music.VolumeOf(OceansAndSeas, Dramatic), 0.9f);
  Wait(2.5);
  ExpectOnly(LifeOnLand, Winning);
}

}  // namespace
