#include "engine/platform/Audio.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/data/Files.h"
#include "engine/platform/Mixer.h"

namespace {

// A WAV file of one steady value.
std::string WriteWav(int frames, int16_t value) {
  std::string path =
      std::filesystem::temp_directory_path() / fmt::format("audio-{}-{}.wav", getpid(), frames);
  std::ofstream out(path, std::ios::binary);
  auto number = [&](uint32_t bytes, int size) { out.write(reinterpret_cast<const char*>(&bytes), size); };
  auto data = static_cast<uint32_t>(frames * 4);
  out << "RIFF", number(36 + data, 4), out << "WAVEfmt ", number(16, 4), number(1, 2), number(2, 2);
  number(Mixer::Rate, 4), number(Mixer::Rate * 4, 4), number(4, 2), number(16, 2), out << "data",
      number(data, 4);
  for (int i = 0; i < frames * 2; i++) number(static_cast<uint16_t>(value), 2);
  return path;
}

SoundClipPtr Steady(int frames, int16_t value) {
  std::promise<SoundClip::Samples> samples;
  samples.set_value(SoundClip::Samples(static_cast<size_t>(frames) * 2, value));
  return std::make_shared<SoundClip>(samples.get_future().share());
}

}  // namespace

TEST(Audio, SilentSoundsFollowTheClockMovedByHand) {
  std::unique_ptr<Audio> audio = Audio::Create(true);
  std::string file = WriteWav(Mixer::Rate * 2, 100);
  SoundClipPtr clip = audio->Load(file);
  SoundSourcePtr once = audio->CreateSource("music"), looped = audio->CreateSource("music");
  for (const SoundSourcePtr& source : {once, looped}) source->SetClip(clip);
  looped->SetLoop(true);
  EXPECT_NEAR(once->Length(), 2, 0.001);
  std::filesystem::remove(file);
  audio->PlayTogether({once, looped});
  audio->Advance(0.5);
  audio->SetGroupPitch("music", 2);
  audio->Advance(0.5);
  EXPECT_NEAR(once->Position(), 1.5, 0.001);
  once->Pause();
  audio->Advance(0.5);
  EXPECT_NEAR(once->Position(), 1.5, 0.001);
  EXPECT_NEAR(looped->Position(), 0.5, 0.001);
  once->Play();
  audio->Advance(60);
  EXPECT_FALSE(once->Playing());
  EXPECT_EQ(once->Position(), 0);
  EXPECT_TRUE(looped->Playing());
  EXPECT_THROW(audio->Load("missing.ogg"), std::runtime_error);
  EXPECT_GT(audio->Load(ProjectRoot() / "assets/sounds/Collect.ogg")->Frames(), Mixer::Rate / 10);
}

TEST(Audio, MixesVoicesByTheirVolumes) {
  Mixer mixer;
  for (auto [frames, volume] : {std::pair{100, 1.0f}, {40, 0.5f}}) {
    Mixer::VoicePtr voice = mixer.AddVoice("");
    voice->clip = Steady(frames, 8192);
    voice->volume = volume;
    voice->playing = true;
  }
  std::array<float, 128> out;
  mixer.Mix(out.data(), 64);
  EXPECT_NEAR(out[0], 0.375f, 1e-4);
  EXPECT_NEAR(out[2 * 39 + 1], 0.375f, 1e-4);
  EXPECT_NEAR(out[2 * 40], 0.25f, 1e-4) << "the short one has ended";
  mixer.Mix(out.data(), 64);
  EXPECT_EQ(out[127], 0);
}

TEST(Audio, ASourceThatIsDroppedEndsWithoutAClick) {
  Mixer mixer;
  const Mixer::VoicePtr voice = mixer.AddVoice("music");
  voice->clip = Steady(1000, 16384);
  voice->playing = true;
  std::array<float, 128> out{};
  mixer.Mix(out.data(), 64);
  mixer.RemoveVoice(voice);
  float last = out.back();
  mixer.Mix(out.data(), 64);
  for (const float sample : out) EXPECT_LT(std::abs(std::exchange(last, sample) - sample), 0.01f);
  EXPECT_LT(last, 0.01f);
  mixer.Mix(out.data(), 64);
  EXPECT_EQ(out.front(), 0);
}
