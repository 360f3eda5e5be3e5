#pragma once
#include "engine/core/Object.h"

// Explains the deck scene to a new player, each thing once, and keeps deck building locked until the player
// has finished a league game or two casual ones.
class DeckBuildingTutorialController : public Component {
 public:
  virtual bool CheckDeckBuildingLocked() const;
  void ShowUnlockPopup() const;
  void BuilderOpened();

  void Start() override;

 private:
  bool CanShowTutorials() const;
  // The first thing from this one on that the player hasn't been told.
  void CheckCanShowDeckBuildingTutorial(size_t step);
  void DisplayTutorial(size_t step);
};
