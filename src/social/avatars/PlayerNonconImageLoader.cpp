#include "social/avatars/PlayerNonconImageLoader.h"

#include "account/Customer.h"
#include "app/AppStaticData.h"
#include "battle/engine/records/PlayerData.h"
#include "cards/db/DatabaseManager.h"
#include "cards/ownership/RWDeck.h"
#include "engine/core/Tweens.h"
#include "engine/data/Random.h"
#include "services/Services.h"
#include "services/WebAddress.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"

namespace {

const std::string branded = "brandedHomeScreenBackground";
const std::vector<std::string> everybodys{"1", "2", "3", "4", "5", "6", "7", "8", "9", branded};

Preferences& Remembered() { return Services::Current().preferences; }

std::string Mine(const char* ending) {
  const Customer* player = Customer::Instance();
  return (player ? player->custId : "") + ending;
}
std::string CurrentKey() { return Mine("_homeBackgroundKey"); }
std::string ListKey() { return Mine("_rotatingBackgroundsList"); }
std::string NextChange() { return Mine("bgTimestamp"); }

std::string Rotates() { return Mine("_rotateBackgrounds"); }
std::string Frequency() { return Mine("_rotateBackgroundFrequency"); }

void SetNextChange() {
  Remembered().SetTime(NextChange(), World::Current().clock.UtcSeconds() +
                                         PlayerNonconImageLoader::GetBackgroundRotationFrequency());
}

// Also when it is further away than a change can be: then the phone's clock was wrong.
bool IsChangeDue() {
  const int64_t left = Remembered().GetTime(NextChange()) - World::Current().clock.UtcSeconds();
  return Remembered().Has(NextChange()) &&
         (left < 0 || left > PlayerNonconImageLoader::GetBackgroundRotationFrequency());
}

void SetUpAtFirst() {
  if (Remembered().Has(CurrentKey())) return;
  Remembered().SetText(CurrentKey(), branded);
  Remembered().SetInt(Rotates(), 1);
  PlayerNonconImageLoader::SetBackgroundRotationFrequency(PlayerNonconImageLoader::OneDay);
}

void Store(const std::vector<std::string>& keys) {
  Remembered().SetText(ListKey(), fmt::format("{}", fmt::join(keys, "|")));
}

// A key that isn't in the list counts as its first.
void MoveOn() {
  const std::vector<std::string> keys = PlayerNonconImageLoader::GetSelectedRotatingBackgrounds();
  if (keys.empty()) return;
  const auto current = std::ranges::find(keys, Remembered().GetText(CurrentKey()));
  const size_t index = current == keys.end() ? 0 : current - keys.begin();
  Remembered().SetText(CurrentKey(), keys[(index + 1) % keys.size()]);
}

std::string PictureOf(const std::string& key, bool small = false) {
  const bool isTheme = key.find("bg_") != std::string::npos;
  if (key.size() > 1 && !isTheme) return key + (small ? "_q" : "");
  return fmt::format("{}/{}/{}{}.jpg", AppStaticData::Get().cdnPath(), isTheme ? "theme" : "bg_images",
                     EncodeAddressPart(key), small ? "_small" : "");
}

void TellOfChange() {
  if (Customer* player = Customer::Instance()) player->Get<PlayerNonconImageLoader::HomeScenery>().changed();
}

}  // namespace

void PlayerNonconImageLoader::LoadBackgroundImage(TarvoRawImage& target) {
  if (RotatesBackgrounds() && IsChangeDue()) {
    SetNextChange();
    MoveOn();
  }
  LoadBgImageWithKey(GetHomeScreenBackgroundKey(), target);
}

void PlayerNonconImageLoader::LoadBgImageWithKey(const std::string& bgKey, TarvoRawImage& target,
                                                 bool willFadeIn) {
  if (bgKey == branded) {
    target.LoadTextureResource("Sprites/Home/" + branded);
  } else {
    ImageManager::LoadImageForKey(PictureOf(bgKey), &target);
  }
  if (!willFadeIn) return;
  target.color.a = 0;
  TweenTo(target, Property::Opacity, 1, 1.5);
}

void PlayerNonconImageLoader::LoadHomeOf(const PlayerData& player, TarvoRawImage& target, bool willFadeIn) {
  const std::string& key = player.homeBackgroundKey;
  LoadBgImageWithKey(key.empty() ? Random(std::hash<std::string>()(player.nickname)).Pick(everybodys) : key,
                     target, willFadeIn);
}

void PlayerNonconImageLoader::SetRandomOwnedOrDefaultBackground(TarvoRawImage& target) {
  std::vector<std::string> keys = everybodys;
  if (const Customer* player = Customer::Instance())
    for (const auto& owned : DatabaseManager::GetOwnedNonCons("background", player->ownedNonConsumableIds))
      keys.push_back(owned->filekey);
  Remembered().SetText(CurrentKey(), Random().Pick(keys));
  LoadBgImageWithKey(GetHomeScreenBackgroundKey(), target);
}

std::string PlayerNonconImageLoader::GetHomeScreenBackgroundKey() {
  SetUpAtFirst();
  return Remembered().GetText(CurrentKey());
}

const std::vector<std::string>& PlayerNonconImageLoader::BackgroundsOfEverybody() { return everybodys; }

void PlayerNonconImageLoader::LoadSmallBackgroundImage(const std::string& bgKey, TarvoRawImage& target) {
  if (bgKey == branded) return target.LoadTextureResource("Sprites/Home/" + branded);
  ImageManager::LoadImageForKey(PictureOf(bgKey, true), &target);
}

int PlayerNonconImageLoader::GetBackgroundRotationFrequency() {
  return Remembered().GetInt(Frequency(), OneDay);
}

void PlayerNonconImageLoader::SetBackgroundRotationFrequency(int seconds) {
  Remembered().SetInt(Frequency(), seconds);
  SetNextChange();
}

int64_t PlayerNonconImageLoader::GetTimestampFromMidnight() {
  const int64_t now = World::Current().clock.UtcSeconds();
  return (now / OneDay + 1) * OneDay;
}

bool PlayerNonconImageLoader::RotatesBackgrounds() { return Remembered().GetInt(Rotates(), 0) == 1; }

void PlayerNonconImageLoader::SetRotatesBackgrounds(bool rotates) {
  Remembered().SetInt(Rotates(), rotates);
  Store({});
  if (rotates) {
    SetNextChange();
    Store({GetHomeScreenBackgroundKey()});
  }
}

bool PlayerNonconImageLoader::IsChosen(const std::string& key) {
  return RotatesBackgrounds() ? IsKeyInRotatingList(key) : key == GetHomeScreenBackgroundKey();
}

void PlayerNonconImageLoader::Choose(const std::string& key) {
  if (!RotatesBackgrounds() || !IsKeyInRotatingList(key)) {
    Remembered().SetText(CurrentKey(), key);
    if (RotatesBackgrounds()) AddToListOfRotatingBackgrounds(key);
  } else {
    RemoveFromListOfRotatingBackgrounds(key);
    Remembered().SetText(CurrentKey(), FindNextBackgroundAfterRemoving(GetHomeScreenBackgroundKey()));
  }
  TellOfChange();
}

std::vector<std::string> PlayerNonconImageLoader::GetSelectedRotatingBackgrounds() {
  if (!Remembered().Has(ListKey())) Store(everybodys);
  std::vector<std::string> keys;
  std::istringstream text(Remembered().GetText(ListKey()));
  for (std::string key; std::getline(text, key, '|');)
    if (!key.empty()) keys.push_back(key);
  return keys;
}

bool PlayerNonconImageLoader::IsKeyInRotatingList(const std::string& key) {
  return std::ranges::count(GetSelectedRotatingBackgrounds(), key) > 0;
}

void PlayerNonconImageLoader::AddToListOfRotatingBackgrounds(const std::string& key) {
  if (key.empty() || IsKeyInRotatingList(key)) return;
  std::vector<std::string> keys = GetSelectedRotatingBackgrounds();
  keys.push_back(key);
  Store(keys);
}

void PlayerNonconImageLoader::RemoveFromListOfRotatingBackgrounds(const std::string& key) {
  std::vector<std::string> keys = GetSelectedRotatingBackgrounds();
  if (keys.size() > 1 && std::erase(keys, key)) Store(keys);
}

std::string PlayerNonconImageLoader::FindNextBackgroundAfterRemoving(const std::string& oldKey) {
  if (IsKeyInRotatingList(oldKey)) return oldKey;
  const std::string current = Remembered().GetText(CurrentKey());
  if (IsKeyInRotatingList(current)) return current;
  const std::vector<std::string> keys = GetSelectedRotatingBackgrounds();
  return current.empty() || keys.empty() ? branded : keys.front();
}

void PlayerNonconImageLoader::LoadDeckImagesForPlayer(const PlayerData& player, TarvoRawImage& sleeve,
                                                      TarvoRawImage& cardBack) {
  using namespace DeckCosmetics;
  ImageManager::LoadImageForKey(SleevePicture(player.deckSleeve.empty() ? standardSleeve : player.deckSleeve),
                                &sleeve);
  constexpr std::string_view ofTheGame = "Game";  // ends the key of a back, for the one used in matches
  std::string worn = player.gameCardBack.empty() ? classicCardBack : player.gameCardBack;
  if (worn.ends_with(ofTheGame)) worn.resize(worn.size() - ofTheGame.size());
  ImageManager::LoadImageForKey(GameCardBackPicture(worn), &cardBack, [&cardBack](const TexturePtr& picture) {
    if (!picture) ImageManager::LoadImageForKey(GameCardBackPicture(classicCardBack), &cardBack);
  });
}
