#pragma once
#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>

#include "engine/data/Json.h"

// Options and small facts that the device remembers, in one JSON file. A value is read as the type asked for;
// one that is missing or can't be read so gives the fallback.
class Preferences {
 public:
  // A damaged file is reported and set aside, and the preferences start empty.
  explicit Preferences(std::filesystem::path file);
  ~Preferences();
  Preferences(const Preferences&) = delete;
  Preferences& operator=(const Preferences&) = delete;

  int GetInt(std::string_view key, int fallback = 0) const;
  float GetFloat(std::string_view key, float fallback = 0) const;
  std::string GetText(std::string_view key, std::string fallback = {}) const;
  int64_t GetTime(std::string_view key, int64_t fallback = 0) const;

  void SetInt(std::string_view key, int value) { Set(key, value); }
  void SetFloat(std::string_view key, float value) { Set(key, value); }
  void SetText(std::string_view key, std::string value) { Set(key, std::move(value)); }
  void SetTime(std::string_view key, int64_t value) { Set(key, value); }

  bool Has(std::string_view key) const;
  void Delete(std::string_view key);

  // Writes what changed; also done at the end. Call it when the game is paused. A failure is logged, and the
  // next call tries again.
  void Save();

 private:
  const std::filesystem::path file;
  Json values = Json::object();
  bool changed = false;
  bool writable = true;

  void Load();
  void Set(std::string_view key, Json value);
};
