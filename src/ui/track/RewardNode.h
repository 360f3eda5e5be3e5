#pragma once
#include "engine/core/Object.h"

class CanvasGroup;
class TarvoRawImage;
class Text;

// What a step of a track gives.
struct TrackReward {
  enum State { Ahead, Next, Ready, Done } state = Ahead;
  std::string name;           // in the player's language
  std::string picture, card;  // file keys; the second lies behind the first
  bool locked = false;        // reached, but not for this player
};

// A reward in its box: dark while it lies ahead, golden when it may be claimed, green afterwards. Layouts
// show as much of it as they like: `Track/RewardNode` is one for rows, `Track/RewardTile` an upright one.
class RewardNode : public Component {
 public:
  std::function<void()> claim;  // the button was pressed

  void Show(const TrackReward& reward);
  void Bind(Binder& bind) override;

 private:
  Ref<CanvasGroup> pictures;
  Ref<TarvoRawImage> rewardImage, rewardCard;
  Ref<Text> rewardLabel;
  Ref<Object> completeBackground, readyBackground, nextLabel, claimButton, completeTick, lockIcon;
};
