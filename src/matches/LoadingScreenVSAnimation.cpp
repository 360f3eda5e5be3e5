#include "matches/LoadingScreenVSAnimation.h"

#include "account/Customer.h"
#include "battle/engine/records/GameStaticData.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "matches/VersusSide.h"
#include "social/avatars/PlayerNonconImageLoader.h"
#include "ui/audio/Sounds.h"
#include "ui/images/TarvoRawImage.h"

namespace {
Registered<LoadingScreenVSAnimation> registered;
}

void LoadingScreenVSAnimation::Bind(Binder& bind) {
  bind("playerSide", playerSide)("opponentSide", opponentSide);
  bind("playerBackgroundImage", playerBackgroundImage)("opponentBackgroundImage", opponentBackgroundImage);
  bind("opponentAreaContainer", opponentAreaContainer)("vsText", vsText)("vsTextSparks", vsTextSparks);
}

void LoadingScreenVSAnimation::SetupPlayerVisualAssets() {
  const Customer& me = *Customer::Instance();
  PlayerData shown;
  shown.nickname = me.ShownNickname();
  shown.custId = me.custId;
  shown.Wear(*me.deck);
  playerSide->Show(shown);
  PlayerNonconImageLoader::LoadBackgroundImage(*playerBackgroundImage);
}

void LoadingScreenVSAnimation::BringDownOpponentArea() {
  playerSide->RevealLasers({1, 1.5, 2});
  const PlayerData& opponent = *GameStaticData::opponentData;
  opponentSide->Show(opponent);
  PlayerNonconImageLoader::LoadHomeOf(opponent, *opponentBackgroundImage, true);
  opponentBackgroundImage->object().Parent()->SetActive(true);
  opponentSide->RevealLasers({1.5, 1, 2});
  opponentAreaContainer->SetActive(true);
  TweenTo(opponentAreaContainer, Property::AnchoredY, 0, 1).Ease(Easing::OutBack);
  Sounds::Play("Swish");
  After(0.8, [this] {
    Sounds::Play("Hit");
    for (Object* shown : {vsText.Get(), vsTextSparks.Get()}) {
      shown->SetActive(true);
      shown->rect.SetScale(0);
      TweenTo(*shown, Property::Scale, 1, 0.5).Ease(Easing::OutBack);
    }
    TweenTo(vsText, Property::RotationLongWay, 360, 0.5).Ease(Easing::OutSine);
    TweenTo(vsTextSparks, Property::RotationLongWay, 360, 6).Ease(Easing::Linear).Loops(Tween::Endless);
  });
}

void LoadingScreenVSAnimation::SetDontDestroyOnLoad() {
  constexpr double longestLoad = 6;  // then whatever the battle waits for is to be seen
  object().KeepAcrossScenes();
  After(longestLoad, [this] { object().Destroy(); });
}
