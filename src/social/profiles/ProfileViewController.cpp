#include "social/profiles/ProfileViewController.h"

#include "account/CreateNickname.h"
#include "account/CustomerManager.h"
#include "app/Localised.h"
#include "app/ShownName.h"
#include "cards/db/DatabaseManager.h"
#include "collection/decks/CardReplaceRemovePopup.h"
#include "collection/decks/SharedDeckView.h"
#include "engine/core/Binder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "engine/ui/Theme.h"
#include "engine/ui/Toggle.h"
#include "progression/achievements/AchievementDetailView.h"
#include "progression/achievements/AchievementsViewController.h"
#include "progression/tasks/TasksManager.h"
#include "services/Services.h"
#include "social/avatars/AvatarHelper.h"
#include "social/avatars/PlayerNonconImageLoader.h"
#include "social/profiles/ProfileCardsSelectView.h"
#include "social/profiles/ProfileNameColourPopup.h"
#include "social/profiles/SelectAvatarView.h"
#include "social/profiles/SelectBackgroundView.h"
#include "social/profiles/ShareProfileViewController.h"
#include "social/sharing/ShareViewController.h"
#include "ui/effects/GrowFrom.h"
#include "ui/overlay/LoadingView.h"

namespace {
Registered<ProfileViewController> registered;
}

void ProfileViewController::Bind(Binder& bind) {
  bind("page", page)("scroller", scroller)("avatarButton", avatar)("loadingSpinner", loadingSpinner);
  bind("topShade", topShade)("lastPlayedDeckButton", lastPlayedDeckButton);
  bind("ownOnly", ownOnly)("onlineToggle", onlineToggle)("deckToggle", deckToggle);
  bind("onlineLabel", onlineLabel);
  bind.Action("AvatarButtonPressed", &ProfileViewController::AvatarButtonPressed);
  bind.Action("BackgroundButtonPressed", &ProfileViewController::BackgroundButtonPressed);
  bind.Action("ShareButtonPressed", [this](Object&) {
    ShareViewController::Open<ShareProfileViewController>("Sharing/ProfileShareView")
        .Show(customerID, customerProfile);
  });
  bind.Action("UsernameButtonPressed", &ProfileViewController::UsernameButtonPressed);
  bind.Action("NameColourButtonPressed", &ProfileViewController::NameColourButtonPressed);
  bind.Action("LastPlayedDeckButtonPressed", &ProfileViewController::LastPlayedDeckButtonPressed);
  bind.Action("OnlineStatusTogglePressed", &ProfileViewController::OnlineStatusTogglePressed);
  bind.Action("DeckTogglePressed", &ProfileViewController::DeckTogglePressed);
}

ProfileViewController& ProfileViewController::Open(const std::string& customerId, const Object* picture) {
  auto& view = CanvasOverlay::Instance()->Open<ProfileViewController>("Profile/ProfileView");
  view.customerID = customerId;
  if (picture) view.pressed = picture->rect.WorldRect();
  return view;
}

bool ProfileViewController::IsOwn() const {
  const Customer* player = Customer::Instance();
  return player && player->custId == customerID;
}

void ProfileViewController::Opened() {
  page->object().SetActive(false);
  page->pressed.Add(this, &ProfileViewController::SlotPressed);
  scroller->scrolled.Add(this, [this](Vec2 place) {
    topShade->GetOrAdd<CanvasGroup>().opacity = std::clamp(place.y / 200, 0.0f, 1.0f);
  });
  topShade->GetOrAdd<CanvasGroup>().opacity = 0;
  if (IsOwn()) {
    CustomerManager::Instance()->CustomerUpdatedDelegate.Add(this, &ProfileViewController::ShowAvatar);
    Customer::Instance()->Get<PlayerNonconImageLoader::HomeScenery>().changed.Add(
        this, &ProfileViewController::ShowOwnBackground);
    Customer::Instance()->nicknameChanged.Add(this, [this] {
      customerProfile.username = Customer::Instance()->nickname();
      if (page->object().ActiveSelf()) SetupProfileView();
    });
  }
  LoadData();
}

// Also after a change whose outcome the backend knows best.
void ProfileViewController::LoadData() {
  loadingSpinner->SetActive(true);
  Send<CustomerProfileRequest>(customerID).Then(this, [this](const auto& request) {
    loadingSpinner->SetActive(false);
    if (request->succeeded) {
      customerProfile = request->answer;
      SetupProfileView();
    } else if (!page->object().ActiveSelf()) {
      Close();
    }
  });
}

void ProfileViewController::SetupProfileView() {
  const bool isOwn = IsOwn();
  for (const Ref<Object>& part : ownOnly) part->SetActive(isOwn);
  lastPlayedDeckButton->SetActive(!isOwn && !customerProfile.lastPlayedDeck.empty());
  page->object().SetActive(true);
  page->Show(customerProfile, isOwn);
  ShowAvatar();
  if (const auto from = std::exchange(pressed, {})) {
    Layout::RebuildNow(page->object());
    GrowFrom(avatar->object(), *from, 0.35);
  }
  if (!isOwn) return;
  ShowOwnBackground();
  const int status = Services::Current().preferences.GetInt(customerID + "_online_status");
  onlineToggle->SetOnQuietly(status != static_cast<int>(OnlineStatus::DoNotDisturb));
  ShowOnlineStatus();
  deckToggle->SetOnQuietly(customerProfile.deckVisible);
}

void ProfileViewController::ShowAvatar() {
  const Customer* player = Customer::Instance();
  const std::string worn = IsOwn() ? player->custProfile.avatar : customerID;
  if (std::exchange(shownAvatar, worn) != worn) avatar->LoadAvatarForUser(customerID);
}

// Others see what the player sees.
void ProfileViewController::ShowOwnBackground() {
  const std::string key = PlayerNonconImageLoader::GetHomeScreenBackgroundKey();
  page->ShowBackground(key);
  if (std::exchange(customerProfile.background, key) != key)
    Services::Current().database.Reference("cust_profiles/" + customerID + "/background").Set(key);
}

// --- Places ---

void ProfileViewController::SlotPressed(ProfilePage::Section section, size_t place) {
  const auto& recent = customerProfile.recentAchievements;
  if (section == ProfilePage::Cards) return CardSlotPressed(place);
  if (section == ProfilePage::FavouriteAchievements) return FavouriteAchievementSlotPressed(place);
  if (section == ProfilePage::Avatars) return FavouriteAvatarSlotPressed(place);
  if (place < recent.size()) ShowAchievementDetailView(recent[place]);
}

void ProfileViewController::CardSlotPressed(size_t place) {
  const auto& codes = customerProfile.favoriteCards;
  const CardModel card = place < codes.size() ? DatabaseManager::GetCardModelWithCode(codes[place]) : nullptr;
  if (!card) {
    if (IsOwn()) ShowCardCollectionView(nullptr);
    return;
  }
  auto& popup = CardReplaceRemovePopup::Open(card);
  if (!IsOwn()) return;
  popup.replace = [this, card] { ShowCardCollectionView(card); };
  popup.remove = [this, card] { SetFavouriteCards({{card->code, false}}); };
}

void ProfileViewController::ShowCardCollectionView(const CardModel& replaced) {
  auto& picker = ProfileCardsSelectView::Open(customerProfile.favoriteCards);
  picker.picked.Add(this, [this, &picker, replaced](const CardModel& card) {
    const bool isFavourite = std::ranges::count(customerProfile.favoriteCards, card->code) > 0;
    if (isFavourite && replaced && replaced->code != card->code) return;  // it stands in another place
    Json changes = {{card->code, !isFavourite}};
    if (replaced && !isFavourite) changes = {{replaced->code, false}, {card->code, true}};
    SetFavouriteCards(changes);
    picker.object().Get<Popup>()->Close();
  });
}

void ProfileViewController::SetFavouriteCards(const Json& changes) {
  Send<SetFavouriteCardsRequest>(changes).Then(this, [this, loading = LoadingView()](const auto& request) {
    if (!request->succeeded) return;
    customerProfile.favoriteCards = request->answer;
    SetupProfileView();
  });
}

void ProfileViewController::FavouriteAchievementSlotPressed(size_t place) {
  const auto& favourites = customerProfile.favoriteAchievements;
  const bool isFilled = place < favourites.size();
  if (!IsOwn()) {
    if (isFilled) ShowAchievementDetailView(favourites[place]);
    return;
  }
  auto& picker =
      CanvasOverlay::Instance()->Open<AchievementsViewController>("Achievements/AchievementPicker");
  Popup& popup = *picker.object().Get<Popup>();
  const std::string replaced = isFilled ? favourites[place].code : "";
  picker.picked = [this, &popup, replaced](const TQAchievementTask& achievement) {
    const bool isFavourite = std::ranges::count(customerProfile.favoriteAchievements, achievement.code,
                                                &TQAchievementTask::code) > 0;
    if (isFavourite && !replaced.empty() && replaced != achievement.code) return;  // in another place
    StartRoutine(Star(achievement.code, !isFavourite, isFavourite ? "" : replaced));
    popup.Close();
  };
  popup.closed.Add(this, &ProfileViewController::LoadData);  // stars may have been set in the list
}

Routine ProfileViewController::Star(std::string code, bool starred, std::string instead) {
  const LoadingView loading;
  co_await Customer::Instance()->Get<TasksManager>().SendStarredTasks(code, starred, instead);
  LoadData();
  co_await Until([&] { return !loadingSpinner->ActiveSelf() || loading.IsLeft(); });
}

void ProfileViewController::ShowAchievementDetailView(const TQAchievementTask& achievement) {
  auto& detail = CanvasOverlay::Instance()->Open<AchievementDetailView>("Achievements/AchievementDetailView");
  detail.Show(achievement, IsOwn() ? "" : ShownName(customerProfile.username));
  if (IsOwn()) detail.closed.Add(this, &ProfileViewController::LoadData);  // it may have a star now
}

void ProfileViewController::FavouriteAvatarSlotPressed(size_t place) {
  if (!IsOwn()) return;
  std::vector<std::string> codes;
  for (const FavouriteAvatar& favourite : customerProfile.favoriteAvatars) codes.push_back(favourite.code);
  SelectAvatarView::OpenFavourites(codes, place).favouritesChanged.Add(this, [this](const auto& favourites) {
    customerProfile.favoriteAvatars.clear();
    for (const std::string& code : favourites) customerProfile.favoriteAvatars.push_back({.code = code});
    SetupProfileView();
  });
}

// --- Buttons ---

void ProfileViewController::AvatarButtonPressed() {
  if (IsOwn()) SelectAvatarView::Open();
}

void ProfileViewController::BackgroundButtonPressed() { SelectBackgroundView::Open(); }

void ProfileViewController::UsernameButtonPressed() {
  if (IsOwn()) CanvasOverlay::Instance()->Open<CreateNickname>("Profile/ProfileNicknamePopup");
}

void ProfileViewController::NameColourButtonPressed() {
  ProfileNameColourPopup::Open(customerProfile).chosen.Add(this, [this](const std::string& colour) {
    customerProfile.nameColor = colour;
    SetupProfileView();
  });
}

void ProfileViewController::LastPlayedDeckButtonPressed() {
  CardList deck = DatabaseManager::GetAllCardsWithCodes(customerProfile.lastPlayedDeck);
  std::ranges::stable_sort(deck, {}, [](const CardModel& card) {
    return std::tuple(-card->rarity, card->albumKey, card->cid);  // the finest first
  });
  std::vector<int> cards;
  for (const CardModel& card : deck) cards.push_back(card->id);
  SharedDeckView::Open(nullptr, RWDeck::CopyOf(Localised::Of("Last played deck"), cards))
      .ShowMaker(ShownName(customerProfile.username), std::atoll(customerID.c_str()));
}

void ProfileViewController::OnlineStatusTogglePressed() {
  const OnlineStatus status = onlineToggle->IsOn() ? OnlineStatus::Online : OnlineStatus::DoNotDisturb;
  Services::Current().preferences.SetInt(customerID + "_online_status", static_cast<int>(status));
  CustomerManager::Instance()->SetOnlineStatus(status);
  ShowOnlineStatus();
}

void ProfileViewController::ShowOnlineStatus() {
  const bool online = onlineToggle->IsOn();
  onlineLabel->Show(online ? "Online" : "Busy");
  onlineLabel->object().Get<Text>()->color = Theme::Get().ColorOf(online ? ThemeColour("good") : "danger");
}

// A failed request puts the switch back: nobody is to believe a deck hidden that isn't.
void ProfileViewController::DeckTogglePressed() {
  const bool visible = deckToggle->IsOn();
  deckToggle->SetInteractable(false);
  Send<CustomerProfileDeckVisibilityRequest>(visible).Then(this, [this, visible](const auto& request) {
    deckToggle->SetInteractable(true);
    if (request->succeeded) customerProfile.deckVisible = visible;
    deckToggle->SetOnQuietly(customerProfile.deckVisible);
  });
}
