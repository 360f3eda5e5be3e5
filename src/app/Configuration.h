#pragma once
#include <filesystem>
#include <string>

#include "engine/data/OrderedMap.h"
#include "engine/data/Records.h"

// assets/configuration.json: each environment's addresses and service identifiers. "{operator}" in an address
// stands for the operator that the game is connected to.
struct Configuration {
  std::string baseUrl;  // of the backend; ends in "/"
  std::string cdnPath;  // of pictures and videos; no "/" at the end
  std::string localeUrl, tagsUrl;
  std::string linkUrl;        // the web page behind share links
  std::string referralText;   // {0} the link
  std::string cardShareText;  // goes with the picture of a card; ends in "#"
  std::string profileShareText;
  std::string supportEmail;
  OrderedMap<std::string, std::string> keys;
  template <class V>
  void Members(V&& v) {
    v("baseUrl", baseUrl);
    v("cdnPath", cdnPath);
    v("localeUrl", localeUrl);
    v("tagsUrl", tagsUrl);
    v("linkUrl", linkUrl);
    v("referralText", referralText);
    v("cardShareText", cardShareText);
    v("profileShareText", profileShareText);
    v("supportEmail", supportEmail);
    v("keys", keys);
  }

  // "beta", "staging" or "production".
  static std::string EnvironmentOf(const std::string& applicationId);
  // What all environments share, and then what the environment sets.
  static Configuration Load(const std::filesystem::path& file, const std::string& environment,
                            const std::string& operatorAddress);
};
