#pragma once
#include "account/CustProfile.h"
#include "account/CustomerSummary.h"
#include "services/LiveDatabase.h"
#include "ui/popups/Popup.h"

class Button;
class Text;
struct LeagueRules;

// What can be done about another player: a small popup beside their picture.
class AvatarProfileController : public Popup {
 public:
  // How the player may be challenged; the numbers are those of TQFriendChallenge.
  enum BattleType { Casual, League, Custom };

  // Null for the player's own.
  static AvatarProfileController* LoadCustomerSummary(const std::string& custId, const Object& avatar);

  void BattleButtonPressed(BattleType type);
  void FriendButtonPressed();

  void Bind(Binder& bind) override;

 private:
  Ref<Object> content, loadingSpinner, tradeButton;
  Ref<Text> nicknameLabel, statusLabel, friendLabel, blockLabel;
  Ref<Button> casualBattleButton, leaguesBattleButton, customBattleButton, friendButton, blockButton;
  CustomerSummary customerSummary;
  CustProfile profile;  // of the other player, as it changes
  DataReference reference;
  bool blocked = false;
  bool knowsLeagueRules = false;

  void PlaceBeside(const Object& avatar);
  void ShowPanel();
  void ShowFriendButton();
  void BlockPlayerButtonPressed();
  void TradePressed();
  void ShowBattleButtons();
  bool PlaysSameVersion() const;
  Routine Challenge(BattleType type);
  void SendBattleInvite(BattleType type);
};
