#include "onboarding/OnboardingCompletePopupController.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "services/Services.h"
#include "social/avatars/AvatarHelper.h"
#include "social/friends/FriendRequests.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<OnboardingCompletePopupController> registered;
}

void OnboardingCompletePopupController::Open() {
  CanvasOverlay::Instance()->Open<OnboardingCompletePopupController>("Onboarding/OnboardingCompletePopup");
}

void OnboardingCompletePopupController::Bind(Binder& bind) {
  bind("avatar", avatar)("nicknameText", nicknameText)("referrerRow", referrerRow);
  bind("usernameLabel", usernameLabel)("referrerNicknameText", referrerNicknameText);
  bind("referrerAvatar", referrerAvatar);
}

void OnboardingCompletePopupController::Opened() {
  CanvasOverlay::Instance()->KeepTopFree(object());  // a banner would cover the face
  const Customer& player = *Customer::Instance();
  nicknameText->SetText(player.ShownNickname());
  avatar->LoadAvatarForUser(player.custId);
  const std::string friendsName = Services::Current().preferences.GetText("referee");
  referrerRow->SetActive(!friendsName.empty());
  usernameLabel->SetText(friendsName);
  referrerNicknameText->SetText(Localised::Of("Looks like your friend {0} invited you", friendsName));
  if (friendsName.empty()) return;
  Send<SuggestFriendsRequest>(friendsName).Then(this, [this, friendsName](const auto& request) {
    for (const FriendSuggestion& found : request->answer)
      if (found.nickname == friendsName) referrerAvatar->LoadAvatarForUser(std::to_string(found.custId));
  });
}
