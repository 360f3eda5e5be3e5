#pragma once
#include "collection/decks/RWDeck.h"
#include "ui/popups/Popup.h"

class DeckCardSlotsViewController;
class Text;

// Somebody else's deck, to look at and to copy.
class SharedDeckView : public Popup {
 public:
  Event<const RWDeck&> copied;
  // `maker` and `description` may be empty.
  static SharedDeckView& Open(const RWDeck& deck, const std::string& maker, const std::string& description);

  void Bind(Binder& bind) override;

 private:
  Ref<Text> titleLabel, makerLabel, descriptionLabel;
  Ref<DeckCardSlotsViewController> deckCardSlotsView;
  RWDeck deck;
  void CopyDeckButtonPressed();
};
