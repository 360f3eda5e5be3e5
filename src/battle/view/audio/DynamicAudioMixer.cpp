#include "battle/view/audio/DynamicAudioMixer.h"

#include <cmath>

#include "engine/core/Tweens.h"
#include "engine/platform/AudioDevice.h"
#include "engine/platform/SoundClip.h"
#include "ui/audio/MusicManager.h"
#include "ui/audio/Sounds.h"

namespace {
constexpr int dramaticAdjustmentThreshold = 25;
constexpr double normalTransitionFadeTime = 2, winGameTransitionFadeTime = 4;

const std::map<std::string, ArenaType> arenaOfAlbum = {
    {"LOL", ArenaType::LifeOnLand},   {"EXP", ArenaType::History},  {"SCI", ArenaType::Science},
    {"GEO", ArenaType::Science},      {"TECH", ArenaType::Science}, {"SEA", ArenaType::OceansAndSeas},
    {"PAL", ArenaType::Paleontology}, {"SPA", ArenaType::Space},    {"ARTS", ArenaType::ArtsAndCulture},
};
constexpr std::array fileOfArena = {"LOL", "EXP", "SCI", "SEA", "PAL", "SPA", "ARTS"};
constexpr std::array fileOfLayer = {"Calm", "Dramatic", "Winning"};

SoundSourcePtr Silent(const SoundClipPtr& clip) {
  SoundSourcePtr source = World::Current().Get<AudioDevice>()->CreateSource(MusicManager::group);
  source->SetClip(clip);
  source->SetLoop(true);
  source->SetVolume(0);
  return source;
}
}  // namespace

void DynamicAudioMixer::Awake() {
  MusicManager::Instance()->audioConfigChanged.Add(this, &DynamicAudioMixer::RestartMusic);
}

DynamicAudioMixer::ArenaTracks* DynamicAudioMixer::TracksOf(ArenaType arena) {
  const auto found =
      std::find_if(playing.begin(), playing.end(), [&](const auto& set) { return set.arena == arena; });
  return found == playing.end() ? nullptr : &*found;
}

float DynamicAudioMixer::VolumeOf(ArenaType arena, MusicLayer layer) const {
  for (const ArenaTracks& set : playing)
    if (set.arena == arena) return set.layers[static_cast<size_t>(layer)].source->Volume();
  return 0;
}

void DynamicAudioMixer::BeginArenaMusic(const std::string& albumKey) {
  const auto found = arenaOfAlbum.find(albumKey);
  if (found == arenaOfAlbum.end()) return;
  settlingSince.reset();
  fadeTime = normalTransitionFadeTime;
  PlayTrack(found->second, MusicLayer::Calm);
}

void DynamicAudioMixer::PlayTrack(ArenaType arena, MusicLayer layer) {
  currentMusicLayer = layer;
  prepared.reset();
  if (ArenaTracks* known = TracksOf(arena)) {
    std::rotate(playing.begin() + (known - playing.data()), playing.begin() + (known - playing.data()) + 1,
                playing.end());
    return FadeTo(playing.back().layers[static_cast<size_t>(layer)].source);
  }
  Prepare(arena);
}

void DynamicAudioMixer::Prepare(ArenaType arena) {
  ArenaTracks set{.arena = arena, .layers = {}};
  for (size_t layer = 0; layer < set.layers.size(); layer++) {
    const SoundClipPtr clip =
        Sounds::Clip(fmt::format("Music/{} {}", fileOfArena[static_cast<size_t>(arena)], fileOfLayer[layer]));
    if (!clip) return;
    set.layers[layer] = {.clip = clip, .source = Silent(clip)};
  }
  prepared = std::move(set);
}

void DynamicAudioMixer::StartPrepared() {
  const auto ready = [](const Track& track) { return track.clip->Ready(); };
  if (!std::all_of(prepared->layers.begin(), prepared->layers.end(), ready)) return;
  const double position = currentTarget ? currentTarget->Position() : 0;
  std::vector<SoundSourcePtr> together;
  for (const Track& track : prepared->layers) {
    if (position < track.source->Length()) track.source->SetPosition(position);
    together.push_back(track.source);
  }
  world().Get<AudioDevice>()->PlayTogether(together);
  playing.push_back(*std::exchange(prepared, std::nullopt));
  FadeTo(together[static_cast<size_t>(currentMusicLayer)]);
}

void DynamicAudioMixer::ParseScore(int differenceInScore) {
  ChangeMusicLayer(differenceInScore > dramaticAdjustmentThreshold    ? MusicLayer::Winning
                   : differenceInScore < -dramaticAdjustmentThreshold ? MusicLayer::Dramatic
                                                                      : MusicLayer::Calm);
}

void DynamicAudioMixer::ChangeMusicLayer(MusicLayer layer) {
  if (std::exchange(currentMusicLayer, layer) == layer) return;
  if (!prepared && currentTarget) FadeTo(playing.back().layers[static_cast<size_t>(layer)].source);
}

// Nothing, for silence.
void DynamicAudioMixer::FadeTo(SoundSourcePtr target) {
  currentTarget = std::move(target);
  for (ArenaTracks& set : playing)
    for (Track& track : set.layers) track.from = track.source->Volume();
  startFadeTime = world().clock.time;
  isTransitioning = true;
}

void DynamicAudioMixer::Fade() {
  const auto part = static_cast<float>(std::min(1.0, (world().clock.time - startFadeTime) / fadeTime));
  for (ArenaTracks& set : playing)
    for (Track& track : set.layers)
      track.source->SetVolume(std::lerp(track.from, track.source == currentTarget ? 1.0f : 0.0f, part));
  if (part < 1) return;
  isTransitioning = false;
  playing.erase(playing.begin(), currentTarget ? playing.end() - 1 : playing.end());
  PlayQueued();
}

void DynamicAudioMixer::EnqueueTransition(ArenaType arena, MusicLayer layer) {
  queuedTransitions.push_back({arena, layer});
  if (!isTransitioning && !prepared) PlayQueued();
}

void DynamicAudioMixer::PlayQueued() {
  if (queuedTransitions.empty()) return;
  const QueuedTransition next = queuedTransitions.front();
  queuedTransitions.pop_front();
  PlayTrack(next.arena, next.layer);
}

void DynamicAudioMixer::StartPitchShift(Pitch pitch) {
  constexpr std::array pitchSettings = {0.5f, 0.95f, 1.0f, 1.1f, 1.2f};
  constexpr double pitchTransitionTime = 2;
  pitchShift.Kill();
  pitchShift = TweenTo(
      this, [this] { return musicPitch; }, [this](float rate) { SetPitch(rate); },
      pitchSettings[static_cast<size_t>(pitch)], pitchTransitionTime);
  pitchShift.Ease(Easing::Linear);
}

void DynamicAudioMixer::SetPitch(float rate) {
  if (std::exchange(musicPitch, rate) != rate)
    world().Get<AudioDevice>()->SetGroupPitch(MusicManager::group, rate);
}

void DynamicAudioMixer::Update() {
  if (prepared) StartPrepared();
  if (isTransitioning) Fade();
  if (settlingSince) SettleAtEnd();
}

void DynamicAudioMixer::PlayEndSting() {
  if (currentTarget) settlingSince = currentTarget->Position();
}

void DynamicAudioMixer::SettleAtEnd() {
  const double position = currentTarget->Position();
  if (position >= std::exchange(settlingSince, position)) return;
  settlingSince.reset();
  fadeTime = winGameTransitionFadeTime;
  ChangeMusicLayer(MusicLayer::Calm);
}

void DynamicAudioMixer::PlayOutroTrackWithDelay(double delay) {
  queuedTransitions.clear();
  settlingSince.reset();
  prepared.reset();
  fadeTime = normalTransitionFadeTime;
  FadeTo(nullptr);
  StartRoutine(PlayOutroTrack(delay));
}

Routine DynamicAudioMixer::PlayOutroTrack(double delay) {
  const SoundClipPtr clip = Sounds::Clip("Music/Outro");  // decoded by the time it is needed
  co_await Seconds(delay);
  if (!clip) co_return;
  outroMusic = Silent(clip);
  outroMusic->Play();
  TweenValue(this, 0.0f, 1, normalTransitionFadeTime, [source = outroMusic](float volume) {
    source->SetVolume(volume);
  }).Ease(Easing::Linear);
}

void DynamicAudioMixer::ResetMusicEffects() {
  StopAllRoutines();
  KillTweens(*this);
  SetPitch(1);
  queuedTransitions.clear();
  settlingSince.reset();
  prepared.reset();
  currentTarget = nullptr;
  isTransitioning = false;
  playing.clear();
  // It fades over the next scene.
  if (const SoundSourcePtr ending = std::exchange(outroMusic, nullptr))
    TweenValue(MusicManager::Instance(), ending->Volume(), 0, normalTransitionFadeTime,
               [ending](float volume) { ending->SetVolume(volume); });
}

void DynamicAudioMixer::RestartMusic() {
  if (!currentTarget) return;
  std::vector<SoundSourcePtr> together;
  for (const Track& track : playing.back().layers) {
    track.source->Stop();
    together.push_back(track.source);
  }
  world().Get<AudioDevice>()->PlayTogether(together);
}
