#pragma once
#include "app/Localised.h"

// Who has no nickname yet is a guest, in the language of whoever reads it. Other players' games, and what the
// operator writes for them, say "Guest", which nobody can choose.
inline std::string ShownName(const std::string& nickname) {
  return nickname.empty() || nickname == "Guest" ? Localised::Of("Guest") : nickname;
}
