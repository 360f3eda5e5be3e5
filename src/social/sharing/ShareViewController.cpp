#include "social/sharing/ShareViewController.h"

#include "account/CustomerManager.h"
#include "app/AnalyticsManager.h"
#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "app/Numbers.h"
#include "cards/views/CardManagerView.h"
#include "collection/decks/DeckCardSlotsViewController.h"
#include "collection/decks/DeckSharingRequests.h"
#include "collection/decks/DeckStats.h"
#include "engine/core/Binder.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Button.h"
#include "engine/ui/Capture.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Toggle.h"
#include "links/DynamicLinkHandler.h"
#include "links/ReferralRequests.h"
#include "services/Services.h"
#include "social/AvatarHelper.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<ShareViewController> registered;

// The text that goes with a card ends in "#".
std::string HashtagOf(const std::string& name) {
  std::string tag = ToLower(name);
  std::erase(tag, ' ');
  return tag;
}
}  // namespace

void ShareViewController::Bind(Binder& bind) {
  bind("imageHolder", imageHolder)("imageToShare", imageToShare)("loadingSpinner", loadingSpinner);
  bind("nicknameLabel", nicknameLabel)("referralLabel", referralLabel)("avatar", avatar);
  bind("nameToggle", nameToggle)("referralSwitch", referralSwitch)("referralToggle", referralToggle);
  bind("shareButton", shareButton);
  bind.Optional("cardManagerView", cardManagerView);
  bind.Optional("deckCardSlotsView", shareDeckCardsController);
  bind.Optional("deckImage", deckImage).Optional("deckCardBack", deckCardBack);
  bind.Optional("deckNameLabel", deckNameLabel).Optional("deckCodeLabel", deckCodeLabel);
  bind.Optional("energyLabel", energyLabel).Optional("powerLabel", powerLabel);
  bind.Optional("powerPerEnergyLabel", powerPerEnergyLabel);
  bind("copyButton", copyButton)("copyLabel", copyLabel);
  bind.Action("UsernameTogglePressed",
              [this](Object&) { nicknameLabel->object().SetActive(nameToggle->IsOn()); });
  bind.Action("ReferralCodeTogglePressed",
              [this](Object&) { referralLabel->object().SetActive(referralToggle->IsOn()); });
  bind.Action("CopyPressed", &ShareViewController::CopyPressed);
  bind.Action("ShareButtonPressed", &ShareViewController::ShareButtonPressed);
}

void ShareViewController::ShareCard(int cardModelIDToShare, const std::string& source) {
  auto& view = CanvasOverlay::Instance()->Open<ShareViewController>("Sharing/ShareView");
  view.ShowSender();
  view.source = source;
  view.card = DatabaseManager::GetCardModel(cardModelIDToShare);
  view.cardManagerView->LoadCardModel(view.card);
}

void ShareViewController::ShareDeck(const RWDeck& deck) {
  if (std::ranges::any_of(deck.DeckCardModels(), [](const CardModel& card) { return card != nullptr; }))
    CanvasOverlay::Instance()->Open<ShareViewController>("Sharing/DeckShareView").SetupDeck(deck);
}

void ShareViewController::ShowSender() {
  const Customer& player = *Customer::Instance();
  avatar->LoadAvatarForUser(player.custId);
  const std::string& rank = player.custProfile.rank;
  nicknameLabel->SetText(player.ShownNickname() + (rank.empty() ? "" : " - " + rank));
  ShowReferralCode();
}

// Guests have none, and a player who may still enter somebody else's has other things to do first.
void ShareViewController::ShowReferralCode() {
  const CustProfile& profile = Customer::Instance()->custProfile;
  const bool mayEnterOne = profile.enterReferralCodeEnabled && profile.enterReferralCodeTimestamp != 0;
  if (CustomerManager::Instance()->IsGuest() || mayEnterOne) return;
  ::Send<ReferralTierStatusRequest>().Then(this, [this](const auto& status) {
    if (status->answer.referralCode.empty()) return;
    referralLabel->SetText(Localised::Of("Referral Code: [NUMBER]", status->answer.referralCode));
    referralLabel->object().SetActive(true);
    referralSwitch->SetActive(true);
  });
}

void ShareViewController::Update() {
  const Vec2 room = imageHolder->rect.Size(), size = imageToShare->rect.Size();
  imageToShare->rect.SetScale(std::min(room.x / size.x, room.y / size.y));
  if (shareButton->Interactable() || !IsReady()) return;
  shareButton->SetInteractable(true);
  loadingSpinner->SetActive(false);
}

bool ShareViewController::IsReady() const {
  if (shareDeckCardsController && deckCode.empty()) return false;
  return std::ranges::all_of(imageToShare->GetAllInChildren<CardManagerView>(),
                             [](const auto* view) { return !view->cardModel || view->frontFace->Settled(); });
}

// --- Decks ---

void ShareViewController::SetupDeck(const RWDeck& deck) {
  deckNameLabel->SetText(deck.name);
  ImageManager::LoadImageForKey(DeckCosmetics::SleevePicture(deck.Sleeve()), deckImage);
  ImageManager::LoadImageForKey(DeckCosmetics::CardBackPicture(deck.CardBack()), deckCardBack);
  DeckSlots slots;
  slots.Load(deck.cards);
  shareDeckCardsController->UpdateViewWithDeck(slots);
  ShowNumbers(slots.Cards());
  std::vector<int> cards;
  for (const CardModel& shared : slots.Cards())
    if (shared) cards.push_back(shared->id);
  ::Send<SendDeckCodeRequest>(cards).Then(this, [this](const auto& request) {
    if (!request->succeeded) return Close();
    deckCode = AppStaticData::Get().sharedDeckCode = request->answer;
    deckCodeLabel->SetText(deckCode);
    copyButton->SetActive(true);
  });
  ShowSender();
}

// An empty slot counts as a card without either.
void ShareViewController::ShowNumbers(const CardList& slots) {
  const DeckStats stats(slots);
  const auto power = static_cast<float>(stats.power.Total()),
             energy = static_cast<float>(stats.energy.Total());
  const auto count = static_cast<float>(slots.size());
  energyLabel->SetText(Numbers::Decimal(energy / count, 1));
  powerLabel->SetText(Numbers::Decimal(power / count, 1));
  powerPerEnergyLabel->SetText(Numbers::Decimal(energy == 0 ? power : power / energy, 1));
}

void ShareViewController::CopyPressed() {
  Services::Current().clipboard.SetText(deckCode);
  copyLabel->SetText(Localised::Of("Copied"));
}

// --- Sending ---

void ShareViewController::ShareButtonPressed() {
  shareButton->SetInteractable(false);
  if (!shareDeckCardsController) {
    AnalyticsManager::ContentShared(source, card->name);
    return Send(AppStaticData::Get().configuration.cardShareText + HashtagOf(card->name));
  }
  DynamicLinkHandler::ShareDynamicLink(
      DynamicLinkHandler::Deck, [this, alive = Ref<ShareViewController>(*this)](const std::string& link) {
        if (alive) Send(Localised::Of("SHARE_DECK_CHECK_OUT", link, deckCode));
      });
}

void ShareViewController::Send(const std::string& text) {
  Services::Current().shareSheet.Share(text, Capture::ToPng(*imageToShare));
  AppStaticData::Get().sharedDeckCode.clear();
  Close();
}
