#include "social/AvatarProfileController.h"

#include "account/AccountRequests.h"
#include "account/Customer.h"
#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "collection/decks/DeckFirebaseManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "matches/challenges/CustomRulesSlideViewController.h"
#include "matches/challenges/FriendChallengePopup.h"
#include "matches/challenges/NoDecksPopup.h"
#include "matches/leagues/LeagueRequests.h"
#include "services/Services.h"
#include "services/WebAddress.h"
#include "social/FriendRequests.h"
#include "trading/TradePopups.h"
#include "trading/builder/TradeBuildingScene.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<AvatarProfileController> registered;
}

void AvatarProfileController::Bind(Binder& bind) {
  bind("content", content)("loadingSpinner", loadingSpinner)("nicknameLabel", nicknameLabel);
  bind("statusLabel", statusLabel)("friendLabel", friendLabel)("friendButton", friendButton);
  bind("casualBattleButton", casualBattleButton)("leaguesBattleButton", leaguesBattleButton);
  bind("customBattleButton", customBattleButton);
  const auto battle = [&](const char* name, BattleType type) {
    bind.Action(name, std::function([this, type](Object&) { BattleButtonPressed(type); }));
  };
  battle("CasualPressed", Casual);
  battle("LeaguePressed", League);
  battle("CustomPressed", Custom);
  bind("tradeButton", tradeButton)("blockButton", blockButton)("blockLabel", blockLabel);
  bind.Action("BlockPlayerButtonPressed", &AvatarProfileController::BlockPlayerButtonPressed);
  bind.Action("TradePressed", &AvatarProfileController::TradePressed);
  bind.Action("FriendButtonPressed", &AvatarProfileController::FriendButtonPressed);
}

AvatarProfileController* AvatarProfileController::LoadCustomerSummary(const std::string& custId,
                                                                      const Object& avatar) {
  if (custId.empty() || custId == Customer::Instance()->custId) return nullptr;
  auto& popup = CanvasOverlay::Instance()->Open<AvatarProfileController>("Profile/AvatarProfilePanel");
  popup.PlaceBeside(avatar);
  Send<GetCustomerSummaryRequest>(custId).Then(&popup, [&popup, custId](const auto& request) {
    if (!request->succeeded) return popup.Close();
    popup.customerSummary = request->answer;
    popup.customerSummary.custId = custId;
    popup.ShowPanel();
  });
  return &popup;
}

// Towards the middle of the screen, and wholly on it.
void AvatarProfileController::PlaceBeside(const Object& avatar) {
  constexpr float gap = 24, edge = 0.03f;
  const Rect screen = object().rect.WorldRect(), picture = avatar.rect.WorldRect();
  const Vec2 half{panel->rect.Width() / 2, panel->rect.Height() / 2};
  const bool isLeft = picture.Center().x < screen.Center().x;
  const float x = isLeft ? picture.Right() + gap + half.x : picture.x - gap - half.x;
  const float margin = half.y + screen.height * edge;
  panel->rect.SetPosition({std::clamp(x, screen.x + half.x, screen.Right() - half.x),
                           std::clamp(picture.Center().y, screen.y + margin, screen.Bottom() - margin), 0});
}

void AvatarProfileController::ShowPanel() {
  loadingSpinner->SetActive(false);
  content->SetActive(true);
  nicknameLabel->SetText(customerSummary.nickname.empty() ? Localised::Of("Guest")
                                                          : customerSummary.nickname);
  blocked = Customer::Instance()->Get<BlockedUsers>().Holds(customerSummary.custId);
  ShowFriendButton();
  Send<LeagueStatusRequest>().Then(this, [this](const auto& request) {
    knowsLeagueRules = request->succeeded;  // those of today
    ShowBattleButtons();
  });
  reference = Services::Current().database.Reference(
      fmt::format("cust_profiles/{}", EncodeAddressPart(customerSummary.custId)));
  reference.On(DataEvent::Value, this, [this](const DataSnapshot& snapshot) {
    try {
      profile = snapshot.Exists() ? FromJson<CustProfile>(snapshot.value) : CustProfile();
    } catch (const DataError& error) {
      LogWarning("A player's profile can't be read: {}", error.what());
    }
    ShowBattleButtons();
  });
}

// --- Friendship ---

void AvatarProfileController::ShowFriendButton() {
  const auto& [custId, nickname, iFollow, followsMe] = customerSummary;
  friendButton->SetInteractable(!blocked && (!iFollow || followsMe));
  blockButton->SetInteractable(true);
  blockLabel->SetText(Localised::Of(blocked ? "Unblock Player" : "Block Player"));
  tradeButton->SetActive(!blocked && Customer::Instance()->HasUnlockedTrading());
  friendLabel->SetText(Localised::Of(iFollow && followsMe ? "Unfriend"
                                     : iFollow            ? "Friend Request Sent"
                                                          : "ADD FRIEND"));
}

void AvatarProfileController::TradePressed() {
  if (TradePopups::IsBanned()) return;
  TradeBuildingScene::Open({.nickname = customerSummary.nickname, .custId = customerSummary.custId}, {}, {});
  Close();
}

void AvatarProfileController::FriendButtonPressed() {
  friendButton->SetInteractable(false);
  const bool ends = customerSummary.iFollow;
  const auto done = [this, ends](const auto& request) {
    if (request->succeeded) {
      customerSummary.iFollow = !ends;
      if (ends) customerSummary.followsMe = false;
    }
    ShowFriendButton();
    ShowBattleButtons();
  };
  if (ends) {
    Send<RejectFriendRequest>(customerSummary.custId).Then(this, done);
  } else {
    Send<AddFriendRequest>(customerSummary.custId, customerSummary.nickname).Then(this, done);
  }
}

void AvatarProfileController::BlockPlayerButtonPressed() {
  blockButton->SetInteractable(false);
  const auto done = [this](const auto& request) {
    if (request->succeeded) {
      blocked = !blocked;
      customerSummary.iFollow = customerSummary.followsMe = false;
    }
    ShowFriendButton();
    ShowBattleButtons();
  };
  if (blocked) {
    Send<UnblockUserRequest>(customerSummary.custId).Then(this, done);
  } else {
    Send<BlockUserRequest>(customerSummary.custId).Then(this, done);
  }
}

// --- Battles ---

bool AvatarProfileController::PlaysSameVersion() const {
  return profile.photonVersion == Customer::Instance()->custProfile.photonVersion;
}

void AvatarProfileController::ShowBattleButtons() {
  const bool online = profile.onlineV2 == OnlineStatus::Online;
  const bool possible =
      online && PlaysSameVersion() && (customerSummary.iFollow || customerSummary.followsMe);
  const bool allRules = possible && profile.friendVersion == AppStaticData::Get().friendVersion;
  statusLabel->SetText(Localised::Of(online                                      ? "Online"
                                     : profile.onlineV2 == OnlineStatus::Offline ? "Offline"
                                                                                 : "Busy"));
  casualBattleButton->SetInteractable(possible);
  customBattleButton->SetInteractable(allRules);
  leaguesBattleButton->SetInteractable(allRules && knowsLeagueRules &&
                                       !Customer::Instance()->leagueRewardToClaim);
}

void AvatarProfileController::BattleButtonPressed(BattleType type) { StartRoutine(Challenge(type)); }

// The friend may have gone, or begun a battle, while the decks were looked through.
Routine AvatarProfileController::Challenge(BattleType type) {
  content->SetActive(false);
  loadingSpinner->SetActive(true);
  const Answer<LoadedDecks> decks;
  DeckFirebaseManager::FetchFirebaseDecks(decks);
  co_await decks;
  loadingSpinner->SetActive(false);
  content->SetActive(true);
  if (decks.Value().failed) co_return;
  if (std::ranges::none_of(decks.Value().decks, &RWDeck::DeckIsComplete)) {
    NoDecksPopup::Open();
    co_return Close();
  }
  const std::string& name = nicknameLabel->GetText();
  if (profile.onlineV2 != OnlineStatus::Online) {
    CanvasOverlay::ShowErrorMessage(Localised::Of("{0} is offline or busy and can't", name));
  } else if (!PlaysSameVersion()) {
    CanvasOverlay::ShowErrorMessage(Localised::Of("{0} is unable to duel you right", name));
  } else {
    SendBattleInvite(type);
    Close();
  }
}

void AvatarProfileController::SendBattleInvite(BattleType type) {
  if (type == Custom) return CustomRulesSlideViewController::Open(customerSummary);
  FriendChallengePopup::Open(customerSummary,
                             type == League ? TQFriendChallenge::League : TQFriendChallenge::Casual,
                             type == League ? Customer::Instance()->leagueRules : LeagueRules());
}
