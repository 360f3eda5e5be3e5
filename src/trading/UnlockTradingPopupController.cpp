#include "trading/UnlockTradingPopupController.h"

#include "account/AccountMails.h"
#include "account/CreateAccountPopup.h"
#include "account/CustomerManager.h"
#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "progression/levels/XPLevelRanksHelper.h"
#include "services/Services.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<UnlockTradingPopupController> registered;
}

void UnlockTradingPopupController::Open(std::function<void()> plays) {
  CanvasOverlay::Instance()->Open<UnlockTradingPopupController>("Trades/UnlockTradingPopup").plays =
      std::move(plays);
}

std::string UnlockTradingPopupController::NextStep() {
  const Customer& player = *Customer::Instance();
  const int level = AppStaticData::Get().tradeUnlockLevel();
  if (player.custProfile.level < level) return Localised::Of("Reach [Name] rank to unlock", level);
  if (CustomerManager::Instance()->IsGuest()) return Localised::Of("Register to Unlock Trading");
  return Localised::Of(AccountMails::AreAnswered(player) ? "Play two casual matches to trade"
                                                         : "Confirm your e-mail address");
}

void UnlockTradingPopupController::Bind(Binder& bind) {
  bind("playGameSection", playGame.whole)("playGameTick", playGame.tick);
  bind("createAccountSection", createAccount.whole)("createAccountTick", createAccount.tick);
  bind("levelSection", reachLevel.whole)("levelTick", reachLevel.tick)("levelLabel", levelLabel);
  bind("emailSection", confirmEmail.whole)("emailTick", confirmEmail.tick)("emailLabel", emailLabel);
  bind("createAccountButton", createAccountButton)("sendMailButton", sendMailButton);
  bind("playButton", playButton);
  bind.Action("SendMailPressed", [](Object&) { AccountMails::SendVerification(); });
  bind.Action("CreateAccountPressed",
              [](Object&) { CreateAccountPopup::Open({}, "REGISTER TO UNLOCK TRADING!"); });
  bind.Action("PlayPressed", [this](Object&) {
    Close();
    plays();
  });
}

void UnlockTradingPopupController::Section::Show(bool done) const {
  whole->Get<CanvasGroup>()->opacity = done ? 0.4f : 1;
  tick->SetActive(done);
}

void UnlockTradingPopupController::Opened() {
  // The account may be made, and its address confirmed, while this is open.
  CustomerManager::Instance()->CustomerUpdatedDelegate.Add(this, &UnlockTradingPopupController::Refresh);
  Refresh();
}

void UnlockTradingPopupController::Refresh() {
  const Customer* player = Customer::Instance();
  const SignInAccount* account = Services::Current().signIn.Account();
  if (!player || !account) return;
  const int level = AppStaticData::Get().tradeUnlockLevel();
  const bool guest = account->isAnonymous;
  const bool confirmed = AccountMails::AreAnswered(*player);
  playGame.Show(!player->IsBeginner());
  createAccount.Show(!guest);
  reachLevel.Show(player->custProfile.level >= level);
  levelLabel->SetText(Localised::Of("Reach level {0}: {1}", level,
                                    Localised::Of(XPLevelRanksHelper::GetRankForLevel(level))));
  createAccountButton->SetActive(guest);
  confirmEmail.whole->SetActive(!account->email.empty());
  confirmEmail.Show(confirmed);
  emailLabel->SetText(player->custProfile.changed_email ? Localised::Of("Confirm your new e-mail address")
                                                        : Localised::Of("Confirm {0}", account->email));
  sendMailButton->SetActive(!guest && !confirmed);
  playButton->SetActive(!guest && confirmed && player->IsBeginner());
}
