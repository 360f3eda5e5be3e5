#pragma once
#include "engine/core/Object.h"
#include "ui/navigation/TabBarController.h"

class BlurController;
class DragItemManager;
class FadeOutParticles;
class GenericCameraController;
class ImageGreyscaler;
class MultipleImagesFill;
class RangeSlider;
class Text;
class VFXAlertsNotification;

// The gallery's page of all that moves.
class MotionPage : public Component, public TabBarDelegate {
 public:
  void Bind(Binder& bind) override;
  void Start() override;
  void TabBarButtonPressed(int tab) override;

 private:
  Ref<GenericCameraController> camera;
  Ref<VFXAlertsNotification> alerts;
  Ref<ImageGreyscaler> grey;
  Ref<FadeOutParticles> sparks;
  Ref<MultipleImagesFill> fills;
  Ref<RangeSlider> range;
  Ref<DragItemManager> dragRow;
  Ref<BlurController> blur;
  Ref<Text> holdLabel, rangeLabel;
  int unread = 3;

  void AlertsPressed();
  void Held();
  void Released();
  void RangeChanged();
  void TauntPressed();
  void FriendPressed();
  void BlurPressed();
  void RewardsPressed();
};
