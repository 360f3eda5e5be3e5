#pragma once
#include "ui/popups/Popup.h"

class GenericCameraController;
class GenericNavBarController;
class PreferenceSwitch;
class PurchaseHistoryView;
class Text;

// Language, sound, account and how battles look. Opened over the home screen.
class SettingsScreenController : public Popup {
 public:
  SettingsScreenController() { comesBack = true; }
  static void Open();
  void PurchaseHistoryButtonPressed();  // slides to the third view
  void OlderiOSRenderingFixButtonPressed();
  void OwnAllCardsTogglePressed();

  void Bind(Binder& bind) override;
  void Awake() override;
  void Opened() override;
  void BackPressed() override { Back(); }

 private:
  Ref<GenericCameraController> cameraController;
  Ref<GenericNavBarController> navBar;
  Ref<PreferenceSwitch> doNotDisturb;
  Ref<Text> languageLabel, nicknameLabel;
  Ref<PurchaseHistoryView> purchaseHistory;
  Ref<Object> createAccountButton, batterySaver, olderRendering, developer, advertsButton;

  void ShowAccount();
  void ShowLanguage();
  void OnlineStatusChanged();
  void Back();
  void LanguagePressed();
  void NicknamePressed();
  void AccountPressed();
  void RedeemPressed();
};
