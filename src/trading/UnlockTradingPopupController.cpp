#include "trading/UnlockTradingPopupController.h"

#include "account/CreateAccountPopup.h"
#include "account/CustomerManager.h"
#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "progression/tasks/XPLevelRanksHelper.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<UnlockTradingPopupController> registered;
}

void UnlockTradingPopupController::Open(std::function<void()> plays) {
  CanvasOverlay::Instance()->Open<UnlockTradingPopupController>("Trades/UnlockTradingPopup").plays =
      std::move(plays);
}

void UnlockTradingPopupController::Bind(Binder& bind) {
  bind("playGameSection", playGame.whole)("playGameTick", playGame.tick);
  bind("createAccountSection", createAccount.whole)("createAccountTick", createAccount.tick);
  bind("levelSection", reachLevel.whole)("levelTick", reachLevel.tick)("levelLabel", levelLabel);
  bind("createAccountButton", createAccountButton)("playButton", playButton);
  bind.Action("CreateAccountPressed", &UnlockTradingPopupController::CreateAccountPressed);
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
  const Customer* player = Customer::Instance();
  if (!player) return;
  const int level = AppStaticData::Get().tradeUnlockLevel();
  const bool guest = CustomerManager::Instance()->IsGuest();
  const bool hasPlayed = player->leagueGamesPlayed > 0 || player->casualGamesPlayed > 1;
  playGame.Show(hasPlayed);
  createAccount.Show(!guest);
  reachLevel.Show(player->custProfile.level >= level);
  levelLabel->SetText(Localised::Of("Reach level {0}: {1}", level,
                                    Localised::Of(XPLevelRanksHelper::GetRankForLevel(level))));
  createAccountButton->SetActive(guest);
  playButton->SetActive(!guest && !hasPlayed);
}

void UnlockTradingPopupController::CreateAccountPressed() {
  const auto refresh = [self = Ref(*this)] {
    if (self) self->Opened();
  };
  CreateAccountPopup::Open(refresh, "REGISTER TO UNLOCK TRADING!");
}
