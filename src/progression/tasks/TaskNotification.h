#pragma once
#include "progression/tasks/UpdatedTask.h"
#include "ui/overlay/NotificationController.h"

// The banner of a quest or an achievement that has moved on.
class TaskNotification : public NotificationController {
 public:
  UpdatedTask updatedTask;  // set before its turn comes

  void Bind(Binder& bind) override;
  void Opened() override;

 private:
  Ref<Text> progressLabel;
  Ref<Object> progressFill;
  Ref<TarvoRawImage> icon;
  void ShowIcon();
};
