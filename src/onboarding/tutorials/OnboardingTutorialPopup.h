#pragma once
#include "ui/popups/Popup.h"

// Tells a new player what a screen is for, when it is first opened, and again until the player has
// understood.
class OnboardingTutorialPopup : public Popup {
 public:
  enum class TUTORIAL { CARDS, DECK_BUILDING, BUILDING_A_DECK, TRADING, COLLECTION, FUSION };

  static void OfferAll();  // once the player knows the game
  static void CheckToShow(TUTORIAL tutorial);
  static void Open(TUTORIAL tutorial);

  void Bind(Binder& bind) override;

 private:
  TUTORIAL tutorial = TUTORIAL::CARDS;
  void DontShowPopupAgain();
};
