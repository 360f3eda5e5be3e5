#pragma once
#include "battle/view/ArenaShield.h"
#include "battle/view/FeaturedCollectionView.h"
#include "engine/ui/Image.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Text.h"

// The token of one round: its arena, the turn that is played there, and who won it.
class RoundLozengeView : public Component {
 public:
  void Setup(const RoundLozenge& round, int roundNumber);
  void SetActive(int numberOfTurns);
  void SetTurn(int turnNumber, int numberOfTurns);
  void SetResult(int playerScore, int opponentScore);
  void ShowWinner(bool won);
  void DisableRound();  // it is over
  // What the arena gives, and later the round's score; another tap hides it.
  void ToggleInfo() { infoPopUp->Toggle(); }
  void HideInfo() { infoPopUp->object().SetActive(false); }

  void Bind(Binder& bind) override;

 private:
  Ref<Object> activeGlowObject, wonObject, lostObject;
  Ref<ArenaShield> infoPopUp;
  Ref<Image> albumIcon;
  Ref<FeaturedCollectionView> collection;
  Ref<Panel> roundBg;
  Ref<Text> turnText;
};
