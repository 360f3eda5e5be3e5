#include "social/AvatarHelper.h"

#include "app/AppStaticData.h"
#include "cards/db/DatabaseManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "services/WebAddress.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"

namespace {
Registered<AvatarHelper> registered;
}

void AvatarHelper::Bind(Binder& bind) { bind("avatarImage", avatarImage); }

void AvatarHelper::LoadAvatarForUser(const std::string& custId) {
  customerID = custId;
  avatarImage->object().SetActive(false);
  if (custId.empty()) return;
  profileRequest.MakeFirebaseGetRequestForPath(
      this, fmt::format("cust_profiles/{}/avatar", EncodeAddressPart(custId)), [this, custId](bool exists) {
        const Json& key = profileRequest.returnedFirebaseData.value;
        if (exists && key.is_string() && custId == customerID) Show(key.get<std::string>());
      });
}

std::string AvatarHelper::PictureOf(std::string avatarKey) {
  constexpr std::string_view ofAFile = "fk_";
  if (const size_t mark = avatarKey.find(ofAFile); mark != std::string::npos)
    return avatarKey.erase(mark, ofAFile.size()) + "_r";
  if (const auto cosmetic = DatabaseManager::GetNonConWithKey(avatarKey)) return cosmetic->filekey + "_r";
  return fmt::format("{}/avatar/{}.png", AppStaticData::Get().cdnPath(), EncodeAddressPart(avatarKey));
}

void AvatarHelper::Show(const std::string& avatarKey) {
  if (avatarKey.empty()) return;
  ImageManager::LoadImageForKey(PictureOf(avatarKey), avatarImage, [this](const TexturePtr& texture) {
    avatarImage->object().SetActive(texture != nullptr);
  });
}
