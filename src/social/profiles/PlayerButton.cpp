#include "social/profiles/PlayerButton.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "social/avatars/AvatarHelper.h"
#include "social/profiles/AvatarProfileController.h"

namespace {
Registered<PlayerButton> registered;
}

void PlayerButton::Bind(Binder& bind) {
  bind.Action("OpenPlayer", [](Object& button) {
    AvatarProfileController::LoadCustomerSummary(button.Get<AvatarHelper>()->Player(), button);
  });
}
