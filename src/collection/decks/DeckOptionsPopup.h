#pragma once
#include "cards/ownership/RWDeck.h"
#include "ui/popups/Popup.h"

class Button;
class DeckSceneController;
class Text;

// What can be done with a deck besides playing with it.
class DeckOptionsPopup : public Popup {
 public:
  void SetupPopup(DeckSceneController& scene, const RWDeck& deck);
  // The deck as it is at the moment.
  void SetupForBuilding(DeckSceneController& scene, const RWDeck& deck);
  void Bind(Binder& bind) override;

 private:
  Ref<DeckSceneController> deckSceneController;
  Ref<Text> nameLabel;
  Ref<Object> editButton, customiseButton, duplicateButton, deleteButton;
  Ref<Button> shareButton, statisticsButton;
  RWDeck deck;

  void Do(const std::function<void(DeckSceneController&)>& action);
};
