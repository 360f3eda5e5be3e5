#include "battle/view/end/AvatarClashOutroController.h"

#include "account/Customer.h"
#include "battle/view/SideView.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "social/avatars/PlayerNonconImageLoader.h"
#include "ui/audio/Sounds.h"
#include "ui/images/TarvoRawImage.h"

namespace {
Registered<AvatarClashOutroController> registered;
}

void AvatarClashOutroController::Bind(Binder& bind) {
  bind("playerAvatar", playerAvatar)("opponentAvatar", opponentAvatar)("sparks", sparks);
  bind("playerCardBack", playerCardBack)("playerDeckSleeve", playerDeckSleeve);
  bind("opponentCardBack", opponentCardBack)("opponentDeckSleeve", opponentDeckSleeve);
  bind("playerNameLabel", playerNameLabel)("opponentNameLabel", opponentNameLabel);
  bind.Action("TriggerOutroAnimation", &AvatarClashOutroController::TriggerOutroAnimation);
  bind.Action("PlayImpact01Audio", [this](Object&) { PlayImpact(0.5f); });
  bind.Action("PlayImpact02Audio", [this](Object&) { PlayImpact(0.7f); });
  bind.Action("PlayImpact03Audio", [this](Object&) { PlayImpact(1); });
}

void AvatarClashOutroController::ShowPlayers(const PlayerData& player, const PlayerData& opponent) {
  const std::string nickname = Customer::Instance() ? Customer::Instance()->ShownNickname() : player.nickname;
  SideView::ShowAvatar(*playerAvatar, player);
  SideView::ShowAvatar(*opponentAvatar, opponent);
  PlayerNonconImageLoader::LoadDeckImagesForPlayer(player, *playerDeckSleeve, *playerCardBack);
  PlayerNonconImageLoader::LoadDeckImagesForPlayer(opponent, *opponentDeckSleeve, *opponentCardBack);
  if (Customer::Instance()) PlayerNonconImageLoader::LoadBackgroundImage(*playerBackgroundImage);
  PlayerNonconImageLoader::LoadHomeOf(opponent, *opponentBackgroundImage);
  playerNameLabel->SetText(nickname);
  opponentNameLabel->SetText(opponent.nickname);
}

void AvatarClashOutroController::Decide(bool won) {
  object().Get<Clips>()->SetTrigger(won ? "hasWon" : "hasLost");
}

void AvatarClashOutroController::PlayImpact(float strength) {
  Sounds::Play("Hit", strength);
  sparks->Play();
  Shake(object(), Property::AnchoredPosition, Vec3{26, 26, 0} * strength, 0.4, 24);
}
