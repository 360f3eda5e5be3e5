#pragma once
#include <functional>
#include <string>
#include <vector>

#include "store/Reward.h"
#include "store/packs/PackExperienceBar.h"
#include "store/packs/PackRequests.h"
#include "store/products/RWProduct.h"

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
  // The first pack of a new player, which the onboarding has opened: the rows that are new, and the
  // experience that they start from. Afterwards `leadOn` goes to the next screen.
  static void ShowStarterPack(const std::string& packModelID, std::vector<OpenPackCardModel> rows,
                              const PackExperienceBar& before, std::function<void()> leadOn);

  // --- For those who give packs, to be set before they are opened ---
  static inline std::function<void()> closed;      // called once when the player leaves the packs
  static inline int xpRewardInPack = 0;            // given besides, and shown as a card
  static inline std::optional<RWProduct> product;  // that they were bought as
  static inline bool openingRegularSpin = false;   // an advert brings another spin of the wheel
  static inline bool showLevelUp = false;          // the offer for a new rank follows
  static void Forget();                            // all of it, when nothing is opened or the player has left

  static inline bool opening = false;  // on the way to the screen

  // --- For the screen ---
  static inline std::string packModelID, packSource;  // of the pack on show
  static inline std::vector<Pack> waiting;            // to be opened after it
  static inline std::vector<OpenPackCardModel> packCardModels;
  static inline PackExperienceBar experience;  // as it was before the pack
  static inline bool starterPack = false;

 private:
  static inline std::string openedFrom;
  static void Show(const std::string& packModelID, std::vector<OpenPackCardModel> rows,
                   const PackExperienceBar& before);
  static void SendCurrencyEvent();
};
