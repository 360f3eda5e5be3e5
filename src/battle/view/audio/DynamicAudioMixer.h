#pragma once
#include <array>
#include <deque>
#include <optional>

#include "engine/core/Tween.h"
#include "engine/platform/Audio.h"

enum class ArenaType { LifeOnLand, History, Science, OceansAndSeas, Paleontology, Space, ArtsAndCulture };
enum class MusicLayer { Calm, Dramatic, Winning };

// The music of a battle. Each arena has one piece in three layers that play in step, of which one is heard;
// the score decides which. A change in the middle of another goes on from what is heard at that moment.
class DynamicAudioMixer : public Component {
 public:
  void BeginArenaMusic(const std::string& albumKey);  // calm; other albums leave the music as it is
  void ParseScore(int differenceInScore);             // the player's lead in the round
  void PlayEndSting();                                // a round is won: calm again when the piece has ended
  void PlayOutroTrackWithDelay(double delay);
  void ResetMusicEffects();
  void RestartMusic();

  enum class Pitch { VeryLow, Low, Normal, Fast, VeryFast };
  void StartPitchShift(Pitch pitch);  // of all music, over two seconds
  void EnqueueTransition(ArenaType arena,
                         MusicLayer layer);  // after those before it, each with its whole fade

  void Awake() override;
  void Update() override;
  void OnDestroy() override { SetPitch(1); }

  // Volumes of the arena's layers as they are heard, by ArenaType and MusicLayer.
  float VolumeOf(ArenaType arena, MusicLayer layer) const;
  float OutroVolume() const { return outroMusic ? outroMusic->Volume() : 0; }

 private:
  struct Track {
    SoundClipPtr clip;
    SoundSourcePtr source;
    float from = 0;  // its volume when the fade began
  };
  struct ArenaTracks {
    ArenaType arena;
    std::array<Track, 3> layers;  // by MusicLayer
  };

  struct QueuedTransition {
    ArenaType arena;
    MusicLayer layer;
  };

  void PlayTrack(ArenaType arena, MusicLayer layer);
  void PlayQueued();
  void SetPitch(float rate);
  void Prepare(ArenaType arena);
  void StartPrepared();
  void ChangeMusicLayer(MusicLayer layer);
  void FadeTo(SoundSourcePtr target);
  void Fade();
  void SettleAtEnd();
  ArenaTracks* TracksOf(ArenaType arena);
  Routine PlayOutroTrack(double delay);

  std::vector<ArenaTracks> playing;     // the last one is heard, the others fade out
  std::optional<ArenaTracks> prepared;  // begins as soon as it is decoded; until then the old music goes on
  SoundSourcePtr currentTarget, outroMusic;
  std::deque<QueuedTransition> queuedTransitions;
  float musicPitch = 1;
  Tween pitchShift;
  MusicLayer currentMusicLayer = MusicLayer::Calm;
  bool isTransitioning = false;
  double startFadeTime = 0, fadeTime = 2;
  std::optional<double> settlingSince;  // where the piece was in the last frame
};
