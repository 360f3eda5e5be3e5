#include "battle/view/end/OpponentPanel.h"

#include "app/Localised.h"
#include "battle/view/SideView.h"
#include "battle/view/taunts/TauntHelper.h"
#include "battle/view/taunts/TauntsPopupController.h"
#include "engine/ui/ComponentTypes.h"
#include "social/friends/FriendRequests.h"
#include "ui/overlay/LoadingView.h"

namespace {
Registered<OpponentPanel> registered;
}  // namespace

void OpponentPanel::Bind(Binder& bind) {
  bind("friendButtonsAvatar", friendButtonsAvatar)("opponentNameText", opponentNameText);
  bind("addFriendButton", addFriendButton)("addFriendButtonLabel", addFriendButtonLabel);
  bind("messageButton", messageButton)("messageButtonText", messageButtonText);
  bind.Action("AddFriendButtonPressed", &OpponentPanel::AddFriendButtonPressed);
  bind.Action("LoadTauntScreen", &OpponentPanel::LoadTauntScreen);
}

void OpponentPanel::Start() { tauntsPopupController->chosen.Add(this, &OpponentPanel::SendTaunt); }

void OpponentPanel::Show(const PlayerData& opponent, bool isFriend) {
  oppData = opponent;
  SideView::ShowAvatar(*friendButtonsAvatar, opponent);
  opponentNameText->SetText(opponent.nickname);
  if (isFriend) oppData.iFollow = oppData.followsMe = true;
  ShowFriendship();
  if (oppData.custId.empty()) return;
  Customer::Instance()->Get<BlockedUsers>().changed.Add(this, &OpponentPanel::ShowFriendship);
  addFriendButton->SetInteractable(false);  // until it is known whether they are friends
  FollowFriendship(this, oppData.custId, [this](const CustomerSummary* other) {
    if (other) {
      oppData.iFollow = other->iFollow;
      oppData.followsMe = other->followsMe;
    }
    ShowFriendship();
  });
}

// --- Friends ---

void OpponentPanel::ShowFriendship() {
  const bool invited = oppData.iFollow;
  addFriendButtonLabel->Show(!invited ? "Add friend" : oppData.followsMe ? "FRIENDS" : "Invite Sent");
  const bool blocked = Customer::Instance()->Get<BlockedUsers>().Holds(oppData.custId);
  addFriendButton->SetInteractable(!invited && !blocked && !oppData.nickname.empty());
}

void OpponentPanel::AddFriendButtonPressed() {
  // By id: guests share one name.
  Send<AddFriendRequest>(oppData.custId, "").Then(this, [this, loading = LoadingView()](const auto& request) {
    oppData.iFollow |= request->succeeded;
    ShowFriendship();
  });
}

// --- Taunts ---

void OpponentPanel::LoadTauntScreen() { tauntsPopupController->LoadTauntsPopup(); }

void OpponentPanel::SendTaunt(const TQNonCon& taunt) {
  myTaunt->Say(taunt, true);
  if (!oppData.isBot) TauntHelper::SendPostGameTaunt(taunt, oppData.custId);
  UpdateUIForSendingTaunt();
}

void OpponentPanel::UpdateUIForSendingTaunt() {
  messageButtonText->Show("SENT");
  messageButton->SetInteractable(false);
}
