#pragma once
#include <vector>

#include "ui/navigation/BluePrintSlideViewController.h"

class DragItemManager;
class DraggableItem;
class Toggle;

// The card viewer's side panel: how large the card is, whether it can be shared, and which info panels stand
// below it in which order. The device remembers all of it.
class ViewerSettings : public BluePrintSlideViewController {
 public:
  Event<> changed;

  static bool ThumbnailMode();  // a smaller card
  static bool ShowShareButton();

  void Bind(Binder& bind) override;
  void Awake() override;
  void Opened() override;

 private:
  Ref<Toggle> thumbnailToggle, shareToggle;
  Ref<DragItemManager> panels;

  void ToggleThumbnailMode();
  void ToggleShareButton();
  void LoadOrder();
  void UpdateDraggablesOrder(const std::vector<DraggableItem*>& rows);
};
