#pragma once
#include "engine/core/Object.h"

class CanvasGroup;
class FloatAndWobbleTween;
class Panel;
class ShakeOccasionallyTween;
class TarvoRawImage;
class Text;

// What a step of a track gives.
struct TrackReward {
  enum State { Ahead, Next, Ready, Done } state = Ahead;
  std::string name;           // in the player's language
  std::string picture, card;  // file keys; the second lies behind the first
  bool locked = false;        // not for this player,
  bool reached = false;       // though there are points enough
  bool beckons = false;       // stirs now and then, though it lies ahead
  float tilt = -12;           // of the card, in degrees
};

// A reward in its box: dark while it lies ahead, golden and hovering when it may be claimed, green
// afterwards. Touched too early it shakes. Layouts show as much of it as they like: `Track/RewardNode` is one
// for rows, `Track/RewardTile` an upright one.
class RewardNode : public Component {
 public:
  std::function<void()> claim;  // the button was pressed, or the box where there is none

  void Show(const TrackReward& reward);
  Rect PicturePlace() const;  // on the screen
  void Bind(Binder& bind) override;

 private:
  Ref<Panel> box;
  Ref<CanvasGroup> pictures;
  Ref<TarvoRawImage> rewardImage, rewardCard;
  Ref<Text> rewardLabel;
  Ref<Object> completeBackground, readyBackground, nextLabel, claimButton, completeTick, lockIcon,
      greenLockIcon;
  Ref<FloatAndWobbleTween> hover;
  Ref<ShakeOccasionallyTween> shake;
  TrackReward::State state = TrackReward::Ahead;

  void Stir(bool beckons);
  void BoxPressed();
};
