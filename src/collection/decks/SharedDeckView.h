#pragma once
#include "cards/ownership/RWDeck.h"
#include "ui/popups/Popup.h"

class AvatarHelper;
class DeckCardSlotsViewController;
class DeckSceneMasterController;
class Text;

// Somebody else's deck, to look at and to copy.
class SharedDeckView : public Popup {
 public:
  // `scene` takes the copy; without one it is only to look at.
  static SharedDeckView& Open(DeckSceneMasterController* scene, const RWDeck& deck);
  void ShowMaker(const std::string& text, int64_t customerId = 0);  // with the player's avatar
  void ShowDescription(const std::string& text);

  void Bind(Binder& bind) override;

 private:
  Ref<DeckSceneMasterController> deckSceneMasterController;
  Ref<AvatarHelper> avatar;
  Ref<Object> avatarRow, copyButton;
  Ref<Text> titleLabel, makerLabel, descriptionLabel;
  Ref<DeckCardSlotsViewController> deckCardSlotsView;
  RWDeck deck;
  void CopyDeckButtonPressed();
};
