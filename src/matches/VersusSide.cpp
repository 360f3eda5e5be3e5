#include "matches/VersusSide.h"

#include "cards/ownership/RWDeck.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/data/Unicode.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "social/avatars/AvatarHelper.h"
#include "social/avatars/PlayerNonconImageLoader.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"

namespace {
Registered<VersusSide> registered;

}  // namespace

void VersusSide::Bind(Binder& bind) {
  bind("avatar", avatarHelper)("nameLabel", nameLabel);
  bind("cardBack", cardBack)("deckSleeve", deckSleeve)("cardInSleeve", cardInSleeve)("laser", lasers);
}

void VersusSide::Show(const PlayerData& player) {
  nameLabel->SetText(player.nickname);
  player.isBot ? avatarHelper->LoadAvatarForBot(player.botAvatar)
               : avatarHelper->LoadAvatarForUser(player.custId);
  const std::string worn = player.cardBack.empty() ? DeckCosmetics::classicCardBack : player.cardBack;
  ImageManager::LoadImageForKey(DeckCosmetics::CardBackPicture(worn), cardBack);
  PlayerNonconImageLoader::LoadDeckImagesForPlayer(player, *deckSleeve, *cardInSleeve);
}

void VersusSide::RevealLasers(std::array<double, 3> delays) {
  for (size_t i = 0; i < std::min(lasers.size(), delays.size()); ++i) {
    lasers[i]->SetActive(true);
    lasers[i]->rect.SetScale({0, 1, 1});
    TweenTo(lasers[i], Property::ScaleX, 1, 0.3).Ease(Easing::Linear).Delay(delays[i]);
  }
}
