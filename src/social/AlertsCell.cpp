#include "social/AlertsCell.h"

#include "app/ShownName.h"
#include "app/TimerFormatting.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/Theme.h"
#include "social/AlertsController.h"
#include "social/avatars/AvatarHelper.h"

namespace {
Registered<AlertsCell> registered;
}

const char* AlertsCell::LayoutFor(int type) {
  switch (type) {
    case RWAlert::TradeOffered:
      return "Alerts/TradeOffered";
    case RWAlert::TradeAccepted:
      return "Alerts/TradeAccepted";
    case RWAlert::TradeRejected:
      return "Alerts/TradeRejected";
    case RWAlert::TradeCountered:
      return "Alerts/TradeCountered";
    case RWAlert::FriendRequest:
      return "Alerts/FriendRequest";
    case RWAlert::FriendAccepted:
      return "Alerts/FriendAccepted";
    case RWAlert::ReferralUsed:
      return "Alerts/ReferralUsed";
    default:
      return nullptr;
  }
}

void AlertsCell::Bind(Binder& bind) {
  bind("avatar", avatar)("nicknameLabel", nicknameLabel)("descriptionLabel", descriptionLabel);
  bind("timeLabel", timeLabel)("newColours", newColours)("newSign", newSign);
  bind("viewTradeButton", viewTradeButton)("acceptButton", acceptButton)("declineButton", declineButton);
  bind("clearButton", clearButton);
  bind.Action("AcceptButtonPressed", &AlertsCell::AcceptButtonPressed);
  bind.Action("DeclineButtonPressed", &AlertsCell::DeclineButtonPressed);
  bind.Action("ViewTradeButtonPressed", &AlertsCell::ViewTradeButtonPressed);
  bind.Action("ClearButtonPressed", &AlertsCell::ClearButtonPressed);
  newInk = descriptionLabel->color;
}

void AlertsCell::SetData(AlertsController& list, const RWAlert& shown) {
  controller = list;
  alert = shown;
  avatar->LoadAvatarForUser(alert.custId);
  nicknameLabel->SetText(ShownName(alert.nickname));
  ShowAge();
  ageing = Every(60, [this] { ShowAge(); });
  newColours->SetActive(!alert.read);
  newSign->SetActive(!alert.read);
  descriptionLabel->color = alert.read ? Theme::Get().ColorOf("quiet") : newInk;
  const bool asks = !alert.read && alert.type == RWAlert::FriendRequest;
  viewTradeButton->SetActive((alert.IsAboutTrade() && !alert.listingId.empty()) ||
                             (alert.type == RWAlert::ReferralUsed && !alert.read));
  acceptButton->SetActive(asks);
  declineButton->SetActive(asks);
  clearButton->SetActive(!alert.read && !asks && !viewTradeButton->ActiveSelf());
}

void AlertsCell::ShowAge() {
  timeLabel->SetText(TimerFormatting::GetAge((world().clock.UtcNow() - alert.date) / 1000));
}

void AlertsCell::AcceptButtonPressed() { controller->Accept(alert); }
void AlertsCell::DeclineButtonPressed() { controller->Decline(alert); }
void AlertsCell::ViewTradeButtonPressed() { controller->ViewTrade(alert); }
void AlertsCell::ClearButtonPressed() { controller->MoveAlertToReadList(alert.id); }
