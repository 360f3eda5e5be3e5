#include "social/profiles/PlayerButton.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "social/avatars/AvatarHelper.h"
#include "social/profiles/AvatarProfileController.h"

namespace {
Registered<PlayerButton> registered;
}

void PlayerButton::Bind(Binder& bind) {
  bind.Action("OpenPlayer", [this](Object& button) {
    const std::string& player = button.Get<AvatarHelper>()->Player();
    if (auto* popup = AvatarProfileController::LoadCustomerSummary(player, button))
      popup->closed.Add(this, [this] { closed(); });
  });
}
