// Writes all sounds and music of the game as WAV files into a folder: see make-sounds.
#include <cstring>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "Sound.h"

namespace {

using I = Instrument;

struct Made {
  const char* name;
  double seconds;
  double room;  // how much of it
  std::function<void(Sound&)> play;
  double loudest = 0.7;
};

void Run(Sound& sound, std::initializer_list<double> notes, double step, double volume, double decay) {
  double at = 0, side = -0.3;
  for (const double note : notes) {
    sound.Add(at, decay * 5, volume, I::Bell(note, decay), side);
    at += step;
    side += 0.6 / static_cast<double>(notes.size());
  }
}

const std::vector<Made> effects = {
    {"Tap", 0.14, 0.1,
     [](Sound& s) {
       s.Add(0, 0.13, 0.8, I::Marimba(79, 0.03));
       s.Add(0, 0.02, 0.15, I::Air(3500, 2500, 0.001, 0.012));
     },
     0.35},
    {"Switch", 0.16, 0.1,
     [](Sound& s) {
       s.Add(0, 0.08, 0.6, I::Marimba(74, 0.02));
       s.Add(0.04, 0.12, 0.7, I::Marimba(81, 0.03));
     },
     0.35},
    {"Error", 0.5, 0.15,
     [](Sound& s) {
       s.Add(0, 0.2, 0.8, I::Marimba(58, 0.09));
       s.Add(0.12, 0.35, 0.8, I::Marimba(55, 0.12));
     },
     0.55},
    {"Notification", 1.3, 0.5,
     [](Sound& s) {
       Run(s, {81, 88}, 0.11, 0.6, 0.28);
     },
     0.5},
    // Goes round and round, so it ends in silence.
    {"Match Search", 4.8, 0.3,
     [](Sound& s) {
       const double notes[] = {57, 64, 69, 64, 55, 62, 67, 62, 57, 64, 72, 64};
       for (size_t i = 0; i < std::size(notes); i++)
         s.Add(0.36 * static_cast<double>(i), 0.5, i % 4 == 0 ? 0.6 : 0.35, I::Marimba(notes[i], 0.12),
               i % 2 ? 0.3 : -0.3);
     },
     0.35},
    {"Card Flip", 0.3, 0.12,
     [](Sound& s) {
       s.Add(0, 0.2, 1, I::Air(900, 4200, 0.06, 0.1), -0.2);
       s.Add(0.085, 0.05, 0.8, I::Air(3200, 1600, 0.001, 0.03), 0.2);
       s.Add(0.085, 0.08, 0.35, I::Drum(420, 180, 0.02));
     },
     0.55},
    {"Card Draw", 0.3, 0.12, [](Sound& s) { s.Add(0, 0.28, 1, I::Air(1400, 5200, 0.09, 0.16)); }, 0.45},
    {"Card Place", 0.4, 0.2,
     [](Sound& s) {
       s.Add(0, 0.35, 1, I::Drum(190, 70, 0.07));
       s.Add(0, 0.06, 0.7, I::Air(2600, 900, 0.001, 0.045));
     },
     0.7},
    {"Swish", 0.45, 0.2,
     [](Sound& s) {
       s.Add(0, 0.22, 0.9, I::Air(400, 2400, 0.12, 0.12), -0.5);
       s.Add(0.1, 0.3, 0.9, I::Air(1800, 500, 0.06, 0.2), 0.5);
     },
     0.45},
    {"Coin", 0.6, 0.25,
     [](Sound& s) {
       s.Add(0, 0.1, 0.5, I::Bell(91, 0.06));
       s.Add(0.055, 0.55, 0.6, I::Bell(96, 0.16));
     },
     0.45},
    {"Gem", 0.8, 0.4,
     [](Sound& s) {
       Run(s, {88, 95, 100}, 0.045, 0.5, 0.16);
     },
     0.45},
    {"Collect", 0.35, 0.2,
     [](Sound& s) {
       s.Add(0, 0.12, 0.5, I::Glide(74, 86, 0.1));
       s.Add(0.05, 0.3, 0.5, I::Marimba(91, 0.07));
     },
     0.4},
    {"Count", 0.06, 0, [](Sound& s) { s.Add(0, 0.055, 1, I::Marimba(86, 0.012)); }, 0.25},
    {"Boost", 0.9, 0.35,
     [](Sound& s) {
       s.Add(0, 0.5, 0.5, I::Glide(62, 74, 0.35));
       Run(s, {74, 81}, 0.12, 0.4, 0.2);
     },
     0.45},
    {"Big Boost", 1.7, 0.5,
     [](Sound& s) {
       s.Add(0, 0.7, 0.6, I::Glide(50, 74, 0.5));
       s.Add(0.1, 0.6, 0.5, I::Air(600, 6000, 0.4, 0.2));
       for (const double note : {62.0, 69.0, 74.0}) s.Add(0.45, 0.7, 0.25, I::Brass(note, 0.7));
       Run(s, {81, 86, 93}, 0.09, 0.35, 0.35);
     },
     0.6},
    {"Reward", 2.4, 0.6,
     [](Sound& s) {
       Run(s, {74, 78, 81, 86, 90}, 0.085, 0.5, 0.5);
       s.Add(0.1, 1.2, 0.35, I::Air(2500, 8000, 0.35, 0.6));
       for (const double note : {62.0, 69.0, 74.0, 78.0}) s.Add(0.3, 1.9, 0.12, I::Pad(note, 1.9));
     }},
    {"Level Up", 2.8, 0.6,
     [](Sound& s) {
       double at = 0;
       for (const double note : {62.0, 66.0, 69.0})
         s.Add((at += 0.11) - 0.11, 0.16, 0.35, I::Brass(note, 0.16));
       for (const double note : {62.0, 69.0, 74.0, 78.0}) s.Add(0.36, 1.4, 0.25, I::Brass(note, 1.4));
       Run(s, {86, 90, 93, 98}, 0.12, 0.3, 0.5);
       s.Add(0.36, 0.6, 0.8, I::Drum(140, 55, 0.2));
     }},
    {"Pack Open", 2.2, 0.6,
     [](Sound& s) {
       s.Add(0, 0.6, 0.7, I::Air(250, 5000, 0.5, 0.1));
       s.Add(0.52, 0.9, 1, I::Drum(160, 42, 0.25));
       s.Add(0.52, 0.6, 0.7, I::Air(5000, 700, 0.002, 0.5));
       s.Add(0.55, 1.6, 0.35, I::Bell(78, 0.5), -0.4);
       s.Add(0.6, 1.5, 0.35, I::Bell(85, 0.5), 0.4);
     },
     0.8},
    {"Hit", 0.6, 0.25,
     [](Sound& s) {
       s.Add(0, 0.5, 1, I::Drum(230, 48, 0.12));
       s.Add(0, 0.16, 0.8, I::Air(2200, 400, 0.001, 0.13));
     },
     0.8},
    // These keep time with what is seen on the card.
    {"Lock", 1.2, 0.2,
     [](Sound& s) {
       for (int i = 0; i < 14; ++i)  // the chain runs out, link by link
         s.Add(i * 0.036, 0.12, 0.22 + (i % 3) * 0.06, I::Bell(93 + (i * 5) % 7, 0.025), (i % 2) * 0.6 - 0.3);
       s.Add(0, 0.5, 0.3, I::Air(3000, 5200, 0.05, 0.3));
       s.Add(0.79, 0.3, 1, I::Drum(330, 120, 0.05));
       s.Add(0.79, 0.35, 0.5, I::Bell(76, 0.06));
     },
     0.55},
    {"Heal", 2.4, 0.45,
     [](Sound& s) {
       s.Add(0, 0.25, 0.5, I::Glide(62, 74, 0.2));
       s.Add(0.25, 0.5, 0.4, I::Marimba(81, 0.12));
       double at = 0.7;
       for (const double note : {78.0, 81.0, 86.0}) s.Add((at += 0.3) - 0.3, 1.2, 0.45, I::Bell(note, 0.4));
       for (const double note : {62.0, 69.0, 74.0}) s.Add(0.4, 1.8, 0.1, I::Pad(note, 1.8));
     },
     0.45},
    {"Shatter", 1.1, 0.3,
     [](Sound& s) {
       s.Add(0, 0.25, 0.35, I::Air(900, 6000, 0.22, 0.03));
       s.Add(0.25, 0.4, 0.9, I::Drum(260, 60, 0.08));
       s.Add(0.25, 0.3, 0.8, I::Air(6500, 2500, 0.001, 0.12));
       for (int i = 0; i < 9; ++i)
         s.Add(0.26 + i * 0.045, 0.25, 0.3 - i * 0.025, I::Bell(96 + (i * 7) % 11, 0.05), i * 0.2 - 0.8);
     },
     0.65},
    {"Sweep", 1.3, 0.25,
     [](Sound& s) {
       s.Add(0, 1.1, 0.7, I::Air(5200, 500, 0.15, 0.7));
       s.Add(0, 1, 0.35, I::Glide(74, 55, 1));
     },
     0.4},
    {"Round Won", 1.9, 0.5,
     [](Sound& s) {
       s.Add(0, 0.14, 0.4, I::Brass(69, 0.14));
       s.Add(0.13, 0.14, 0.4, I::Brass(69, 0.14));
       for (const double note : {62.0, 69.0, 74.0, 78.0}) s.Add(0.26, 0.9, 0.25, I::Brass(note, 0.9));
       s.Add(0.26, 0.7, 0.8, I::Drum(120, 52, 0.22));
     },
     0.7},
    {"Round Lost", 1.9, 0.5,
     [](Sound& s) {
       s.Add(0, 0.5, 0.4, I::Flute(65, 0.45));
       s.Add(0.3, 0.9, 0.4, I::Flute(62, 0.85));
       for (const double note : {46.0, 58.0, 62.0}) s.Add(0.3, 0.9, 0.2, I::Pad(note, 0.9));
     },
     0.55},
    {"Victory", 3.6, 0.7,
     [](Sound& s) {
       double at = 0;
       for (const double note : {69.0, 69.0, 69.0})
         s.Add((at += 0.13) - 0.13, 0.14, 0.4, I::Brass(note, 0.14));
       for (const double note : {62.0, 66.0, 69.0, 74.0}) s.Add(0.42, 0.55, 0.25, I::Brass(note, 0.55));
       for (const double note : {64.0, 67.0, 71.0, 76.0}) s.Add(1.0, 0.4, 0.25, I::Brass(note, 0.4));
       for (const double note : {50.0, 62.0, 69.0, 74.0, 78.0}) s.Add(1.42, 1.7, 0.25, I::Brass(note, 1.7));
       for (const double hit : {0.42, 1.0, 1.42}) s.Add(hit, 0.7, 0.8, I::Drum(120, 52, 0.22));
       for (int i = 0; i < 6; ++i)
         s.Add(1.5 + i * 0.09, 1.2, 0.2, I::Bell(86 + (i % 3) * 4, 0.35), i * 0.3 - 0.8);
     },
     0.8},
    {"Defeat", 3.2, 0.7,
     [](Sound& s) {
       double at = 0;
       for (const double note : {69.0, 65.0, 62.0})
         s.Add((at += 0.42) - 0.42, 0.8, 0.4, I::Flute(note, 0.75));
       for (const double note : {46.0, 58.0, 62.0, 65.0}) s.Add(1.26, 1.9, 0.25, I::Pad(note, 1.9));
     },
     0.6},
};

using Chords = std::vector<std::vector<int>>;        // one a bar, from the bass up
using Melody = std::vector<std::pair<double, int>>;  // beats and note; 0 rests

// A piece of music in four beats to the bar, and what the instruments make of it.
struct Piece {
  std::string name;
  double beatsPerMinute;
  Chords chords;
  Melody melody;
  double drive = 0;  // drums and a pushing bass
  double brightness = 1;
  bool harp = true, brass = false;
};

void Play(const Piece& piece, const std::string& file) {
  const double beat = 60 / piece.beatsPerMinute, bar = 4 * beat;
  Sound sound(bar * static_cast<double>(piece.chords.size()), true);
  double start = 0;
  for (size_t number = 0; number < piece.chords.size(); ++number, start += bar) {
    const auto& chord = piece.chords[number];
    const int bass = chord[0];
    for (size_t i = 1; i < chord.size(); ++i)
      sound.Add(start, bar * 1.35, 0.13, I::Pad(chord[i], bar * 1.35, piece.brightness), i % 2 ? -0.5 : 0.5);
    if (piece.drive < 0.5) {
      sound.Add(start, bar * 0.8, 0.4, I::Bass(bass, bar * 0.8));
      sound.Add(start + 2.5 * beat, beat * 1.4, 0.22, I::Bass(bass + 7, beat * 1.4));
    } else {
      for (int i = 0; i < 8; ++i)
        sound.Add(start + i * beat / 2, beat * 0.45, i % 4 ? 0.26 : 0.4,
                  I::Bass(bass + (i == 7 ? 12 : 0), beat * 0.45));
    }
    // Up through the chord and back, never quite the same way.
    const int ways[2][8] = {{0, 2, 1, 3, 4, 3, 1, 2}, {0, 1, 3, 2, 4, 5, 3, 1}};
    for (int i = 0; piece.harp && i < 8; ++i) {
      const int step = ways[number % 2][i], count = static_cast<int>(chord.size()) - 1;
      const int note = chord[1 + step % count] + 12 * (step / count) + 12;
      sound.Add(start + i * beat / 2 + (i % 2) * beat * 0.02, 2, i % 4 ? 0.12 : 0.17, I::Harp(note),
                i * 0.2 - 0.7);
    }
    if (piece.drive > 0) {
      for (const double at : {0.0, 1.5, 2.0})
        sound.Add(start + at * beat, 0.4, 0.5 * piece.drive, I::Drum(110, 46, 0.12));
      for (const double at : {1.0, 3.0})
        sound.Add(start + at * beat, 0.25, 0.35 * piece.drive, I::Air(2400, 1200, 0.002, 0.16), 0.15);
    }
    for (int i = 0; i < 8; ++i)
      sound.Add(start + i * beat / 2, 0.08, (i % 2 ? 0.05 : 0.025) * (1 + piece.drive),
                I::Air(7000, 8500, 0.003, 0.05), 0.4);
  }
  double at = 0;
  for (const auto& [beats, note] : piece.melody) {
    if (note) {
      const double length = beats * beat * 1.1;
      sound.Add(at * beat, length, 0.2, piece.brass ? I::Brass(note - 12, length) : I::Flute(note, length),
                -0.15);
      sound.Add(at * beat, 1.6, 0.09, I::Bell(note + 12, 0.5), 0.25);
    }
    at += beats;
  }
  sound.Echo(0.5, 2.6);
  sound.SaveAsLoudAs(0.12, file);
}

const Piece theme = {"Theme",
                     84,
                     {{38, 54, 57, 61, 64},
                      {35, 54, 57, 62, 66},
                      {43, 55, 59, 62, 66},
                      {45, 57, 59, 64, 69},
                      {38, 54, 57, 61, 64},
                      {42, 54, 57, 61, 64},
                      {43, 55, 59, 62, 66},
                      {45, 57, 61, 64, 67},
                      {40, 55, 59, 62, 66},
                      {35, 54, 57, 62, 66},
                      {43, 55, 59, 62, 69},
                      {45, 57, 59, 64, 69},
                      {40, 55, 59, 62, 66},
                      {42, 57, 61, 64, 69},
                      {43, 55, 59, 62, 66},
                      {45, 57, 61, 64, 67}},
                     {{16, 0}, {3, 78}, {1, 76}, {2, 73}, {2, 69}, {3, 71}, {1, 74}, {4, 76},
                      {2, 79}, {1, 78}, {1, 74}, {3, 78}, {1, 76}, {2, 74}, {2, 71}, {4, 76},
                      {2, 79}, {1, 81}, {1, 83}, {3, 81}, {1, 76}, {3, 78}, {1, 74}, {4, 73}},
                     0.16};

// Where battles are fought. Each has a calm, a dramatic and a winning layer over the same chords, so that one
// can turn into another at any moment.
struct Arena {
  const char* album;
  double beatsPerMinute;
  Chords chords;  // each part has four bars
  Melody melody;
  Chords bridge;
  Melody answer, bridgeMelody;
};
const std::vector<Arena> arenas = {
    {"LOL",
     100,
     {{43, 55, 59, 62, 67}, {40, 55, 59, 64, 67}, {36, 55, 60, 64, 67}, {38, 54, 57, 62, 66}},
     {{2, 74}, {1, 71}, {1, 74}, {3, 76}, {1, 74}, {2, 72}, {2, 76}, {4, 74}},
     {{45, 57, 60, 64, 67}, {47, 54, 59, 62, 66}, {36, 55, 60, 64, 67}, {38, 54, 57, 62, 66}},
     {{3, 79}, {1, 78}, {2, 76}, {2, 71}, {3, 72}, {1, 74}, {4, 69}},
     {{4, 72}, {2, 74}, {2, 78}, {3, 79}, {1, 76}, {4, 78}}},
    {"EXP",
     104,
     {{38, 53, 57, 62, 65}, {36, 55, 60, 64, 67}, {34, 53, 58, 62, 65}, {33, 52, 57, 61, 64}},
     {{1, 74}, {1, 77}, {2, 81}, {2, 79}, {2, 76}, {3, 77}, {1, 74}, {4, 73}},
     {{43, 55, 58, 62, 65}, {41, 53, 57, 62, 65}, {34, 53, 58, 62, 65}, {33, 52, 57, 61, 64}},
     {{3, 77}, {1, 76}, {4, 72}, {1, 70}, {1, 74}, {2, 77}, {4, 76}},
     {{2, 79}, {2, 74}, {4, 77}, {3, 74}, {1, 70}, {4, 69}}},
    {"SCI",
     108,
     {{40, 55, 59, 64, 66}, {36, 55, 59, 64, 67}, {43, 55, 59, 62, 66}, {38, 54, 57, 62, 64}},
     {{1, 71}, {1, 76}, {1, 78}, {1, 83}, {4, 79}, {1, 74}, {1, 78}, {2, 83}, {4, 81}},
     {{45, 55, 60, 64, 69}, {40, 55, 59, 64, 66}, {36, 55, 59, 64, 67}, {47, 54, 59, 62, 66}},
     {{2, 79}, {2, 78}, {4, 76}, {2, 74}, {2, 71}, {4, 69}},
     {{1, 72}, {1, 76}, {2, 81}, {4, 79}, {1, 76}, {1, 79}, {2, 84}, {4, 78}}},
    {"SEA",
     92,
     {{41, 57, 60, 64, 67}, {38, 57, 60, 65, 69}, {34, 57, 62, 65, 69}, {36, 55, 58, 62, 67}},
     {{3, 72}, {1, 76}, {4, 77}, {3, 74}, {1, 77}, {4, 79}},
     {{43, 58, 62, 65, 69}, {45, 57, 60, 64, 67}, {34, 57, 62, 65, 69}, {36, 55, 58, 62, 67}},
     {{4, 69}, {3, 74}, {1, 72}, {4, 70}, {4, 67}},
     {{3, 74}, {1, 77}, {4, 76}, {2, 77}, {2, 74}, {4, 72}}},
    {"PAL",
     96,
     {{36, 55, 60, 63, 67}, {44, 56, 60, 63, 68}, {41, 56, 60, 65, 68}, {43, 55, 59, 62, 65}},
     {{2, 75}, {2, 72}, {3, 72}, {1, 75}, {2, 77}, {2, 80}, {4, 79}},
     {{39, 55, 58, 63, 67}, {34, 53, 58, 62, 65}, {44, 56, 60, 63, 68}, {43, 55, 59, 62, 65}},
     {{3, 79}, {1, 77}, {4, 75}, {2, 72}, {2, 68}, {4, 71}},
     {{2, 75}, {2, 79}, {4, 77}, {3, 75}, {1, 72}, {4, 74}}},
    {"SPA",
     88,
     {{42, 57, 61, 64, 68}, {38, 57, 61, 66, 69}, {45, 57, 61, 64, 71}, {40, 56, 59, 64, 66}},
     {{4, 73}, {2, 78}, {2, 76}, {3, 73}, {1, 71}, {4, 71}},
     {{35, 54, 57, 62, 66}, {42, 57, 61, 64, 69}, {38, 57, 61, 66, 69}, {40, 56, 59, 64, 66}},
     {{4, 69}, {4, 78}, {2, 76}, {2, 73}, {4, 71}},
     {{4, 74}, {4, 73}, {3, 69}, {1, 73}, {4, 76}}},
    {"ARTS",
     112,
     {{45, 57, 61, 64, 68}, {42, 57, 61, 64, 66}, {38, 57, 61, 62, 66}, {40, 56, 59, 62, 64}},
     {{1.5, 76}, {0.5, 78}, {2, 80}, {1.5, 81}, {0.5, 80}, {2, 76}, {2, 78}, {2, 74}, {4, 76}},
     {{47, 54, 57, 62, 66}, {37, 56, 61, 64, 68}, {38, 57, 61, 62, 66}, {40, 56, 59, 62, 64}},
     {{3, 81}, {1, 80}, {2, 78}, {2, 73}, {1.5, 74}, {0.5, 76}, {2, 78}, {4, 71}},
     {{2, 74}, {2, 78}, {4, 76}, {1, 78}, {1, 81}, {2, 74}, {4, 76}}},
};

template <class T>
T Joined(std::initializer_list<T> parts) {
  T whole;
  for (const T& part : parts) whole.insert(whole.end(), part.begin(), part.end());
  return whole;
}

// The tune, its answer, a bridge, and the first chords again without a tune: the ear needs a rest.
Piece Layer(const Arena& arena, const std::string& name, double drive, double brightness, bool harp,
            bool brass) {
  return {std::string(arena.album) + " " + name,
          arena.beatsPerMinute,
          Joined({arena.chords, arena.chords, arena.bridge, arena.chords}),
          Joined({arena.melody, arena.answer, arena.bridgeMelody}),
          drive,
          brightness,
          harp,
          brass};
}

// Nobody has spoken the introduction yet. A soft voice murmurs its sentences meanwhile: a note a syllable,
// for as long as it would take.
constexpr const char* introduction[] = {"The whole world is in these cards!", "Each card has two numbers.",
                                        "Both sides play at once. The stronger one wins!",
                                        "Win packs full of new cards!"};
constexpr const char* languages[] = {"EN_GB", "PT_BR", "ES_ES", "IT_IT", "FR_FR", "DE_DE"};

void Murmur(const std::string& sentence, const std::filesystem::path& file) {
  constexpr int tune[] = {62, 66, 64, 69, 66, 71, 69, 66};
  std::vector<std::pair<double, int>> notes;  // when, and which
  double at = 0;
  bool wasVowel = false;
  for (const char letter : sentence) {
    const bool isVowel = std::strchr("aeiouyAEIOUY\xC3", letter) != nullptr;  // accented ones begin so
    if (isVowel && !wasVowel) {
      notes.emplace_back(at, tune[notes.size() % std::size(tune)]);
      at += 0.15;
    }
    wasVowel = isVowel || (wasVowel && letter < 0);
    at += letter == ' ' ? 0.03 : letter == '.' ? 0.25 : 0;
  }
  notes.back().second = 62;
  Sound sound(at + 0.6);
  for (const auto& [start, note] : notes) {
    sound.Add(start, 0.2, 0.5, I::Flute(note - 12, 0.16));
    sound.Add(start, 0.2, 0.25, I::Marimba(note, 0.06));
  }
  sound.Echo(0.25, 0.8);
  std::filesystem::create_directories(file.parent_path());
  sound.Save(file, 0.16);
}

// A row of `texts` has the sentence's key and then the sentence in each language.
void MurmurIntroduction(std::ifstream texts, const std::filesystem::path& folder) {
  for (std::string row; std::getline(texts, row);)
    for (size_t clip = 0; clip < std::size(introduction); ++clip) {
      std::istringstream columns(row);
      std::string sentence;
      std::getline(columns, sentence, '|');
      if (sentence != std::string("LK_") + introduction[clip]) continue;
      for (const char* language : languages) {
        std::getline(columns, sentence, '|');
        Murmur(sentence, folder / language / ("Intro " + std::to_string(clip + 1) + ".wav"));
      }
    }
}

}  // namespace

int main(int count, char** words) {
  if (count != 3) return 1;
  const std::filesystem::path folder = words[1];
  std::filesystem::create_directories(folder / "Music");
  MurmurIntroduction(std::ifstream(words[2]), folder / "Voices");
  for (const Made& made : effects) {
    Sound sound(made.seconds);
    made.play(sound);
    if (made.room > 0) sound.Echo(made.room, 0.4 + made.room * 1.6);
    sound.Save(folder / (std::string(made.name) + ".wav"), made.loudest);
  }
  const auto play = [&](const Piece& piece) { Play(piece, folder / "Music" / (piece.name + ".wav")); };
  play(theme);
  for (const Arena& arena : arenas) {
    play(Layer(arena, "Calm", 0.25, 0.9, true, false));
    play(Layer(arena, "Dramatic", 1, 0.4, false, true));
    play(Layer(arena, "Winning", 0.7, 1.5, true, true));
  }
  play({"Outro",
        76,
        {{38, 54, 57, 62, 66}, {43, 55, 59, 62, 67}, {45, 57, 61, 64, 69}, {38, 54, 57, 62, 66}},
        {{2, 74}, {2, 78}, {3, 79}, {1, 78}, {2, 76}, {2, 73}, {4, 74}},
        0.1,
        1.2});
}
