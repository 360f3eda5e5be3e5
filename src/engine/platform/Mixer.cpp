/*
 * Adds the playing voices up into interleaved stereo, or with Skip only moves their positions on.
 * A voice's loudness is its own volume times its group's and the overall one, and glides across
 * each block from the value last heard, so that a change makes no click. Unless paused, both ways
 * end by dropping the one-shots that have finished.
 */
#include "engine/platform/Mixer.h"

Mixer::VoicePtr Mixer::AddVoice(const std::string& group) {
  auto voice = std::make_shared<Voice>();
  voice->group = &GroupOf(group);
  voices.push_back(voice);
  return voice;
}

void Mixer::RemoveVoice(const VoicePtr& voice) {
  // A voice that can't be heard goes at once. Another would click if cut off, so the next Mix
  // glides it to 0, stops it because it is ending, and drops it as a one-shot.
  if (!voice->playing || voice->heard <= 0) {
    std::erase(voices, voice);
    return;
  }
  voice->volume = 0;
  voice->once = voice->ending = true;
}

bool Mixer::CanBegin(Voice& voice) {
  const auto ready = [](const SoundClipPtr& clip) { return clip->Ready(); };
  // Voices meant to start together wait until all their clips are decoded, or one would begin
  // ahead of the others.
  if (!ready(voice.clip) || !std::all_of(voice.together.begin(), voice.together.end(), ready)) return false;
  voice.together.clear();
  return true;
}

void Mixer::Mix(float* out, int frames) {
  std::lock_guard lock(mutex);
  std::fill_n(out, frames * 2, 0.0f);
  if (paused) return;
  for (const VoicePtr& voice : voices) {
    if (voice->playing && CanBegin(*voice)) MixVoice(*voice, out, frames);
  }
  for (int i = 0; i < frames * 2; i++) out[i] = std::clamp(out[i], -1.0f, 1.0f);
  DropFinished();
}

void Mixer::MixVoice(Voice& voice, float* out, int frames) {
  const int16_t* samples = voice.clip->Data();
  int64_t length = voice.clip->Frames();
  // The division brings 16-bit samples into the range from -1 to 1.
  float target = voice.volume * voice.group->volume * volume / 32768;
  // Below 0 nothing has been heard yet: the voice starts at its full loudness, so the clip's first
  // beat isn't softened.
  float gain = voice.heard < 0 ? target : voice.heard;
  float glide = (target - gain) / static_cast<float>(frames);
  double step = voice.group->pitch;
  for (int i = 0; i < frames; i++) {
    if (voice.position >= static_cast<double>(length)) {
      if (!voice.loop || length == 0) {
        voice.playing = false;
        voice.position = 0;
        voice.heard = -1;
        return;
      }
      // Keeps the part beyond the end: in a clip of 1000 frames, position 1000.5 goes on at 0.5
      // and the loop stays in time.
      voice.position = std::fmod(voice.position, static_cast<double>(length));
    }
    auto frame = static_cast<int64_t>(voice.position);
    // The last frame blends into the first in a loop and into itself otherwise, so nothing is read
    // past the end.
    int64_t next = frame + 1 < length ? frame + 1 : voice.loop ? 0 : frame;
    auto part = static_cast<float>(voice.position - static_cast<double>(frame));
    for (int side = 0; side < 2; side++) {
      float from = samples[frame * 2 + side], to = samples[next * 2 + side];
      // Position 10.25 takes three quarters of frame 10 and one quarter of frame 11.
      out[i * 2 + side] += (from + (to - from) * part) * gain;
    }
    gain += glide;
    voice.position += step;
  }
  voice.heard = target;
  if (voice.ending) voice.playing = false;
}

void Mixer::Skip(double frames) {
  std::lock_guard lock(mutex);
  if (paused) return;
  for (const VoicePtr& voice : voices) {
    if (!voice->playing) continue;
    auto length = static_cast<double>(voice->clip->Frames());
    voice->position += frames * voice->group->pitch;
    if (voice->position < length) continue;
    // An empty clip can't loop: the remainder of a division by 0 is not a number.
    voice->playing = voice->loop && length > 0;
    voice->position = voice->playing ? std::fmod(voice->position, length) : 0;
  }
  DropFinished();
}

void Mixer::DropFinished() {
  std::erase_if(voices, [](const VoicePtr& voice) { return voice->once && !voice->playing; });
}
