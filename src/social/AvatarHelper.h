#pragma once
#include "app/RWFirebaseRequest.h"
#include "engine/core/Object.h"

class TarvoRawImage;

// Shows any player's avatar in the part `avatarImage`. What lies below it is seen until the picture has come,
// and when there is none.
class AvatarHelper : public Component {
 public:
  void LoadAvatarForUser(const std::string& custId);
  void LoadAvatarForBot(const std::string& avatarKey) { Show(avatarKey); }

  // Where the picture of a profile's avatar is, for ImageManager.
  static std::string PictureOf(std::string avatarKey);

  void Bind(Binder& bind) override;

 private:
  Ref<TarvoRawImage> avatarImage;
  std::string customerID;  // asked for last
  RWFirebaseRequest profileRequest;

  void Show(const std::string& avatarKey);
};
