#include "links/ShareNotice.h"

#include "app/Localised.h"
#include "engine/core/World.h"
#include "engine/data/Files.h"
#include "services/Services.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/overlay/NotificationController.h"
#include "ui/popups/BasicPopupController.h"

namespace {

struct Listening {
  bool now = false;
};

void Tell(std::filesystem::path file) {
  const std::string text = ReadFile(file);
  Services::Current().clipboard.SetText(text);
  if (std::filesystem::exists(file.replace_extension(".png"))) {
    BasicPopupController::Tell(Localised::Of("Ready to share"),
                               Localised::Of("The text is copied, and the picture is here: {0}",
                                             std::filesystem::absolute(file).string()));
    return;
  }
  auto& banner =
      CanvasOverlay::Instance()->Notify<NotificationController>("Notifications/GenericNotification");
  banner.SetText(Localised::Of("Copied"), true);
  banner.SetText(text, false);
}

}  // namespace

void ShareNotice::Listen() {
  if (!std::exchange(World::Current().Get<Listening>().now, true))
    Services::Current().shareSheet.shared.Add(&Tell);
}
