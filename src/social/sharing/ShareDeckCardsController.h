#pragma once
#include "cards/db/DatabaseManager.h"
#include "cards/ownership/RWDeck.h"
#include "social/sharing/SharedPicture.h"

class DeckCardSlotsViewController;
class TarvoRawImage;
class Text;

// A deck with its numbers, and the code by which others get it.
class ShareDeckCardsController : public SharedPicture {
 public:
  void Show(const RWDeck& deck);
  bool IsReady() const override { return !deckCode.empty(); }
  void GetText(std::function<void(const std::string&)> got) override;
  void OnDestroy() override;
  void Bind(Binder& bind) override;

 private:
  Ref<DeckCardSlotsViewController> deckCardSlotsView;
  Ref<TarvoRawImage> deckImage, deckCardBack;
  Ref<Text> deckNameLabel, deckCodeLabel, energyLabel, powerLabel, powerPerEnergyLabel;

  void ShowNumbers(const CardList& slots);
};
