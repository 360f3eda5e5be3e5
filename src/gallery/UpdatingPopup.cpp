#include "gallery/UpdatingPopup.h"

#include "cards/db/DatabaseUpdater.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "launch/LoadingBarView.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<UpdatingPopup> registered;
}

void UpdatingPopup::Open() { CanvasOverlay::Instance()->Open<UpdatingPopup>("Gallery/UpdatingPopup"); }

void UpdatingPopup::Bind(Binder& bind) { bind("loadingBar", loadingBar); }

Routine UpdatingPopup::FetchCards() {
  co_await DatabaseUpdater{.loadingBar = loadingBar, .fullFetch = true}.Run();
  Close();
}
