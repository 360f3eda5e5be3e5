#include "home/NavBarController.h"

#include "account/CustomerManager.h"
#include "app/LocalisationManager.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"

namespace {
Registered<NavBarController> registered;
}

void NavBarController::Bind(Binder& bind) {
  bind("nicknameLabel", nicknameLabel)("levelLabel", levelLabel)("xpLabel", xpLabel)("xpFill", xpFill);
}

void NavBarController::OnEnable() {
  Customer* customer = Customer::Instance();
  if (!customer) return;
  CustomerManager::Instance()->CustomerUpdatedDelegate.Add(this, &NavBarController::ShowPlayer);
  customer->nicknameChanged.Add(this, &NavBarController::ShowPlayer);
  LocalisationManager::Get().languageChanged.Add(this, &NavBarController::ShowPlayer);
  ShowPlayer();
}

void NavBarController::OnDisable() {
  Customer* customer = Customer::Instance();
  if (!customer || world().HasQuit()) return;
  CustomerManager::Instance()->CustomerUpdatedDelegate.RemoveOwner(this);
  customer->nicknameChanged.RemoveOwner(this);
  LocalisationManager::Get().languageChanged.RemoveOwner(this);
}

void NavBarController::ShowPlayer() {
  const Customer* customer = Customer::Instance();
  if (!customer) return;
  nicknameLabel->SetText(customer->ShownNickname());
  SetXPValue();
}

void NavBarController::SetXPValue() {
  const Customer* customer = Customer::Instance();
  if (!customer) return;
  const CustProfile& profile = customer->custProfile;
  levelLabel->SetText(std::to_string(profile.level));
  xpLabel->SetText(fmt::format("{}/{} XP", profile.xp, profile.xpThreshold));
  const float part = std::clamp(static_cast<float>(profile.xpp) / 100, 0.0f, 1.0f);
  KillTweens(xpFill);
  TweenTo(xpFill, Property::AnchorMax, {part, 1}, 0.6);
}
