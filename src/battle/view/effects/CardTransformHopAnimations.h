#pragma once
#include "engine/core/Object.h"

// The flourish with which a card shows itself on the table, in the manner of its album.
struct CardTransformHopAnimations {
  static void PlayCardHop(Object& card, const std::string& albumKey);
};
