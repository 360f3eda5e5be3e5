#include "account/DeviceOptions.h"

#include "account/Customer.h"
#include "app/RemoteConfigVariablesManager.h"
#include "engine/core/FramePace.h"
#include "engine/core/World.h"
#include "services/Services.h"

void DeviceOptions::Apply() {
  const Preferences& preferences = Services::Current().preferences;
  const auto on = [&](const char* key) { return preferences.GetInt(key, 1) == 1; };
  const bool savesBattery = RemoteConfigVariablesManager::GetBoolVariable("fpsOptionsEnabled") &&
                            preferences.GetInt("frame_rate") == 30;
  World::Current().Get<FramePace>().framesPerSecond = savesBattery ? 30 : 60;
  Customer* customer = Customer::Instance();
  if (!customer) return;
  customer->vfxEnabled = on("effectsEnabled");
  customer->abilityHighlightsEnabled = on("abilityHighlightsEnabled");
  customer->isFullCardZoomV2 = on("cardZoomV2Type");
  customer->targetingLineEnabled = on("showTargetingLine");
}
