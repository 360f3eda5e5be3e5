#include "social/friends/OnlineStatusLabel.h"

#include "app/Localised.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/Theme.h"
#include "services/Services.h"
#include "services/WebAddress.h"

namespace {
Registered<OnlineStatusLabel> registered;
}

void OnlineStatusLabel::Follow(const std::string& custId) {
  if (presence) presence.Off(listener);
  presence = {};
  if (custId.empty()) return;
  if (std::exchange(player, custId) != custId) {
    object().Get<Text>()->SetText("");
    status.reset();
  }
  presence = PresenceOf(custId);
  listener = presence.On(DataEvent::Value, this, [this](const DataSnapshot& snapshot) {
    status = StatusIn(snapshot);
    Show();
    changed();
  });
}

void OnlineStatusLabel::Show() {
  const bool online = status == OnlineStatus::Online, offline = status == OnlineStatus::Offline;
  Text& text = *object().Get<Text>();
  text.SetText(Localised::Of(online ? "Online" : offline ? "Offline" : "Busy") + " ·\u00A0");
  text.color = Theme::Get().ColorOf(online ? ThemeColour("good") : offline ? ThemeColour("faint") : "danger");
}

DataReference OnlineStatusLabel::PresenceOf(const std::string& custId) {
  return Services::Current().database.Reference(
      fmt::format("cust_profiles/{}/onlineV2", EncodeAddressPart(custId)));
}

OnlineStatus OnlineStatusLabel::StatusIn(const DataSnapshot& presence) {
  const Json& status = presence.value;
  return status.is_number_integer() ? static_cast<OnlineStatus>(status.get<int>()) : OnlineStatus::Offline;
}
