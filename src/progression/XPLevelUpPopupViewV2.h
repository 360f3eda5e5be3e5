#pragma once
#include "engine/core/Object.h"

class Particles;
class RewardTrack;
class TarvoRawImage;
class Text;

// The player's way up: a reward for each level, and a shield where a rank begins. After a new level it is
// celebrated first.
class XPLevelUpPopupViewV2 : public Component {
 public:
  void ClaimRewardButtonPresssed(int level);
  void ShowLeaderboard();

  void Bind(Binder& bind) override;
  void Awake() override;
  void OnEnable() override;

 private:
  Ref<RewardTrack> track;
  Ref<TarvoRawImage> rankImage;
  Ref<Text> rankLabel;
  Ref<Object> emblem;
  std::vector<Ref<Particles>> confetti;              // a colour each
  std::tuple<int64_t, int, std::vector<int>> shown;  // experience, level, and those whose rewards wait

  void Load();
  void Show();
  void ShowLevel(int level);
  static int LevelSeen();  // here, by the player
  void CelebrateOnce();
  Routine Celebrate(int from, int to);
  Routine OfferForNewRank();
};
