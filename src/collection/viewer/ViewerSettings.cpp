#include "collection/viewer/ViewerSettings.h"

#include "collection/viewer/CardInfoDraggable.h"
#include "collection/viewer/InfoModalStatus.h"
#include "engine/core/Binder.h"
#include "engine/data/Unicode.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Toggle.h"
#include "services/Services.h"
#include "ui/widgets/DragItemManager.h"

namespace {

Registered<ViewerSettings> registered;
constexpr const char* thumbnailKey = "thumbnail_mode";
constexpr const char* shareKey = "show_share_button";

bool IsOn(const char* key, bool otherwise) {
  const std::string value = Services::Current().preferences.GetText(key);
  return EqualIgnoringCase(value, otherwise ? "False" : "True") ? !otherwise : otherwise;
}

void Remember(const char* key, const Toggle& toggle) {
  Services::Current().preferences.SetText(key, toggle.IsOn() ? "True" : "False");
}

}  // namespace

bool ViewerSettings::ThumbnailMode() { return IsOn(thumbnailKey, false); }
bool ViewerSettings::ShowShareButton() { return IsOn(shareKey, true); }

void ViewerSettings::Bind(Binder& bind) {
  BluePrintSlideViewController::Bind(bind);
  bind("thumbnailToggle", thumbnailToggle)("shareToggle", shareToggle)("panels", panels);
  bind.Action("ToggleThumbnailMode", &ViewerSettings::ToggleThumbnailMode);
  bind.Action("ToggleShareButton", &ViewerSettings::ToggleShareButton);
}

void ViewerSettings::Awake() {
  panels->OnDraggablesUpdated.Add(this, &ViewerSettings::UpdateDraggablesOrder);
}

void ViewerSettings::Opened() {
  thumbnailToggle->SetOnQuietly(ThumbnailMode());
  shareToggle->SetOnQuietly(ShowShareButton());
  LoadOrder();
}

void ViewerSettings::ToggleThumbnailMode() {
  Remember(thumbnailKey, *thumbnailToggle);
  changed();
}

void ViewerSettings::ToggleShareButton() {
  Remember(shareKey, *shareToggle);
  changed();
}

void ViewerSettings::LoadOrder() {
  panels->Destroy();  // those of the last time
  for (const int id : InfoModalStatus::Order()) {
    auto* row = dynamic_cast<CardInfoDraggable*>(panels->Create());
    row->Initialise(id, InfoModalStatus::GetState(id));
    row->OnTapped.Add(this, [this](int panel, bool shown) {
      InfoModalStatus::SetState(panel, shown);
      changed();
    });
  }
}

void ViewerSettings::UpdateDraggablesOrder(const std::vector<DraggableItem*>& rows) {
  InfoModalStatus::SetOrder(DraggableItemExtensions::GetIdsArray(rows));
  changed();
}
