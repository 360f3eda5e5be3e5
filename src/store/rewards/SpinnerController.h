#pragma once
#include "engine/core/Object.h"
#include "engine/core/Tween.h"
#include "store/RewardRequests.h"
#include "ui/navigation/BottomTabBarController.h"
#include "ui/overlay/NotificationBlock.h"

class Button;
class Image;
class MoreSpins;
class TarvoRawImage;

// The wheel. A spin is spent once the player turns it. What it gives is the backend's decision, which comes
// while the wheel turns, and is the player's from then on: it waits with the other packs when the player
// leaves.
class SpinnerController : public Component, public BottomTabBarDelegate {
 public:
  void Begin();  // with the next spin that the player has, or what brings one
  void Bind(Binder& bind) override;
  void Start() override;
  void Update() override;
  void BottomTabBarButtonPressed(int tab) override;

 private:
  const NotificationBlock undisturbed;
  enum class Spin { None, Hourly, Regular, Golden };

  Ref<Image> background, pointer;
  Ref<TarvoRawImage> wheel;
  Ref<Button> spinButton;
  Ref<Object> wheelContainer, titleGroup, loadingSpinner, flash, retryButton, wonPack, freeLabel;
  Ref<MoreSpins> moreSpins;
  Ref<BottomTabBarController> tabBar;
  Spin spin = Spin::None;
  std::optional<Reward> reward;  // what the wheel stops at
  float lastTick = 0;
  bool turning = false;
  bool tooEarly = false;  // the hour isn't over, whatever this device's clock says

  // Between two segments.
  float Step() const { return 360.0f / static_cast<float>(reward && reward->count > 0 ? reward->count : 8); }
  int ChannelOfSpin() const {
    return spin == Spin::Golden ? RewardChannel::goldenSpin : RewardChannel::regularSpin;
  }
  Spin NextSpin() const;
  Routine Prepare();
  Routine OfferMore(std::vector<RewardChannel> channels);
  void OfferToRetry();
  Wait OnceOnTop() const;
  void ShowWheel(const RewardChannel& channel);
  void Offer(bool ready);
  void SpinPressed();
  Routine Claim();
  Tween SlowDown(float way);
  Routine Turn();
};
