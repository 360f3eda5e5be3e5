#pragma once
#include "engine/core/Object.h"
#include "store/RewardRequests.h"
#include "ui/overlay/NotificationBlock.h"

class Button;
class Image;
class MoreSpins;
class TarvoRawImage;

// The wheel. What it will give is settled before it turns, and is the player's from then on: it waits with
// the other packs when the player leaves.
class SpinnerController : public Component {
 public:
  void Begin();  // with the next spin that the player has, or what brings one
  void Bind(Binder& bind) override;
  void Start() override;
  void Update() override;

 private:
  const NotificationBlock undisturbed;
  enum class Spin { None, Hourly, Regular, Golden };

  Ref<Image> background, pointer;
  Ref<TarvoRawImage> wheel;
  Ref<Button> spinButton;
  Ref<Object> wheelContainer, titleGroup, loadingSpinner, flash, retryButton, wonPack;
  Ref<MoreSpins> moreSpins;
  Spin spin = Spin::None;
  std::optional<Reward> reward;  // what the wheel stops at
  float lastTick = 0;
  bool turning = false;
  bool tooEarly = false;  // the hour isn't over, whatever this device's clock says

  float Step() const { return reward && reward->count > 0 ? 360.0f / static_cast<float>(reward->count) : 0; }
  Spin NextSpin() const;
  Routine Prepare();
  void ShowWheel(const RewardChannel& channel);
  void Offer(bool ready);
  void SpinPressed();
  Routine Turn();
};
