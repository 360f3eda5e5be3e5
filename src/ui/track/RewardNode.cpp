#include "ui/track/RewardNode.h"

#include "engine/core/Binder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/Theme.h"
#include "ui/effects/FloatAndWobbleTween.h"
#include "ui/effects/ShakeOccasionallyTween.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"

namespace {

Registered<RewardNode> registered;

void Show(const Ref<Object>& part, bool shown) {
  if (part) part->SetActive(shown);
}

void ShowPicture(const Ref<TarvoRawImage>& image, const std::string& key) {
  if (!image) return;
  image->object().SetActive(!key.empty());
  ImageManager::LoadImageForKey(key, image);
}

}  // namespace

void RewardNode::Bind(Binder& bind) {
  bind("box", box)("pictures", pictures)("rewardImage", rewardImage)("completeTick", completeTick);
  bind("completeBackground", completeBackground)("readyBackground", readyBackground);
  bind("rewardImage", hover)("pictures", shake);
  bind.Optional("rewardCard", rewardCard).Optional("rewardLabel", rewardLabel);
  bind.Optional("nextLabel", nextLabel).Optional("claimButton", claimButton).Optional("lockIcon", lockIcon);
  bind.Optional("greenLockIcon", greenLockIcon);
  bind.Action("ClaimPressed", [this](Object&) {
    if (claim) claim();
  });
  bind.Action("BoxPressed", &RewardNode::BoxPressed);
}

void RewardNode::Show(const TrackReward& reward) {
  state = reward.state;
  const bool ready = state == TrackReward::Ready, done = state == TrackReward::Done;
  completeBackground->SetActive(done);
  completeTick->SetActive(done);
  readyBackground->SetActive(ready);
  ::Show(claimButton, ready);
  box->takesTouches = !ready || !claimButton;  // the claim button is the one to press
  ::Show(nextLabel, state == TrackReward::Next);
  ::Show(lockIcon, reward.locked && !reward.reached);
  ::Show(greenLockIcon, reward.locked && reward.reached);
  ShowPicture(rewardImage, reward.picture);
  ShowPicture(rewardCard, reward.card);
  if (rewardCard) rewardCard->object().rect.SetAngle(reward.tilt);
  pictures->opacity = done ? 0.5f : 1;
  Stir(reward.beckons);
  if (!rewardLabel) return;
  rewardLabel->SetText(reward.name);
  rewardLabel->color = Theme::Get().ColorOf(ready ? ThemeColour("onAccent") : "ink");
}

Rect RewardNode::PicturePlace() const { return rewardImage->object().rect.WorldRect(); }

// Also at each later showing.
void RewardNode::Stir(bool beckons) {
  hover->playsAtOnce = state == TrackReward::Ready;
  shake->playsAtOnce = beckons;
  const bool shown = object().ActiveInHierarchy();
  shown && hover->playsAtOnce ? hover->OnEnable() : hover->Stop();
  shown&& beckons ? shake->StartShakeLoop() : shake->StopShakeLoop();
}

void RewardNode::BoxPressed() {
  if (state == TrackReward::Ready) {
    if (claim) claim();
  } else if (state != TrackReward::Done) {
    shake->ShakeOnce();
  }
}
