#pragma once
#include "services/LiveDatabase.h"
#include "social/profiles/ProfilePage.h"
#include "ui/popups/Popup.h"

class AvatarHelper;
class Localised;
class ScrollView;
class Toggle;

// A player's profile over the screen. One's own is also where it is changed.
//
//   ProfileViewController::Open(customerId, pressedPicture);
class ProfileViewController : public Popup {
 public:
  static ProfileViewController& Open(const std::string& customerId, const Object* picture = nullptr);

  void Bind(Binder& bind) override;
  void Opened() override;

 private:
  std::string customerID;
  CustomerProfile customerProfile;
  std::string shownAvatar;
  std::optional<Rect> pressed;  // the picture that the player's grows out of

  Ref<ProfilePage> page;
  Ref<ScrollView> scroller;
  Ref<AvatarHelper> avatar;
  Ref<Object> loadingSpinner, topShade, lastPlayedDeckButton;
  std::vector<Ref<Object>> ownOnly;  // what changes a profile
  Ref<Toggle> onlineToggle, deckToggle;
  Ref<Localised> onlineLabel;

  bool IsOwn() const;
  void LoadData();
  void SetupProfileView();
  void ShowAvatar();
  void ShowOwnBackground();

  void SlotPressed(ProfilePage::Section section, size_t place);
  void CardSlotPressed(size_t place);
  void ShowCardCollectionView(const CardModel& replaced);
  void SetFavouriteCards(const Json& changes);
  void FavouriteAchievementSlotPressed(size_t place);
  Routine Star(std::string code, bool starred, std::string instead);
  void ShowAchievementDetailView(const TQAchievementTask& achievement);
  void FavouriteAvatarSlotPressed(size_t place);

  void AvatarButtonPressed();
  void BackgroundButtonPressed();
  void UsernameButtonPressed();
  void NameColourButtonPressed();
  void LastPlayedDeckButtonPressed();
  void OnlineStatusTogglePressed();
  void ShowOnlineStatus();
  void DeckTogglePressed();
};
