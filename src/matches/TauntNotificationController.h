#pragma once
#include "matches/TQTauntToShow.h"
#include "ui/overlay/NotificationController.h"

// The banner of a taunt from another player.
class TauntNotificationController : public NotificationController {
 public:
  TQTauntToShow tauntToShow;  // set before its turn comes

  void Bind(Binder& bind) override;
  void Opened() override;

 private:
  Ref<Text> tauntLabel;
  Ref<TarvoRawImage> tauntImage;
};
