#pragma once
#include "account/CustProfile.h"
#include "account/CustomerSummary.h"
#include "engine/ui/ThemeColour.h"
#include "services/LiveDatabase.h"
#include "ui/popups/Popup.h"

class AvatarHelper;
class Button;
class Image;
class Panel;
class Text;
struct LeagueRules;

// What can be done about another player: a small popup beside their picture.
class AvatarProfileController : public Popup {
 public:
  // How the player may be challenged; the numbers are those of TQFriendChallenge.
  enum BattleType { Casual, League, Custom };

  // Null for the player's own, and in a match with a bot.
  static AvatarProfileController* LoadCustomerSummary(const std::string& custId, const Object& avatar);
  Event<bool> changed;  // the friendship: whether the player follows them now

  void BattleButtonPressed(BattleType type);

  void Bind(Binder& bind) override;

 private:
  Ref<Object> content, loadingSpinner, tail, battlePanel;
  Ref<AvatarHelper> avatar;
  Ref<Panel> onlineStatus;
  Ref<Image> tradeSign;
  Ref<Text> nicknameLabel, statusLabel, rankLabel, tradingText;
  Ref<Button> casualBattleButton, leaguesBattleButton, customBattleButton, tradeButton;
  struct Act {  // a small button with a sign above its name
    Ref<Button> button;
    Ref<Image> sign;
    Ref<Text> label;
    void Show(const char* icon, const char* text, ThemeColour colour, bool possible) const;
  } friendAct, blockAct, reportAct;
  Ref<const Object> picture;  // that was pressed
  CustomerSummary customerSummary;
  CustProfile profile;  // of the other player, as it changes
  bool knowsProfile = false;
  DataReference reference;
  bool blocked = false;
  bool isChanging = false;               // something about them, until the answer is there
  std::optional<bool> knowsLeagueRules;  // empty while they are asked for

  bool AreFriends() const { return customerSummary.iFollow && customerSummary.followsMe; }
  std::string ReportKey() const;
  bool CanLeaveScreen() const;
  void PlaceBesidePicture();
  void ShowPanel();
  void ShowActs();
  void ShowTrade();
  void FriendButtonPressed();
  void BlockPlayerButtonPressed();
  void AskFirst(const char* title, const char* text, const char* done,
                void (AvatarProfileController::*changes)());
  void ChangeFriendship();
  void ChangeBlock();
  void ReportUsernameButtonPressed();
  void TradePressed();
  void ProfileButtonPressed();
  void ShowBattleButtons();
  std::string ObstacleTo(BattleType type) const;
  Routine Challenge(BattleType type);
  void SendBattleInvite(BattleType type);
};
