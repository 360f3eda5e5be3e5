#pragma once
#include "engine/core/Object.h"

class TarvoRawImage;
class Text;
class VFXXPNotification;

// The home screen: who plays, how far they have come and what they own.
class HomeHubController : public Component {
 public:
  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<TarvoRawImage> background;
  Ref<Text> nicknameLabel, initialLabel, levelLabel, rankLabel, xpLabel;
  Ref<Text> coinsLabel, gemsLabel, tokensLabel, signOutLabel;
  Ref<VFXXPNotification> xpNotification;
  Ref<Object> xpFill, guestCard, guestWarning;
  bool warned = false;  // that a guest's cards are on this device only

  void ShowPlayer();
  void ShowBalances();
  void NicknamePressed();
  void CreateAccountPressed();
  void SettingsPressed();
  void CollectionPressed();
  void DecksPressed();
  void SignOutPressed();
};
