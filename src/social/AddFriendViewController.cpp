#include "social/AddFriendViewController.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "links/DynamicLinkHandler.h"
#include "services/Camera.h"
#include "services/Services.h"
#include "services/WebAddress.h"
#include "social/FriendQRCodePopup.h"
#include "social/avatars/AvatarHelper.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/popups/BasicPopupController.h"

namespace {

Registered<AddFriendViewController> registered;

// Guests share a name, and can't be found by it.
bool IsGuest() { return !Customer::Instance()->HasNickname(); }

}  // namespace

void AddFriendViewController::Bind(Binder& bind) {
  bind("avatar", avatarHelper)("usernameLabel", usernameLabel)("nameHint", nameHint)("copyButton",
                                                                                     copyButton);
  bind("copyLabel", copyLabel)("shareButtonText", shareButtonText);
  bind.Action("CopyUsernameButtonPressed", &AddFriendViewController::CopyUsernameButtonPressed);
  bind("qrCodeButton", qrCodeButton);
  bind.Action("GenerateQRButtonPressed",
              [](Object&) { FriendQRCodePopup::Open(DynamicLinkHandler::AddFriend); });
  bind.Action("ShareUsernameButtonPressed", &AddFriendViewController::ShareUsernameButtonPressed);
  bind.Action("ScanQRCode", [](Object&) { ScanQRCode(); });
}

void AddFriendViewController::Start() {
  avatarHelper->LoadAvatarForUser(Customer::Instance()->custId);
  Customer::Instance()->nicknameChanged.Add(this, &AddFriendViewController::NicknameUpdated);
  NicknameUpdated();
}

void AddFriendViewController::NicknameUpdated() {
  usernameLabel->SetText(Customer::Instance()->ShownNickname());
  nameHint->SetActive(!IsGuest());
  copyButton->SetActive(!IsGuest());
  qrCodeButton->SetActive(!IsGuest());
  copyLabel->SetText(Localised::Of("Copy"));
  shareButtonText->SetText(Localised::Of(IsGuest() ? "CREATE PLAYER NAME" : "SHARE PLAYER NAME"));
}

void AddFriendViewController::CopyUsernameButtonPressed() {
  Services::Current().clipboard.SetText(Customer::Instance()->nickname());
  copyLabel->SetText(Localised::Of("Copied"));
  After(2, [this] { copyLabel->SetText(Localised::Of("Copy")); });
}

void AddFriendViewController::ShareUsernameButtonPressed() {
  if (IsGuest()) return void(CanvasOverlay::Instance()->Open<Popup>("Profile/ProfileNicknamePopup"));
  DynamicLinkHandler::ShareDynamicLink(DynamicLinkHandler::AddFriend);
}

void AddFriendViewController::ScanQRCode() {
  const std::string code = Camera::ReadCode();
  if (code.empty()) {
    BasicPopupController::Tell(
        Localised::Of("No code found"),
        Localised::Of("Put a picture of the code into this folder, then try again: {0}",
                      Camera::Pictures().string()));
  } else if (WebAddress::Parse(code)) {
    DynamicLinkHandler::ParseDynamicLink(code);
  } else {  // a name, then
    DynamicLinkHandler::Get().Act(DynamicLinkHandler::Action::OpenScene, "Friends", code + "sceneTab1");
  }
}
