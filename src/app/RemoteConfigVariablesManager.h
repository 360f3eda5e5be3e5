#pragma once
#include <string>

#include "engine/data/Json.h"

// Remote settings by key: the public status node's override, else the fetched value, else the built-in
// default, else false, 0 or "".
class RemoteConfigVariablesManager {
 public:
  static bool GetBoolVariable(const std::string& key);
  static int GetIntVariable(const std::string& key);  // truncated
  static double GetNumberVariable(const std::string& key);
  static std::string GetStringVariable(const std::string& key);

 private:
  // The settings that decide about this key.
  static const Json& SettingsWith(const std::string& key);
};
