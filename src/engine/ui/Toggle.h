#pragma once
#include "engine/ui/Control.h"

class ToggleGroup;

// On or off. Parts of its layout named "on" and "off" are shown accordingly.
class Toggle : public Control, public ClickHandler {
 public:
  Toggle() { pressedScale = 0.95f; }

  Event<bool> changed;  // in layouts: toggle

  bool IsOn() const { return on; }
  void SetOn(bool value) { Set(value, true); }
  void SetOnQuietly(bool value) { Set(value, false); }  // without telling anyone
  ToggleGroup* Group() const;                           // the nearest one around it

  void Bind(Binder& bind) override;
  void Awake() override;
  void OnPointerClick(Pointer&) override;

 private:
  friend class ToggleGroup;
  void Set(bool value, bool tell);
  void Show();

  bool on = false;
  Ref<Object> onPart, offPart;
};
