#pragma once
#include "engine/core/Component.h"

// Tells when another one comes into its rectangle: an attack flies past, and what stands by the way reacts.
class TriggerVolume : public Component {
 public:
  Event<TriggerVolume&> entered;

  void OnEnable() override;
  void OnDisable() override;
  void Update() override;

 private:
  std::vector<const TriggerVolume*> inside;  // only ever compared
};
