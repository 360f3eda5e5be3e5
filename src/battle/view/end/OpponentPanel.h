#pragma once
#include "battle/engine/records/GameStaticData.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

class Localised;
class TauntBubble;
class TauntsPopupController;
struct TQNonCon;

// The player just met: to befriend, and to say something to.
class OpponentPanel : public Component {
 public:
  Ref<TauntsPopupController> tauntsPopupController;
  Ref<TauntBubble> myTaunt;

  void Show(const PlayerData& opponent, bool isFriend);

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  PlayerData oppData;
  Ref<Object> friendButtonsAvatar;
  Ref<Text> opponentNameText;
  Ref<Button> addFriendButton, messageButton;
  Ref<Localised> addFriendButtonLabel, messageButtonText;

  void ShowFriendship();
  void AddFriendButtonPressed();
  void LoadTauntScreen();
  void SendTaunt(const TQNonCon& taunt);
  void UpdateUIForSendingTaunt();
};
