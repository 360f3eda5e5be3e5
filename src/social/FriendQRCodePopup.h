#pragma once
#include "ui/popups/Popup.h"

class AvatarHelper;
class Image;
class Localised;
class Text;

// A link of the player's for the camera of somebody beside them.
class FriendQRCodePopup : public Popup {
 public:
  static void Open(int linkType);  // of the DynamicLinkHandler: AddFriend or Referral
  void Bind(Binder& bind) override;

 private:
  Ref<AvatarHelper> avatarHelper;
  Ref<Text> usernameLabel;
  Ref<Localised> infoText;
  Ref<Image> qrCodeImage;
};
