#pragma once
#include "engine/ui/CellPool.h"
#include "trading/board/CommunityController.h"

class AvatarHelper;
class CanvasGroup;
class CardManagerView;
class Text;

// A post of the board: which card, who, and whether the player can answer it.
class PitlaneCell : public CellView {
 public:
  Event<const RWPitlaneMessage&> pressed;
  void SetData(const RWPitlaneMessage& post);
  void Bind(Binder& bind) override;

 private:
  RWPitlaneMessage pitlaneMessage;
  Ref<CardManagerView> cardManagerView;
  Ref<AvatarHelper> avatar;
  Ref<Text> usernameLabel, messageLabel, duplicatesLabel, timeLabel;
  Ref<CanvasGroup> tapCellButton;
  Ref<Object> answerSign, myPostImage, ownBackground, helps;
  void CellTapped() { pressed(pitlaneMessage); }
};
