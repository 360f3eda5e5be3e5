#pragma once
#include <string>

#include "engine/core/Object.h"

class Localised;
class Toggle;

// A labelled switch for an option that the device remembers. One never touched is on, unless the layout says
// otherwise.
//
//   <Template src="PreferenceSwitch" preference="showTargetingLine" label="Targeting line"
//   change="ApplyOptions"/>
class PreferenceSwitch : public Component {
 public:
  Event<bool> changed;  // in layouts: change
  bool IsOn() const;
  void Refresh();  // after the option was changed elsewhere

  void Bind(Binder& bind) override;
  void OnEnable() override { Refresh(); }

 private:
  std::string preference, label;
  int onValue = 1, offValue = 0;
  bool onAtFirst = true;
  Ref<Toggle> toggle;
  Ref<Localised> caption;
  void Toggled();
};
