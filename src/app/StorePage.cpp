#include "app/StorePage.h"

#include "app/Localised.h"
#include "app/RemoteConfigVariablesManager.h"
#include "services/Services.h"

bool StorePage::Open() {
  Services& services = Services::Current();
  return services.browser.Open(Localised::Filled(
      RemoteConfigVariablesManager::GetStringVariable("storeAddress"), {services.device.applicationId}));
}
