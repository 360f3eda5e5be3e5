#pragma once
#include <string>
#include <vector>

#include "store/packs/PackExperienceBar.h"
#include "store/packs/PackRequests.h"

// The way to the pack-opening screen, for everything that gives packs:
//
//   OpenPackData::Open({.packModelID = "1", .ids = {"17", "18"}, .source = "daily"});
//
// opens the first one and shows it; the screen then offers the others.
struct OpenPackData {
  struct Packs {
    std::string packModelID;
    std::vector<std::string> ids;  // unopened, all of this model
    std::string source;            // of the reward, for the analytics
  };
  static void Open(Packs packs);

  // --- For the screen ---
  static inline Packs packs;  // those still to be opened
  static inline std::vector<OpenPackCardModel> packCardModels;
  static inline PackExperienceBar experience;  // as it was before the pack

 private:
  static void SendCurrencyEvent();
};
