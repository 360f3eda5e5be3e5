#include "social/FriendQRCodePopup.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/draw/QrCode.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "links/DynamicLinkHandler.h"
#include "social/avatars/AvatarHelper.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<FriendQRCodePopup> registered;
}

void FriendQRCodePopup::Open(int linkType) {
  auto& popup = CanvasOverlay::Instance()->Open<FriendQRCodePopup>("Friends/FriendQRCodePopup");
  popup.avatarHelper->LoadAvatarForUser(Customer::Instance()->custId);
  popup.usernameLabel->SetText(Customer::Instance()->ShownNickname());
  popup.infoText->Show(linkType == DynamicLinkHandler::Referral ? "Scan this and get a pack."
                                                                : "Scan this to become friends.");
  popup.qrCodeImage->SetTexture(QrCode(DynamicLinkHandler::AddressOf(linkType)));
}

void FriendQRCodePopup::Bind(Binder& bind) {
  bind("avatar", avatarHelper)("usernameLabel", usernameLabel)("infoText", infoText)("qrCodeImage",
                                                                                     qrCodeImage);
}
