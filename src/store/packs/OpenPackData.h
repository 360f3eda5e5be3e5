#pragma once
#include <functional>
#include <string>
#include <vector>

#include "store/Reward.h"
#include "store/packs/PackExperienceBar.h"
#include "store/packs/PackRequests.h"

// The way to the pack-opening screen, for everything that gives packs:
//
//   OpenPackData::Open({{.packModelID = "1", .id = "17"}, {.packModelID = "2", .id = "18"}}, "daily");
//
// opens the first one and shows it; the screen then offers the others.
struct OpenPackData {
  struct Pack {
    std::string packModelID, id;
  };
  // The source is the reward's, for the analytics.
  static void Open(std::vector<Pack> packs, const std::string& source = {});
  static void Open(const Reward& reward);  // all its packs
  static void OpenNext() { Open(waiting, packSource); }
  static void Close();  // back to the screen that the first of them was opened on

  // Called once when the player leaves the packs, for those who gave them.
  static inline std::function<void()> closed;

  // --- For the screen ---
  static inline std::string packModelID, packSource;  // of the pack on show
  static inline std::vector<Pack> waiting;            // to be opened after it
  static inline std::vector<OpenPackCardModel> packCardModels;
  static inline PackExperienceBar experience;  // as it was before the pack

 private:
  static inline std::string openedFrom;
  static void SendCurrencyEvent();
};
