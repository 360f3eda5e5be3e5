#pragma once
#include "app/Localised.h"
#include "engine/data/Unicode.h"

// Who has no nickname yet is a guest, in the language of whoever reads it. Other players' games, and what the
// operator writes for them, say "Guest", which nobody can choose.
inline std::string ShownName(const std::string& nickname) {
  return nickname.empty() || nickname == "Guest" ? Localised::Of("Guest") : nickname;
}

// As the other player's game gives it, which may say anything.
inline std::string ShownNameOfPeer(const std::string& nickname) {
  constexpr int longest = 40;
  return ShownName(Utf16Substring(nickname, 0, longest));
}
