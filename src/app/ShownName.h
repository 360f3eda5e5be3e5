#pragma once
#include "app/Localised.h"

// Who has no nickname yet is a guest, in the language of whoever reads it.
inline std::string ShownName(const std::string& nickname) {
  return nickname.empty() ? Localised::Of("Guest") : nickname;
}
