#include "social/sharing/ShareViewController.h"

#include "account/CustomerManager.h"
#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "cards/views/CardManagerView.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/draw/Background.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/QrCode.h"
#include "engine/ui/Button.h"
#include "engine/ui/Capture.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/SceneChange.h"
#include "engine/ui/Toggle.h"
#include "links/ReferralRequests.h"
#include "services/Services.h"
#include "social/avatars/AvatarHelper.h"
#include "social/sharing/ShareCardController.h"
#include "social/sharing/ShareDeckCardsController.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/overlay/LoadingView.h"

namespace {
Registered<ShareViewController> registered;
}

void ShareViewController::ShareCard(int cardModelIDToShare, const std::string& source) {
  Open<ShareCardController>("Sharing/ShareView").Show(cardModelIDToShare, source);
}

void ShareViewController::ShareDeck(const RWDeck& deck) {
  if (std::ranges::any_of(deck.DeckCardModels(), [](const CardModel& card) { return card != nullptr; }))
    Open<ShareDeckCardsController>("Sharing/DeckShareView").Show(deck);
}

SharedPicture& ShareViewController::Open(const std::string& layout) {
  // Its many parts come as one picture.
  World::Current().Get<SceneChange>().Begin(SceneChange::mostForPopups);
  auto& view = CanvasOverlay::Instance()->Open<ShareViewController>(layout);
  view.ShowSender();
  return *view.imageToShare;
}

void ShareViewController::Bind(Binder& bind) {
  bind("imageHolder", imageHolder)("imageToShare", imageToShare)("loadingSpinner", loadingSpinner);
  bind("nicknameLabel", nicknameLabel)("senderRankLabel", rankLabel)("referralLabel", referralLabel);
  bind("avatar", avatar)("qrCodeImage", qrCodeImage);
  bind("nameToggle", nameToggle)("referralSwitch", referralSwitch)("referralToggle", referralToggle);
  bind("otherSwitch", otherSwitch)("otherToggle", otherToggle);
  bind("shareButton", shareButton)("copyButton", copyButton)("copyLabel", copyLabel);
  bind.Action("UsernameTogglePressed", [this](Object&) { ShowName(nameToggle->IsOn()); });
  bind.Action("ReferralCodeTogglePressed", [this](Object&) { ShowReferralCode(referralToggle->IsOn()); });
  bind.Action("OtherTogglePressed",
              [this](Object&) { imageToShare->otherPlayer->SetActive(otherToggle->IsOn()); });
  bind.Action("CopyPressed", &ShareViewController::CopyPressed);
  bind.Action("ShareButtonPressed", &ShareViewController::ShareButtonPressed);
}

// --- Who sends it ---

void ShareViewController::ShowSender() {
  const Customer& player = *Customer::Instance();
  avatar->LoadAvatarForUser(player.custId);
  nicknameLabel->SetText(player.ShownNickname());
  rankLabel->SetText(Localised::Of(player.custProfile.rank));
  otherSwitch->SetActive(imageToShare->otherPlayer);
  ShowName(true);
  ShowReferralCode(false);
  AskForReferralCode();
}

void ShareViewController::ShowName(bool shown) {
  nicknameLabel->object().SetActive(shown);
  if (imageToShare->ownName) imageToShare->ownName->SetActive(shown);
  rankLabel->object().SetActive(shown && !rankLabel->GetText().empty());
}

// The way into the game is there in any case. It doesn't name the player, who may be hidden.
void ShareViewController::ShowReferralCode(bool shown) {
  referralLabel->object().SetActive(shown);
  const std::string& address = AppStaticData::Get().configuration.linkUrl;
  qrCodeImage->SetTexture(
      QrCode(shown ? address + "?referral=" + Customer::Instance()->referralCode : address));
}

// Guests have none, and a player who may still enter somebody else's has other things to do first.
void ShareViewController::AskForReferralCode() {
  const auto& manager = *CustomerManager::Instance();
  if (manager.IsGuest() || manager.MayEnterReferralCode()) return;
  ::Send<ReferralTierStatusRequest>().Then(this, [this](const auto& status) {
    if (status->answer.referralCode.empty()) return;
    referralLabel->SetText(Localised::Of("Referral Code: [NUMBER]", status->answer.referralCode));
    referralSwitch->SetActive(true);
    ShowReferralCode(true);
  });
}

// --- The picture ---

void ShareViewController::Update() {
  if (imageToShare->failed) return Close();
  const Vec2 room = imageHolder->rect.Size(), size = imageToShare->object().rect.Size();
  imageToShare->object().rect.SetScale(std::min(room.x / size.x, room.y / size.y));
  if (shareButton->Interactable() || !loadingSpinner->ActiveSelf() || !IsReady()) return;
  shareButton->SetInteractable(true);
  copyButton->SetActive(!imageToShare->deckCode.empty());
  loadingSpinner->SetActive(false);
}

bool ShareViewController::IsReady() const {
  const Object& picture = imageToShare->object();
  return imageToShare->IsReady() &&
         std::ranges::none_of(picture.GetAllInChildren<TarvoRawImage>(), &TarvoRawImage::Waits) &&
         std::ranges::all_of(picture.GetAllInChildren<CardManagerView>(),
                             [](const auto* view) { return !view->cardModel || view->frontFace->Settled(); });
}

void ShareViewController::CopyPressed() {
  Services::Current().clipboard.SetText(imageToShare->deckCode);
  copyLabel->SetText(Localised::Of("Copied"));
}

void ShareViewController::ShareButtonPressed() { StartRoutine(Share()); }

// Its words may need a link from the operator, and the file takes many frames' time.
Routine ShareViewController::Share() {
  const LoadingView loading;
  const Answer<std::string> text;
  imageToShare->GetText(text);
  co_await loading.For(text);
  if (!text.Ready()) co_return;
  auto file = Background::Begin(
      [picture = Capture::ToPicture(imageToShare->object())] { return EncodePng(*picture); });
  co_await Until([&] {
    if (world().clock.DrivenByHand()) file.wait();
    return file.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
  });
  Services::Current().shareSheet.Share(text.Value(), file.get());
  Close();
}
