#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/core/Routine.h"
#include "store/packs/PackRequests.h"
#include "ui/overlay/LoadingView.h"

// A new player's first pack, whose cards become the first deck.
struct InitialPack {
  // Opens it; without an answer there are no rows. Who has a deck already keeps it.
  static Routine Open(std::string id, LoadingView loading, std::vector<OpenPackCardModel>& rows);
  // Reveals what is new of it; the rest counts as experience.
  static void Show(const std::string& model, const std::vector<OpenPackCardModel>& rows,
                   const std::function<bool(const std::string& code)>& isKnown, std::function<void()> then);
};
