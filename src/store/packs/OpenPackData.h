#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/core/Answer.h"
#include "engine/draw/Geometry.h"
#include "store/Reward.h"
#include "store/packs/PackRequests.h"
#include "store/products/RWProduct.h"
#include "ui/overlay/LoadingView.h"

class Customer;

// The way to the pack-opening screen, for everything that gives packs:
//
//   OpenPackData::Open({{.packModelID = "1", .id = "17"}, {.packModelID = "2", .id = "18"}}, "daily");
//
// brings the first one to the front at once, where it waits for its cards; the screen then offers the others.
// One that can't be opened leads back, and waits at home.
struct OpenPackData {
  struct Pack {
    std::string packModelID, id;
  };
  // The source is the reward's, for the analytics.
  static void Open(std::vector<Pack> packs, const std::string& source = {});
  static void Open(const Reward& reward);  // all its packs
  // How packs of a model look. Whoever will open one soon asks beforehand: then it comes without any delay.
  static Answer<RWPackModel> LookOf(const std::string& model);
  static void OpenNext() { Open(Get().waiting, Get().packSource); }
  static void Close();       // back to the screen that the first of them was opened on
  static void GiveUp();      // the pack on show, or on its way there: it stays closed
  static void ScreenGone();  // wherever to: what was said of packs that haven't come is forgotten
  // The first pack of a new player, which the onboarding has opened: the rows that are new, and the
  // experience that they start from. Afterwards `leadOn` goes to the next screen.
  static void ShowStarterPack(const std::string& packModelID, std::vector<OpenPackCardModel> rows,
                              int64_t experienceBefore, std::function<void()> leadOn);

  // Of the player who is signed in, and gone with them.
  static OpenPackData& Get();
  // Tells the analytics of the coins and gems among the rows.
  void SendCurrencyEvent(const std::vector<OpenPackCardModel>& rows) const;

  // --- For those who give packs, to be set before they are opened ---
  std::optional<Rect> place;            // on the screen, where the pack is seen: it comes from there
  std::function<void()> closed;         // called once when the player leaves the packs
  int xpRewardInPack = 0;               // given besides, and shown as a card
  std::optional<RWProduct> product;     // that they were bought as
  bool openingRegularSpin = false;      // an advert brings another spin of the wheel
  static void Forget() { Get() = {}; }  // all of it, when nothing is opened

  bool Opening() const { return loading.has_value(); }  // on the way to the screen

  // --- For the screen ---
  using Contents = std::optional<std::vector<OpenPackCardModel>>;  // none: the pack stays closed
  // Of the pack on show.
  std::string packModelID, packSource;
  RWPackModel look;
  Answer<Contents> contents;
  double askedAt = 0;                        // for its contents, in game time
  std::vector<Pack> waiting;                 // to be opened after it
  int64_t experience = 0, seasonPoints = 0;  // as they were before the pack
  bool starterPack = false;
  std::optional<LoadingView> loading;  // until the screen takes over

 private:
  std::string openedFrom;
  void Begin(const std::string& packModelID, int64_t experienceBefore);
  static Routine Come(Ref<Customer> player);
};
