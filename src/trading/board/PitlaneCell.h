#pragma once
#include "engine/ui/CellPool.h"
#include "trading/board/CommunityController.h"

class AvatarHelper;
class CanvasGroup;
class DeckSelectedCardCell;
class Text;

// A post of the board: which card, who, and whether the player can answer it. The card grows while it is
// held.
class PitlaneCell : public CellView {
 public:
  Event<const RWPitlaneMessage&> pressed;
  void SetData(const RWPitlaneMessage& post, const Ref<Object>& zoomView = {});
  void Bind(Binder& bind) override;

 private:
  RWPitlaneMessage pitlaneMessage;
  Ref<DeckSelectedCardCell> card;
  Ref<AvatarHelper> avatar;
  Ref<Text> usernameLabel, messageLabel, duplicatesLabel, timeLabel;
  Ref<CanvasGroup> tapCellButton;
  Ref<Object> answerSign, myPostImage, ownBackground, helps;
  Timer ageing;
  void ShowAge();
  void CellTapped() { pressed(pitlaneMessage); }
};
