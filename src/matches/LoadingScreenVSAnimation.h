#pragma once
#include "engine/core/Object.h"

class TarvoRawImage;
class VersusSide;

// Two players face to face: the player's half from the start, the opponent's when the battle is about to
// begin. It stays in sight while the battle's scene loads.
class LoadingScreenVSAnimation : public Component {
 public:
  void SetupPlayerVisualAssets();
  void BringDownOpponentArea();

  void SetDontDestroyOnLoad();  // until the battle destroys it, when its first round comes in

  void Bind(Binder& bind) override;

 private:
  Ref<TarvoRawImage> playerBackgroundImage, opponentBackgroundImage;  // of their home screens
  Ref<VersusSide> playerSide, opponentSide;
  Ref<Object> opponentAreaContainer, vsText, vsTextSparks;
};
