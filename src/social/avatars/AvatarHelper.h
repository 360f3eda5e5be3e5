#pragma once
#include "account/CustProfile.h"
#include "app/RWFirebaseRequest.h"
#include "engine/core/Object.h"
#include "ui/images/PlayerPicture.h"

class TarvoRawImage;

// Shows any player's avatar in the part `avatarImage`. What lies below it is seen until the picture has come,
// and when there is none.
class AvatarHelper : public Component, public PlayerPicture {
 public:
  // Hears the player's profile once the picture has been asked for, or null when there is none.
  using Finished = std::function<void(const CustProfile*)>;

  CustProfile custProfile;  // read last

  void LoadAvatarForUser(const std::string& custId, Finished finishedRequest = {});
  void ShowPlayer(const std::string& custId) override { LoadAvatarForUser(custId); }
  void LoadAvatarForBot(const std::string& avatarKey);
  const std::string& Player() const { return customerID; }  // empty for a bot

  // Where the picture of a profile's avatar is, for ImageManager.
  static std::string PictureOf(std::string avatarKey, bool large = false);

  void Bind(Binder& bind) override;

 private:
  Ref<TarvoRawImage> avatarImage;
  std::string customerID;  // asked for last
  RWFirebaseRequest profileRequest;
  bool loadLargeAvatar = false;       // the full picture
  bool loadAvatarForProfile = false;  // reads also the signed-in player's profile anew

  void Show(const std::string& avatarKey);
};
