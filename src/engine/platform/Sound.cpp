#include "engine/platform/Sound.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include "engine/data/Log.h"

namespace {

class Source : public SoundSource {
 public:
  Source(std::shared_ptr<Mixer> mixer, const std::string& group) : mixer(std::move(mixer)) {
    std::lock_guard lock(this->mixer->mutex);
    voice = this->mixer->AddVoice(group);
  }
  ~Source() override {
    std::lock_guard lock(mixer->mutex);
    mixer->RemoveVoice(voice);
  }

  void SetClip(SoundClipPtr clip) override {
    std::lock_guard lock(mixer->mutex);
    Rewind();
    voice->clip = std::move(clip);
  }
  void Play() override {
    std::lock_guard lock(mixer->mutex);
    Start();
  }
  // With the mixer held. All of `together` begin on the same sample.
  void Start(std::vector<SoundClipPtr> together = {}) {
    voice->playing = voice->clip != nullptr;
    voice->together = std::move(together);
  }
  const SoundClipPtr& Clip() const { return voice->clip; }
  void Pause() override {
    std::lock_guard lock(mixer->mutex);
    voice->playing = false;
  }
  void Stop() override {
    std::lock_guard lock(mixer->mutex);
    Rewind();
  }
  bool Playing() const override {
    std::lock_guard lock(mixer->mutex);
    return voice->playing;
  }
  void SetLoop(bool loop) override {
    std::lock_guard lock(mixer->mutex);
    voice->loop = loop;
  }
  void SetVolume(float volume) override {
    std::lock_guard lock(mixer->mutex);
    voice->volume = volume;
  }
  float Volume() const override {
    std::lock_guard lock(mixer->mutex);
    return voice->volume;
  }
  double Position() const override {
    std::lock_guard lock(mixer->mutex);
    return voice->position / Mixer::Rate;
  }
  void SetPosition(double seconds) override {
    std::lock_guard lock(mixer->mutex);
    voice->position = std::max(0.0, seconds * Mixer::Rate);
  }
  double Length() const override {
    SoundClipPtr clip;
    {
      std::lock_guard lock(mixer->mutex);
      clip = voice->clip;
    }
    return clip ? static_cast<double>(clip->Frames()) / Mixer::Rate : 0;
  }

 private:
  void Rewind() {
    voice->playing = false;
    voice->position = 0;
    voice->heard = -1;
  }

  std::shared_ptr<Mixer> mixer;
  Mixer::VoicePtr voice;
};

SoundClip::Samples Decode(const std::string& file) {
  static std::mutex one;  // the decoder serves one file at a time
  const std::lock_guard lock(one);
  Mix_Chunk* chunk = Mix_LoadWAV(file.c_str());
  if (!chunk) {
    LogError("sound {}: {}", file, Mix_GetError());
    return {};
  }
  SoundClip::Samples samples(chunk->alen / 4 * 2);
  std::memcpy(samples.data(), chunk->abuf, samples.size() * sizeof(int16_t));
  Mix_FreeChunk(chunk);
  return samples;
}

bool Heard() { return std::string_view(SDL_GetCurrentAudioDriver()) != "dummy"; }

bool OpenDevice() {
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // without a window nobody would hear of a signal
  return SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 &&
         Mix_OpenAudioDevice(Mixer::Rate, AUDIO_S16SYS, 2, 1024, nullptr, 0) == 0;
}

}  // namespace

std::unique_ptr<Audio> Audio::Create(bool silent) { return std::make_unique<Sound>(silent); }

Sound::Sound(bool wantsSilence) : silent(wantsSilence) { Connect(); }
Sound::~Sound() { Disconnect(); }

void Sound::Reopen() {
  Disconnect();
  silent = false;
  Connect();
}

void Sound::Connect() {
  if (silent || !OpenDevice()) {
    // A device that nobody hears still decodes.
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    SDL_SetHint(SDL_HINT_AUDIODRIVER, "dummy");
    const bool opened = OpenDevice();
    SDL_ResetHint(SDL_HINT_AUDIODRIVER);  // the next one may be heard
    if (!opened) throw std::runtime_error(fmt::format("no sound: {}", SDL_GetError()));
  }
  silent = !Heard();
  if (silent) return;
  auto pull = [](void* user, Uint8* stream, int bytes) {
    std::array<float, 2048> mixed;
    auto* out = reinterpret_cast<int16_t*>(stream);
    for (int left = bytes / 4; left > 0;) {
      int frames = std::min(left, static_cast<int>(mixed.size()) / 2);
      static_cast<Mixer*>(user)->Mix(mixed.data(), frames);
      for (int i = 0; i < frames * 2; i++) *out++ = static_cast<int16_t>(mixed[i] * 32767);
      left -= frames;
    }
  };
  Mix_SetPostMix(pull, mixer.get());
}

void Sound::Disconnect() {
  for (const auto& clip : decoding) {
    if (const SoundClipPtr used = clip.lock()) used->Frames();
  }
  Mix_SetPostMix(nullptr, nullptr);
  Mix_CloseAudio();
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

SoundClipPtr Sound::Load(const std::string& file) {
  if (SoundClipPtr known = clips.Find(file)) return known;
  if (!std::filesystem::exists(file)) throw std::runtime_error("there is no sound " + file);
  std::erase_if(decoding, [](const auto& one) {
    const SoundClipPtr clip = one.lock();
    return !clip || clip->Ready();
  });
  const auto clip = std::make_shared<const SoundClip>(std::async(std::launch::async, Decode, file).share());
  decoding.push_back(clip);
  return clips.Keep(file, clip);
}

SoundSourcePtr Sound::CreateSource(const std::string& group) {
  return std::make_shared<Source>(mixer, group);
}

void Sound::PlayOnce(SoundClipPtr clip, float volume, const std::string& group) {
  if (!clip) return;
  std::lock_guard lock(mixer->mutex);
  if (mixer->paused) return;  // or all that was missed would be heard at once
  Mixer::VoicePtr voice = mixer->AddVoice(group);
  voice->clip = std::move(clip);
  voice->volume = volume;
  voice->playing = voice->once = true;
}

void Sound::PlayTogether(const std::vector<SoundSourcePtr>& sources) {
  std::lock_guard lock(mixer->mutex);
  std::vector<SoundClipPtr> together;
  for (const SoundSourcePtr& source : sources) {
    if (const SoundClipPtr& clip = static_cast<Source&>(*source).Clip()) together.push_back(clip);
  }
  for (const SoundSourcePtr& source : sources) static_cast<Source&>(*source).Start(together);
}

void Sound::SetGroupVolume(const std::string& group, float volume) {
  std::lock_guard lock(mixer->mutex);
  mixer->GroupOf(group).volume = volume;
}

void Sound::SetGroupPitch(const std::string& group, float rate) {
  std::lock_guard lock(mixer->mutex);
  mixer->GroupOf(group).pitch = std::max(0.0f, rate);
}

void Sound::SetVolume(float volume) {
  std::lock_guard lock(mixer->mutex);
  mixer->volume = volume;
}

void Sound::PauseAll(bool paused) {
  std::lock_guard lock(mixer->mutex);
  mixer->paused = paused;
}

void Sound::Advance(double seconds) {
  if (silent) mixer->Skip(seconds * Mixer::Rate);
}
