#pragma once
#include "engine/core/Object.h"

class AvatarHelper;
class Text;

// By which name others find the player, to be copied or sent as a link; and the way to somebody's code.
class AddFriendViewController : public Component {
 public:
  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<AvatarHelper> avatarHelper;
  Ref<Text> usernameLabel, copyLabel, shareButtonText;
  Ref<Object> nameHint, copyButton, qrCodeButton;

  void NicknameUpdated();
  void CopyUsernameButtonPressed();
  void ShareUsernameButtonPressed();
  static void ScanQRCode();
};
