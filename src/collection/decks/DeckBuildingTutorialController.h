#pragma once
#include "engine/core/Object.h"

class DeckBuildingCollectionView;

// Explains the deck scene to a new player, each thing once, and keeps deck building locked until the player
// has finished a league game or two casual ones.
class DeckBuildingTutorialController : public Component {
 public:
  virtual bool CheckDeckBuildingLocked() const;
  void ShowUnlockPopup() const;
  void BuilderOpened(DeckBuildingCollectionView& builder, bool isNewDeck);

  void Start() override;

 private:
  Timer next;

  bool CanShowTutorials() const;
  void ShowNextOfScene();
  void DisplayTutorialAfterDelay(size_t step, Object& screen);
  void DisplayTutorial(size_t step, Object& screen);
  void TouchOnceMore(Vec2 place);
  void DisplayNewDeckHand(DeckBuildingCollectionView& builder);
};
