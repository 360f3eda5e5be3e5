#include "social/avatars/AvatarHelper.h"

#include <map>

#include "account/Customer.h"
#include "app/AppStaticData.h"
#include "cards/db/DatabaseManager.h"
#include "engine/core/Binder.h"
#include "engine/data/Log.h"
#include "engine/data/Records.h"
#include "engine/ui/ComponentTypes.h"
#include "services/WebAddress.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"

namespace {
Registered<AvatarHelper> registered;

constexpr double patience = 5;  // seconds before a profile that didn't come is asked for again

// By player, as last read: whoever comes back into a list has a face at once.
struct KnownAvatars : std::map<std::string, std::string> {};

// Others write their profiles themselves.
CustProfile ReadProfile(const Json& json) {
  try {
    return FromJson<CustProfile>(json);
  } catch (const DataError& error) {
    LogWarning("A profile can't be read: {}", error.what());
    return {};
  }
}
}  // namespace

void AvatarHelper::Bind(Binder& bind) {
  bind("avatarImage", avatarImage);
  bind.Value("loadLargeAvatar", loadLargeAvatar).Value("loadAvatarForProfile", loadAvatarForProfile);
}

void AvatarHelper::LoadAvatarForUser(const std::string& custId, Finished finishedRequest) {
  // The same player's picture stays until the profile is read; a bot's has no id.
  auto& known = world().Get<KnownAvatars>();
  if (std::exchange(customerID, custId) != custId || custId.empty()) Show(known[custId]);
  const auto finish = [done = std::move(finishedRequest)](const CustProfile* profile) {
    if (done) done(profile);
  };
  if (custId.empty()) return finish(nullptr);
  const Customer* me = Customer::Instance();
  if (me && me->custId == custId && !me->custProfile.avatar.empty() && !loadAvatarForProfile) {
    Show(me->custProfile.avatar);  // the game follows it anyway
    return finish(&me->custProfile);
  }
  const std::string path = "cust_profiles/" + EncodeAddressPart(custId);
  profileRequest.MakeFirebaseGetRequestForPathWithKeepSynced(this, path, [=, &known, this](bool exists) {
    if (custId != customerID) return;  // used for another player since
    if (profileRequest.returnedFirebaseData.unanswered) {
      After(patience, [=, this] {
        if (custId == customerID) LoadAvatarForUser(custId);
      });
      return finish(nullptr);
    }
    custProfile = exists ? ReadProfile(profileRequest.returnedFirebaseData.value) : CustProfile();
    Show(known[custId] = custProfile.avatar);
    finish(custProfile.avatar.empty() ? nullptr : &custProfile);
  });
}

void AvatarHelper::LoadAvatarForBot(const std::string& avatarKey) {
  customerID.clear();
  Show(avatarKey);
}

std::string AvatarHelper::PictureOf(std::string avatarKey, bool large) {
  if (avatarKey.empty()) return "";
  constexpr std::string_view ofAFile = "fk_";
  const char* size = large ? "" : "_r";
  if (const size_t mark = avatarKey.find(ofAFile); mark != std::string::npos) {
    avatarKey.erase(mark, ofAFile.size());
    return avatarKey.starts_with("http") ? "" : avatarKey + size;  // players name no addresses
  }
  if (const auto cosmetic = DatabaseManager::GetNonConWithKey(avatarKey)) return cosmetic->filekey + size;
  return fmt::format("{}/avatar/{}.png", AppStaticData::Get().cdnPath(), EncodeAddressPart(avatarKey));
}

void AvatarHelper::Show(const std::string& avatarKey) {
  const auto uncover = [this](const TexturePtr&) {
    avatarImage->object().SetActive(avatarImage->ShownTexture() != nullptr);
  };
  ImageManager::LoadImageForKey(PictureOf(avatarKey, loadLargeAvatar), avatarImage, uncover);
  uncover(nullptr);  // until then a small one may stand in
}
