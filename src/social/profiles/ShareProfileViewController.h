#pragma once
#include "social/profiles/CustomerProfile.h"
#include "social/sharing/SharedPicture.h"

class AvatarHelper;
class ProfilePage;

// A player as a poster. What they have no favourites of takes no room.
class ShareProfileViewController : public SharedPicture {
 public:
  void Show(const std::string& customerId, const CustomerProfile& profile);
  void GetText(std::function<void(const std::string&)> got) override;
  void Bind(Binder& bind) override;

 private:
  Ref<ProfilePage> page;
  Ref<AvatarHelper> largeAvatar;
  Ref<Object> cardsSection;

  void FanCards(size_t count);
};
