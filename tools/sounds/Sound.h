#pragma once
#include <functional>
#include <string>
#include <vector>

// A voice gives its sample, about -1 to 1, at so many seconds from its start.
using Voice = std::function<double(double time)>;

// Stereo sound that is built up voice by voice. A looping one carries what rings on at its end over into its
// beginning, so that no seam is heard.
class Sound {
 public:
  static constexpr int rate = 44100;

  explicit Sound(double seconds, bool loops = false);

  // `side` runs from -1, left, to 1.
  void Add(double at, double length, double volume, const Voice& voice, double side = 0);
  void Echo(double amount, double seconds = 1.8);                  // a room; longer for a larger one
  void Save(const std::string& file, double loudest = 0.8) const;  // WAV
  // By its mean level, so that pieces which turn into each other are equally loud. Throws when it would clip.
  void SaveAsLoudAs(double level, const std::string& file) const;

 private:
  float Peak() const;

  bool loops;
  std::vector<float> left, right;
};

// Instruments. Notes are numbered in half tones; 69 is 440 Hz.
struct Instrument {
  static double Pitch(double note);
  static Voice Bell(double note, double decay = 1.2);
  static Voice Marimba(double note, double decay = 0.35);
  static Voice Harp(double note, double decay = 1.4);
  static Voice Pad(double note, double length, double brightness = 1);
  static Voice Bass(double note, double length);
  static Voice Flute(double note, double length);
  static Voice Brass(double note, double length);
  static Voice Drum(double from, double to, double decay);                // Hz
  static Voice Air(double from, double to, double attack, double decay);  // moving noise, Hz
  static Voice Glide(double fromNote, double toNote, double length);
};
