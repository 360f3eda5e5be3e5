#include "gallery/MotionPage.h"

#include "engine/core/Binder.h"
#include "engine/core/Tween.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/RangeSlider.h"
#include "engine/ui/Text.h"
#include "home/HomeScreenNotification.h"
#include "matches/TauntNotificationController.h"
#include "ui/effects/ImageFills.h"
#include "ui/effects/ImageGreyscaler.h"
#include "ui/effects/ParticleHandler.h"
#include "ui/navigation/GenericCameraController.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/widgets/BlurController.h"
#include "ui/widgets/DragItemManager.h"
#include "ui/widgets/DraggableItem.h"

namespace {
Registered<MotionPage> registered;
}

void MotionPage::Bind(Binder& bind) {
  bind("camera", camera)("alerts", alerts)("grey", grey)("sparks", sparks)("fills", fills);
  bind("range", range)("dragRow", dragRow)("blur", blur)("holdLabel", holdLabel)("rangeLabel", rangeLabel);
  bind.Action("AlertsPressed", &MotionPage::AlertsPressed);
  bind.Action("Held", &MotionPage::Held);
  bind.Action("Released", &MotionPage::Released);
  bind.Action("RangeChanged", &MotionPage::RangeChanged);
  bind.Action("TauntPressed", &MotionPage::TauntPressed);
  bind.Action("FriendPressed", &MotionPage::FriendPressed);
  bind.Action("BlurPressed", &MotionPage::BlurPressed);
  bind.Action("RewardsPressed", &MotionPage::RewardsPressed);
}

void MotionPage::Start() {
  alerts->SetUnread(unread);
  for (const char* icon : {"Icons/Cards", "Icons/Star", "Icons/Gift"})
    dragRow->Create()->object().GetInChildren<Image>()->SetSprite(icon);
  range->SetValues(20, 80);
  RangeChanged();
  fills->SetStartFill();
  TweenTo(fills, &MultipleImagesFill::GetFillAmount, &MultipleImagesFill::SetFillAmount, 1, 2)
      .Loops(Tween::Endless, Loop::ThereAndBack);
  Every(1.5, [this, on = false]() mutable { grey->Set(on = !on); });
}

void MotionPage::TabBarButtonPressed(int tab) {
  if (tab == 0) camera->MainButtonPressed();
  if (tab == 1) camera->SecondViewButtonPressed();
  if (tab == 2) camera->ThirdViewButtonPressed();
  if (tab == 1) After(2, [this] { sparks->BeginFadeOut(); });
}

void MotionPage::AlertsPressed() {
  unread = (unread + 1) % 6;
  alerts->SetUnread(unread);
  unread > 0 ? alerts->ActivateEffect() : alerts->DeactivateEffect();
}

void MotionPage::Held() { holdLabel->SetText("Held!"); }
void MotionPage::Released() { holdLabel->SetText("Hold me"); }

void MotionPage::RangeChanged() {
  rangeLabel->SetText(fmt::format("Power {} to {}", range->Low(), range->High()));
}

void MotionPage::TauntPressed() {
  auto& banner = CanvasOverlay::Instance()->Notify<TauntNotificationController>(
      "Notifications/TauntReceivedNotification");
  banner.tauntToShow = {.nickname = "Marie", .custId = "1"};
  banner.object().Find("tauntLabel")->Get<Text>()->SetText("Is that all you have?");
}

void MotionPage::FriendPressed() {
  auto& banner =
      CanvasOverlay::Instance()->Notify<NotificationController>("Notifications/PlayerNotification");
  banner.SetText("Marie", true);
  banner.SetText("wants to be your friend.", false);
}

void MotionPage::BlurPressed() {
  blur->Blur();
  After(1.5, [this] { blur->UnBlur(); });
}

void MotionPage::RewardsPressed() { world().scenes.Load("EffectsGallery"); }
