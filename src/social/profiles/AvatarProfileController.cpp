#include "social/profiles/AvatarProfileController.h"

#include "account/AccountRequests.h"
#include "account/Customer.h"
#include "account/CustomerManager.h"
#include "app/AnalyticsManager.h"
#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "app/ShownName.h"
#include "battle/engine/records/GameStaticData.h"
#include "cards/decks/DeckFirebaseManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Text.h"
#include "engine/ui/Theme.h"
#include "matches/challenges/CustomRulesSlideViewController.h"
#include "matches/challenges/FriendChallengePopup.h"
#include "matches/challenges/NoDecksPopup.h"
#include "matches/leagues/LeagueRequests.h"
#include "services/Services.h"
#include "services/WebAddress.h"
#include "social/avatars/AvatarHelper.h"
#include "social/friends/FriendRequests.h"
#include "social/profiles/ProfileViewController.h"
#include "trading/TradePopups.h"
#include "trading/UnlockTradingPopupController.h"
#include "trading/builder/TradeBuildingScene.h"
#include "ui/navigation/HomeScreenSceneLoader.h"
#include "ui/overlay/LoadingView.h"
#include "ui/popups/BasicPopupController.h"

namespace {
Registered<AvatarProfileController> registered;
Preferences& DevicePreferences() { return Services::Current().preferences; }

// A match goes on meanwhile.
std::optional<LoadingView> WaitOutsideMatches() {
  return GameStaticData::InBattle() ? std::nullopt : std::optional(LoadingView());
}
}  // namespace

void AvatarProfileController::Bind(Binder& bind) {
  bind("content", content)("loadingSpinner", loadingSpinner)("tail", tail)("battlePanel", battlePanel);
  bind("avatar", avatar)("onlineStatus", onlineStatus)("nicknameLabel", nicknameLabel);
  bind("statusLabel", statusLabel)("rankLabel", rankLabel);
  bind("casualBattleButton", casualBattleButton)("leaguesBattleButton", leaguesBattleButton);
  bind("customBattleButton", customBattleButton);
  const auto battle = [&](const char* name, const Ref<Button>& button, BattleType type) {
    bind.Action(name, std::function([this, type](Object&) { BattleButtonPressed(type); }));
    button->refused.Add(this, [this, type] { CanvasOverlay::ShowErrorMessage(ObstacleTo(type)); });
  };
  battle("CasualPressed", casualBattleButton, Casual);
  battle("LeaguePressed", leaguesBattleButton, League);
  battle("CustomPressed", customBattleButton, Custom);
  bind("tradeButton", tradeButton)("tradingText", tradingText)("tradeSign", tradeSign);
  bind.Action("TradePressed", &AvatarProfileController::TradePressed);
  bind.Action("ProfileButtonPressed", &AvatarProfileController::ProfileButtonPressed);
  bind("friendButton", friendAct.button)("friendIcon", friendAct.sign)("friendLabel", friendAct.label);
  bind("blockButton", blockAct.button)("blockIcon", blockAct.sign)("blockLabel", blockAct.label);
  bind("reportButton", reportAct.button)("reportIcon", reportAct.sign)("reportLabel", reportAct.label);
  bind.Action("FriendButtonPressed", &AvatarProfileController::FriendButtonPressed);
  bind.Action("BlockPlayerButtonPressed", &AvatarProfileController::BlockPlayerButtonPressed);
  bind.Action("ReportUsernameButtonPressed", &AvatarProfileController::ReportUsernameButtonPressed);
}

AvatarProfileController* AvatarProfileController::LoadCustomerSummary(const std::string& custId,
                                                                      const Object& avatar) {
  const bool meetsBot =
      GameStaticData::InBattle() && GameStaticData::gameConfig && GameStaticData::gameConfig->isBotGame;
  if (custId.empty() || custId == Customer::Instance()->custId || meetsBot) return nullptr;
  auto& popup = CanvasOverlay::Instance()->Open<AvatarProfileController>("Profile/AvatarProfilePanel");
  popup.picture = avatar;
  popup.PlaceBesidePicture();
  Send<GetCustomerSummaryRequest>(custId).Then(&popup, [&popup, custId](const auto& request) {
    if (!request->succeeded) return popup.Close();
    popup.customerSummary = request->answer;
    popup.customerSummary.custId = custId;
    popup.ShowPanel();
  });
  return &popup;
}

// Trades and battles have screens of their own. They would begin below what the overlay shows, or end the
// match.
bool AvatarProfileController::CanLeaveScreen() const {
  return !GameStaticData::InBattle() && !(picture && picture->GetInParent<CanvasOverlay>());
}

// Towards the middle of the screen and wholly on it, with its tail at the picture.
void AvatarProfileController::PlaceBesidePicture() {
  if (!picture) return;
  constexpr float gap = 40, edge = 0.03f, corner = 90;
  Layout::RebuildNow(*panel);
  const Rect screen = object().rect.WorldRect(), pressed = picture->rect.WorldRect();
  const Vec2 half{panel->rect.Width() / 2, panel->rect.Height() / 2};
  const bool isLeft = pressed.Center().x < screen.Center().x;
  const float wanted = isLeft ? pressed.Right() + gap + half.x : pressed.x - gap - half.x;
  const float margin = half.y + screen.height * edge;
  const float x = std::clamp(wanted, screen.x + half.x + 20, screen.Right() - half.x - 20);
  const float y =
      std::clamp(pressed.Center().y, screen.y + margin, std::max(screen.y, screen.Bottom() - margin));
  panel->rect.SetPosition({x, y, 0});
  const float at = pressed.Center().y - y + half.y;  // of the tail, from an end of the panel
  tail->SetActive(std::abs(x - wanted) < gap && at > corner && at < 2 * half.y - corner);
  const float side = isLeft ? 0 : 1;
  tail->rect.SetAnchors({side, 0}, {side, 0});
  tail->rect.SetAnchoredPosition({0, at});  // the panel may still be growing
}

void AvatarProfileController::ShowPanel() {
  loadingSpinner->SetActive(false);
  content->SetActive(true);
  nicknameLabel->SetText(ShownName(customerSummary.nickname));
  avatar->LoadAvatarForUser(customerSummary.custId);
  blocked = Customer::Instance()->Get<BlockedUsers>().Holds(customerSummary.custId);
  ShowActs();
  // Trading may be unlocked from here.
  CustomerManager::Instance()->CustomerUpdatedDelegate.Add(this, &AvatarProfileController::ShowTrade);
  FollowFriendship(this, customerSummary.custId, [this](const CustomerSummary* other) {
    if (!other) return;
    customerSummary.iFollow = other->iFollow;
    customerSummary.followsMe = other->followsMe;
    ShowActs();
  });
  Send<LeagueStatusRequest>().Then(this, [this](const auto& request) {
    knowsLeagueRules = request->succeeded;  // those of today
    ShowBattleButtons();
  });
  reference = Services::Current().database.Reference(
      fmt::format("cust_profiles/{}", EncodeAddressPart(customerSummary.custId)));
  reference.On(DataEvent::Value, this, [this](const DataSnapshot& snapshot) {
    knowsProfile = true;
    try {
      profile = snapshot.Exists() ? FromJson<CustProfile>(snapshot.value) : CustProfile();
    } catch (const DataError& error) {
      LogWarning("A player's profile can't be read: {}", error.what());
    }
    ShowBattleButtons();
  });
}

// --- Friendship, and its opposite ---

void AvatarProfileController::Act::Show(const char* icon, const char* text, ThemeColour colour,
                                        bool possible) const {
  button->SetInteractable(possible);
  sign->SetSprite(icon);
  sign->color = label->color = Theme::Get().ColorOf(colour);
  label->SetText(Localised::Of(text));
}

void AvatarProfileController::ShowActs() {
  const bool asked = customerSummary.iFollow && !customerSummary.followsMe;
  if (AreFriends()) {
    friendAct.Show("Icons/RemoveFriend", "Unfriend", "ink", !isChanging);
  } else {
    friendAct.Show("Icons/AddFriend", asked ? "Friend Request Sent" : "ADD FRIEND",
                   asked || blocked ? ThemeColour("quiet") : "accent", !asked && !blocked && !isChanging);
  }
  blockAct.Show("Icons/Block", blocked ? "Unblock Player" : "Block Player",
                blocked ? ThemeColour("danger") : "ink", !isChanging);
  const bool reported = DevicePreferences().Has(ReportKey());
  reportAct.Show("Icons/Warning", reported ? "Undo Report" : "Report Username",
                 reported ? ThemeColour("danger") : "ink", !isChanging);
  reportAct.button->object().SetActive(!customerSummary.nickname.empty());
  ShowTrade();
  ShowBattleButtons();
}

// The other player would have to agree to a friendship once more.
void AvatarProfileController::FriendButtonPressed() {
  if (!AreFriends()) return ChangeFriendship();
  AskFirst("Unfriend", "{0} will no longer be your friend.", "End it",
           &AvatarProfileController::ChangeFriendship);
}

void AvatarProfileController::BlockPlayerButtonPressed() {
  if (blocked) return ChangeBlock();
  AskFirst("Block Player", "You and {0} won't hear of each other any more. Friendship and offers end.",
           "Block", &AvatarProfileController::ChangeBlock);
}

void AvatarProfileController::AskFirst(const char* title, const char* text, const char* done,
                                       void (AvatarProfileController::*changes)()) {
  BasicPopupController::Warn(Localised::Of(title), Localised::Of(text, ShownName(customerSummary.nickname)),
                             done)
      .Then(this, [this, changes](bool agrees) {
        if (agrees) (this->*changes)();
      });
}

void AvatarProfileController::ChangeFriendship() {
  const bool ends = AreFriends();
  isChanging = true;
  ShowActs();
  const auto done = [this, ends, loading = WaitOutsideMatches()](const auto& request) {
    isChanging = false;
    if (request->succeeded) {
      customerSummary.iFollow = !ends;
      if (ends) customerSummary.followsMe = false;
      changed(!ends);
      AnalyticsManager::SendGenericAnalyticsEvent(ends ? "friend_removed" : "friend_request_sent");
    }
    ShowActs();
  };
  if (ends) {
    Send<RejectFriendRequest>(customerSummary.custId).Then(this, done);
  } else {
    Send<AddFriendRequest>(customerSummary.custId, "").Then(this, done);
  }
}

void AvatarProfileController::ChangeBlock() {
  isChanging = true;
  ShowActs();
  const auto done = [this, loading = WaitOutsideMatches()](const auto& request) {
    isChanging = false;
    if (request->succeeded) {
      blocked = !blocked;
      customerSummary.iFollow = customerSummary.followsMe = false;
      changed(false);
    }
    ShowActs();
  };
  if (blocked) {
    Send<UnblockUserRequest>(customerSummary.custId).Then(this, done);
  } else {
    Send<BlockUserRequest>(
        TQBlockedUser{.blocked = std::stoll(customerSummary.custId), .nickname = customerSummary.nickname})
        .Then(this, done);
  }
}

std::string AvatarProfileController::ReportKey() const {
  return fmt::format("{}_reported_{}", Customer::Instance()->custId, customerSummary.nickname);
}

// All reports of a name are counted, each player's once. One that is refused was made on another device.
void AvatarProfileController::ReportUsernameButtonPressed() {
  isChanging = true;
  ShowActs();
  const int64_t step = DevicePreferences().Has(ReportKey()) ? -1 : 1;
  Services::Current()
      .database.Reference("reported_usernames/" + EncodeAddressPart(customerSummary.nickname))
      .Transaction(
          [step](const Json& count) {
            const int64_t reports = (count.is_number_integer() ? count.get<int64_t>() : 0) + step;
            return reports > 0 ? Json(reports) : Json();
          },
          [self = Ref(this), key = ReportKey(), step](bool) {
            step > 0 ? DevicePreferences().SetInt(key, 1) : DevicePreferences().Delete(key);
            if (!self) return;
            self->isChanging = false;
            self->ShowActs();
          });
}

// --- Trading, and the profile ---

void AvatarProfileController::ShowTrade() {
  const Customer& player = *Customer::Instance();
  const bool unlocked = player.HasUnlockedTrading();
  tradeButton->object().SetActive(AreFriends() && !blocked && CanLeaveScreen() &&
                                  World::Current().scenes.Active() != "TradeBuildingScene");
  tradeSign->SetSprite(unlocked ? "Icons/Forward" : "Icons/Lock");
  tradingText->SetText(unlocked ? Localised::Of("Offer Trade") : UnlockTradingPopupController::NextStep());
}

void AvatarProfileController::TradePressed() {
  if (!Customer::Instance()->HasUnlockedTrading())
    return UnlockTradingPopupController::Open([] { HomeScreenSceneLoader::LoadHomeScreen(); });
  if (TradePopups::IsBanned()) return;
  TradeBuildingScene::Open({.nickname = customerSummary.nickname, .custId = customerSummary.custId}, {}, {});
  Close();
}

void AvatarProfileController::ProfileButtonPressed() {
  ProfileViewController::Open(customerSummary.custId, &avatar->object());
  Close();
}

// --- Battles ---

// What the player is told who can't battle now; empty: nothing is in the way, as far as is known.
std::string AvatarProfileController::ObstacleTo(BattleType type) const {
  const Customer& player = *Customer::Instance();
  const std::string& name = nicknameLabel->GetText();
  if (!customerSummary.takesChallenges)
    return Localised::Of("{0} takes no challenges. Invite your friends and challenge them!", name);
  if (!knowsProfile) return "";
  if (profile.onlineV2 != OnlineStatus::Online)
    return Localised::Of("{0} is offline or busy and can't", name);
  if (profile.photonVersion != player.custProfile.photonVersion ||
      (type != Casual && profile.friendVersion != AppStaticData::Get().friendVersion))
    return Localised::Of("{0} is unable to duel you right", name);
  if (type != League) return "";
  if (player.leagueRewardToClaim) return Localised::Of("Claim your league reward first.");
  return knowsLeagueRules.value_or(true) ? "" : Localised::Of("Error loading league information");
}

void AvatarProfileController::ShowBattleButtons() {
  const bool online = profile.onlineV2 == OnlineStatus::Online;
  const bool offline = !knowsProfile || profile.onlineV2 == OnlineStatus::Offline;
  const bool known = !blocked && (customerSummary.iFollow || customerSummary.followsMe);
  onlineStatus->object().SetActive(knowsProfile);
  statusLabel->SetText(Localised::Of(!knowsProfile ? "Loading"
                                     : online      ? "Online"
                                     : offline     ? "Offline"
                                                   : "Busy"));
  statusLabel->color = onlineStatus->color = Theme::Get().ColorOf(online    ? ThemeColour("good")
                                                                  : offline ? ThemeColour("faint")
                                                                            : "danger");
  rankLabel->SetText(
      profile.rank.empty() ? "" : fmt::format("{} · {}", Localised::Of(profile.rank), profile.level));
  battlePanel->SetActive(known && CanLeaveScreen());
  for (const auto& [button, type] :
       {std::pair(casualBattleButton, Casual), {customBattleButton, Custom}, {leaguesBattleButton, League}})
    button->SetInteractable(ObstacleTo(type).empty());
  PlaceBesidePicture();
}

void AvatarProfileController::BattleButtonPressed(BattleType type) { StartRoutine(Challenge(type)); }

// What isn't known yet is waited for. The friend may have gone, or begun a battle, meanwhile.
Routine AvatarProfileController::Challenge(BattleType type) {
  const Answer<LoadedDecks> decks;
  DeckFirebaseManager::FetchFirebaseDecks(decks);
  {
    const LoadingView loading;
    const auto knowsAll = [&] {
      return decks.Ready() && knowsProfile && (type != League || knowsLeagueRules);
    };
    co_await Until([&] { return knowsAll() || loading.IsLeft(); });
    if (!knowsAll()) co_return;
  }
  if (decks.Value().failed)
    co_return CanvasOverlay::ShowErrorMessage(Localised::Of("Cannot contact the server. Please try again."));
  if (std::ranges::none_of(decks.Value().decks, &RWDeck::DeckIsComplete)) {
    NoDecksPopup::Open();
    co_return Close();
  }
  const std::string obstacle = ObstacleTo(type);
  if (!obstacle.empty()) co_return CanvasOverlay::ShowErrorMessage(obstacle);
  SendBattleInvite(type);
  Close();
}

void AvatarProfileController::SendBattleInvite(BattleType type) {
  if (type == Custom) return CustomRulesSlideViewController::Open(customerSummary);
  FriendChallengePopup::Open(customerSummary,
                             type == League ? TQFriendChallenge::League : TQFriendChallenge::Casual,
                             type == League ? Customer::Instance()->leagueRules : LeagueRules());
}
