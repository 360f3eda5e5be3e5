#pragma once
#include "cards/db/DatabaseManager.h"
#include "cards/ownership/RWDeck.h"
#include "ui/popups/Popup.h"

class AvatarHelper;
class Button;
class CardManagerView;
class DeckCardSlotsViewController;
class TarvoRawImage;
class Text;
class Toggle;

// A picture of a card or of a deck, with the player's name, to be sent to others. What the screen shows is
// what they get.
class ShareViewController : public Popup {
 public:
  // `source` says for the statistics where the player did it: "single_card_collection".
  static void ShareCard(int cardModelIDToShare, const std::string& source);
  static void ShareDeck(const RWDeck& deck);  // nothing for an empty one

  void Bind(Binder& bind) override;
  void Update() override;

 private:
  Ref<Object> imageHolder, imageToShare, loadingSpinner, referralSwitch;
  Ref<Text> nicknameLabel, referralLabel;
  Ref<AvatarHelper> avatar;
  Ref<Toggle> nameToggle, referralToggle;
  Ref<Button> shareButton;

  // Of a card.
  Ref<CardManagerView> cardManagerView;
  CardModel card;
  std::string source;

  // Of a deck.
  Ref<DeckCardSlotsViewController> shareDeckCardsController;
  Ref<TarvoRawImage> deckImage, deckCardBack;
  Ref<Text> deckNameLabel, deckCodeLabel, energyLabel, powerLabel, powerPerEnergyLabel;
  Ref<Object> copyButton;
  Ref<Text> copyLabel;
  std::string deckCode;

  void ShowSender();
  void SetupDeck(const RWDeck& deck);
  void ShowNumbers(const CardList& slots);
  void ShowReferralCode();
  bool IsReady() const;
  void CopyPressed();
  void ShareButtonPressed();
  void Send(const std::string& text);
};
