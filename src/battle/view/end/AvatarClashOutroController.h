#pragma once
#include "battle/engine/records/PlayerData.h"
#include "engine/ui/Clips.h"
#include "engine/ui/Particles.h"
#include "engine/ui/Text.h"

class TarvoRawImage;

// Both players run into each other until it is known who has won; then one sends the other flying. The
// movements stand in the layout.
class AvatarClashOutroController : public Component {
 public:
  Event<> clashed;                                                    // who has won may be shown from now on
  Ref<TarvoRawImage> playerBackgroundImage, opponentBackgroundImage;  // their homes, which meet behind them

  void ShowPlayers(const PlayerData& player, const PlayerData& opponent);
  void Decide(bool won);

  void Bind(Binder& bind) override;

 private:
  Ref<Object> playerAvatar, opponentAvatar;
  Ref<TarvoRawImage> playerCardBack, playerDeckSleeve, opponentCardBack, opponentDeckSleeve;
  Ref<Text> playerNameLabel, opponentNameLabel;
  Ref<Particles> sparks;

  void TriggerOutroAnimation() { clashed(); }
  void PlayImpact(float strength);
};
