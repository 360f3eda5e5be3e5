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
  std::optional<Vec2> touched;  // last, since a bubble came

  bool CanShowTutorials() const;
  void ShowNextOfScene();
  void DisplayTutorialAfterDelay(size_t step, Object& screen);
  void DisplayTutorial(size_t step, Object& screen);
  bool TouchOnceMore(size_t step, const Object& bubble, const Object& target);
  void DisplayNewDeckHand(DeckBuildingCollectionView& builder);
};
