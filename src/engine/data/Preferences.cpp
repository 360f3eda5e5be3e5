/*
 * Holds the preferences as one JSON object in memory, loaded on construction and written back by
 * Save, at the latest in the destructor. Set and Delete just note that something changed. If
 * loading can neither read the file nor set a damaged one aside, saving stays off for as long as
 * the object lives, so the file isn't overwritten.
 */
#include "engine/data/Preferences.h"

#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "engine/data/Records.h"

Preferences::Preferences(std::filesystem::path path) : file(std::move(path)) {
  std::error_code error;
  // A missing file is a normal first start. If the check itself fails, Load still tries, so a file
  // out of reach isn't taken for a missing one.
  if (std::filesystem::exists(file, error) || error) Load();
}

Preferences::~Preferences() { Save(); }

void Preferences::Load() {
  std::string text;
  try {
    text = ReadFile(file);
  } catch (const DataError& error) {
    // It may be whole, only out of reach for now.
    writable = false;
    LogError("Preferences can't be read, and won't be saved: {}", error.what());
    return;
  }
  try {
    values = ParseJson(text);
    // Valid JSON of another kind, such as a list, counts as damage too and goes to the handler
    // below.
    if (!values.is_object()) throw DataError("expected an object");
  } catch (const DataError& damage) {
    values = Json::object();
    try {
      LogError("Damaged preferences set aside as {}: {}", SetAside(file).string(), damage.what());
    } catch (const DataError& error) {
      writable = false;
      LogError("Damaged preferences stay as they are, and won't be saved: {}", error.what());
    }
  }
}

int Preferences::GetInt(std::string_view key, int fallback) const { return ValueOr(values, key, fallback); }
float Preferences::GetFloat(std::string_view key, float fallback) const {
  return ValueOr(values, key, fallback);
}
int64_t Preferences::GetTime(std::string_view key, int64_t fallback) const {
  return ValueOr(values, key, fallback);
}
std::string Preferences::GetText(std::string_view key, std::string fallback) const {
  return ValueOr(values, key, std::move(fallback));
}

bool Preferences::Has(std::string_view key) const { return FindMember(values, key) != nullptr; }

void Preferences::Set(std::string_view key, Json value) {
  // Setting an equal value doesn't count as a change and so causes no write.
  if (const Json* old = FindMember(values, key); old && *old == value) return;
  values[std::string(key)] = std::move(value);
  changed = true;
}

// Combined with the old flag, so deleting a missing key doesn't forget an earlier change.
void Preferences::Delete(std::string_view key) { changed |= values.erase(std::string(key)) > 0; }

void Preferences::Save() {
  if (!changed || !writable) return;
  try {
    WriteFile(file, values.dump(1, ' ', false, Json::error_handler_t::replace));
    changed = false;
  } catch (const DataError& error) {
    LogError("Preferences not saved: {}", error.what());
  }
}
