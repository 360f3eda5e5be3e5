#pragma once
#include "ui/popups/Popup.h"

class AvatarHelper;
class Text;

// Greets the player by the new name, and tells which friend has invited them.
class OnboardingCompletePopupController : public Popup {
 public:
  static void Open();
  void Bind(Binder& bind) override;
  void Opened() override;

 private:
  Ref<Text> nicknameText, usernameLabel, referrerNicknameText;
  Ref<Object> referrerRow;
  Ref<AvatarHelper> avatar, referrerAvatar;
};
