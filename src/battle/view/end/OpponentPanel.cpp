#include "battle/view/end/OpponentPanel.h"

#include "account/AccountRequests.h"
#include "app/Localised.h"
#include "battle/view/SideView.h"
#include "battle/view/taunts/TauntHelper.h"
#include "battle/view/taunts/TauntsPopupController.h"
#include "engine/ui/ComponentTypes.h"
#include "social/friends/FriendRequests.h"
#include "social/profiles/PlayerButton.h"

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

void OpponentPanel::Start() {
  tauntsPopupController->chosen.Add(this, &OpponentPanel::SendTaunt);
  friendButtonsAvatar->GetInChildren<PlayerButton>()->closed.Add(this, &OpponentPanel::LoadFriendData);
}

void OpponentPanel::Show(const PlayerData& opponent, bool isFriend) {
  oppData = opponent;
  SideView::ShowAvatar(*friendButtonsAvatar, opponent);
  opponentNameText->SetText(opponent.nickname);
  isFriend ? SetFriendButton("FRIENDS", false) : LoadFriendData();
}

// --- Friends ---

void OpponentPanel::SetFriendButton(const std::string& label, bool usable) {
  addFriendButtonLabel->Show(label);
  addFriendButton->SetInteractable(usable);
}

void OpponentPanel::LoadFriendData() {
  SetFriendButton("Add friend", !oppData.nickname.empty());
  if (oppData.custId.empty()) return;
  Send<GetCustomerSummaryRequest>(oppData.custId).Then(this, [this](const auto& request) {
    if (request->succeeded && request->answer.iFollow)
      SetFriendButton(request->answer.followsMe ? "FRIENDS" : "Invite Sent", false);
  });
}

void OpponentPanel::AddFriendButtonPressed() {
  addFriendButton->SetInteractable(false);
  // By id: guests share one name.
  Send<AddFriendRequest>(oppData.custId, "").Then(this, [this](const auto& request) {
    request->succeeded ? SetFriendButton("Invite Sent", false) : SetFriendButton("Add friend", true);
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
