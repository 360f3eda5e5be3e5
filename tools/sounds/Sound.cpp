#include "Sound.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <fstream>
#include <memory>
#include <numbers>
#include <random>
#include <stdexcept>

namespace {

constexpr double turn = 2 * std::numbers::pi;

// Rises over `attack`, stays, and falls over `release` at the end.
double Swell(double time, double length, double attack, double release) {
  const double up = std::clamp(time / attack, 0.0, 1.0),
               down = std::clamp((length - time) / release, 0.0, 1.0);
  return std::sin(up * turn / 4) * std::sin(down * turn / 4);
}

// A delay line that feeds back on itself; the high tones die first.
struct Comb {
  std::vector<float> line;
  float feedback, dull = 0;
  size_t place = 0;
  float Next(float in) {
    const float out = line[place];
    dull = out * 0.65f + dull * 0.35f;
    line[place] = in + dull * feedback;
    place = (place + 1) % line.size();
    return out;
  }
};
struct Diffuser {
  std::vector<float> line;
  size_t place = 0;
  float Next(float in) {
    const float late = line[place], out = late - in * 0.5f;
    line[place] = in + late * 0.5f;
    place = (place + 1) % line.size();
    return out;
  }
};

std::vector<float> Room(const std::vector<float>& dry, double seconds, int rounds, int spread) {
  std::vector<Comb> combs;
  for (const int delay : {1557, 1617, 1491, 1422, 1277, 1356}) {
    const int size = delay + spread;
    combs.push_back(
        {std::vector<float>(size), static_cast<float>(std::pow(0.001, size / (seconds * Sound::rate)))});
  }
  std::vector<Diffuser> diffusers;
  for (const int delay : {225, 556, 441}) diffusers.push_back({std::vector<float>(delay + spread)});
  std::vector<float> wet(dry.size());
  for (int round = 0; round < rounds; ++round) {
    for (size_t i = 0; i < dry.size(); ++i) {
      float sum = 0;
      for (Comb& comb : combs) sum += comb.Next(dry[i]);
      for (Diffuser& diffuser : diffusers) sum = diffuser.Next(sum);
      wet[i] = sum / 6;
    }
  }
  return wet;
}

}  // namespace

Sound::Sound(double seconds, bool loops)
    : loops(loops), left(static_cast<size_t>(seconds * rate)), right(left.size()) {}

void Sound::Add(double at, double length, double volume, const Voice& voice, double side) {
  const auto start = static_cast<size_t>(at * rate), count = static_cast<size_t>(length * rate);
  const double toLeft = volume * std::cos((side + 1) * turn / 8),
               toRight = volume * std::sin((side + 1) * turn / 8);
  for (size_t i = 0; i < count; ++i) {
    size_t place = start + i;
    if (place >= left.size() && !loops) break;
    place %= left.size();
    const double fade = std::min(1.0, static_cast<double>(count - i) / 400);
    const double sample = voice(static_cast<double>(i) / rate) * fade;
    left[place] += static_cast<float>(sample * toLeft);
    right[place] += static_cast<float>(sample * toRight);
  }
}

void Sound::Echo(double amount, double seconds) {
  const int rounds = loops ? 2 : 1;  // the second one begins with what the first has left ringing
  const auto wetLeft = Room(left, seconds, rounds, 0), wetRight = Room(right, seconds, rounds, 23);
  for (size_t i = 0; i < left.size(); ++i) {
    left[i] += static_cast<float>(amount) * (wetLeft[i] + 0.3f * wetRight[i]);
    right[i] += static_cast<float>(amount) * (wetRight[i] + 0.3f * wetLeft[i]);
  }
}

float Sound::Peak() const {
  float peak = 1e-6f;
  for (const auto* side : {&left, &right}) {
    for (const float sample : *side) peak = std::max(peak, std::abs(sample));
  }
  return peak;
}

void Sound::SaveAsLoudAs(double level, const std::string& file) const {
  double power = 0;
  for (const auto* side : {&left, &right}) {
    for (const float sample : *side) power += sample * sample;
  }
  const double loudest = Peak() * level / std::sqrt(power / static_cast<double>(2 * left.size()));
  if (loudest > 0.9) throw std::runtime_error(file + " would clip");
  Save(file, loudest);
}

void Sound::Save(const std::string& file, double loudest) const {
  const float peak = Peak();
  std::vector<int16_t> samples;
  for (size_t i = 0; i < left.size(); ++i) {
    for (const float sample : {left[i], right[i]})
      samples.push_back(static_cast<int16_t>(std::lround(sample / peak * loudest * 32767)));
  }
  std::ofstream out(file, std::ios::binary);
  const auto number = [&](uint32_t value, int bytes) {
    out.write(reinterpret_cast<const char*>(&value), bytes);
  };
  const auto size = static_cast<uint32_t>(samples.size() * 2);
  out << "RIFF";
  number(36 + size, 4);
  out << "WAVEfmt ";
  number(16, 4);
  number(1, 2);
  number(2, 2);
  number(rate, 4);
  number(rate * 4, 4);
  number(4, 2);
  number(16, 2);
  out << "data";
  number(size, 4);
  out.write(reinterpret_cast<const char*>(samples.data()), size);
  if (!out) throw std::runtime_error("can't write " + file);
}

double Instrument::Pitch(double note) { return 440 * std::pow(2, (note - 69) / 12); }

Voice Instrument::Bell(double note, double decay) {
  const double pitch = Pitch(note) * turn;
  return [=](double t) {
    const double shimmer = 1.6 * std::exp(-t / (decay * 0.25)) * std::sin(3.5 * pitch * t);
    return std::min(1.0, t / 0.002) * std::exp(-t / decay) *
           (0.7 * std::sin(pitch * t + shimmer) + 0.3 * std::sin(2.003 * pitch * t));
  };
}

Voice Instrument::Marimba(double note, double decay) {
  const double pitch = Pitch(note) * turn;
  return [=](double t) {
    return std::min(1.0, t / 0.0015) * (std::exp(-t / decay) * std::sin(pitch * t) +
                                        0.3 * std::exp(-t / (decay * 0.2)) * std::sin(3.93 * pitch * t) +
                                        0.1 * std::exp(-t / (decay * 0.08)) * std::sin(9.2 * pitch * t));
  };
}

Voice Instrument::Harp(double note, double decay) {
  const double pitch = Pitch(note) * turn;
  return [=](double t) {
    double sum = 0;
    for (int n = 1; n <= 7; ++n)
      sum += std::sin(n * pitch * t * (1 + 0.0003 * n * n)) / (n * n * 0.7 + 0.3) *
             std::exp(-t * (0.6 + 0.55 * n) / decay);
    return std::min(1.0, t / 0.003) * sum * 0.7;
  };
}

Voice Instrument::Pad(double note, double length, double brightness) {
  const double pitch = Pitch(note) * turn;
  return [=](double t) {
    double sum = 0;
    for (const double detune : {0.9965, 1.0, 1.0042}) {
      for (int n = 1; n <= 5; ++n)
        sum += std::sin(n * pitch * detune * t + n * detune * 40) / std::pow(n, 2.1 - 0.5 * brightness);
    }
    return 0.25 * sum * Swell(t, length, length * 0.3, length * 0.4) *
           (0.88 + 0.12 * std::sin(t * 2.1 + note));
  };
}

Voice Instrument::Bass(double note, double length) {
  const double pitch = Pitch(note) * turn;
  return [=](double t) {
    return Swell(t, length, 0.02, 0.25) * std::exp(-t * 0.8) *
           (std::sin(pitch * t) + 0.35 * std::sin(2 * pitch * t) + 0.1 * std::sin(3 * pitch * t));
  };
}

Voice Instrument::Flute(double note, double length) {
  const double pitch = Pitch(note) * turn;
  return [=](double t) {
    const double vibrato = 0.05 * std::min(1.0, t * 1.5) * std::sin(turn * 5 * t);
    const double phase = pitch * t + vibrato * pitch / 1500;
    return Swell(t, length, 0.09, 0.25) *
           (std::sin(phase) + 0.22 * std::sin(2 * phase) + 0.07 * std::sin(3 * phase));
  };
}

Voice Instrument::Brass(double note, double length) {
  const double pitch = Pitch(note) * turn;
  return [=](double t) {
    const double open = std::min(1.0, t * 9) * (0.7 + 0.3 * std::exp(-t * 2));
    double sum = 0;
    for (int n = 1; n <= 9; ++n) sum += std::sin(n * pitch * t) / n * std::pow(open, n * 0.6);
    return 0.6 * sum * Swell(t, length, 0.035, 0.2);
  };
}

Voice Instrument::Drum(double from, double to, double decay) {
  return [=](double t) {
    const double fall = decay * 0.3;  // of the pitch
    const double phase = turn * (to * t + (from - to) * fall * (1 - std::exp(-t / fall)));
    return std::exp(-t / decay) * std::sin(phase);
  };
}

Voice Instrument::Air(double from, double to, double attack, double decay) {
  struct State {
    std::mt19937 random{7};
    double low = 0, band = 0;
  };
  return [=, state = std::make_shared<State>()](double t) {
    const double noise = static_cast<double>(state->random()) / 2147483648.0 - 1;
    const double part = std::min(1.0, t / (attack + decay));
    const double pitch = from * std::pow(to / from, part);
    const double step = 2 * std::sin(turn / 2 * std::min(pitch, 9000.0) / Sound::rate);
    state->low += step * state->band;
    state->band += step * (noise - state->low - 0.55 * state->band);
    const double level = t < attack ? t / attack : std::exp(-(t - attack) / decay * 3);
    return level * state->band;
  };
}

Voice Instrument::Glide(double fromNote, double toNote, double length) {
  return [=, phase = 0.0](double t) mutable {
    const double part = std::min(1.0, t / length);
    phase += turn * Pitch(fromNote + (toNote - fromNote) * part * (2 - part)) / Sound::rate;
    return Swell(t, length, 0.006, length * 0.6) * (std::sin(phase) + 0.2 * std::sin(2 * phase));
  };
}
