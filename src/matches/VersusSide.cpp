#include "matches/VersusSide.h"

#include "engine/core/Binder.h"
#include "engine/data/Unicode.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<VersusSide> registered;
}

void VersusSide::Bind(Binder& bind) {
  bind("avatar", avatarHelper)("initialLabel", initialLabel)("nameLabel", nameLabel);
}

void VersusSide::Show(const PlayerData& player) {
  nameLabel->SetText(player.nickname);
  initialLabel->SetText(ToUpper(Utf16Substring(player.nickname, 0, 1)));
  player.isBot ? avatarHelper->LoadAvatarForBot(player.botAvatar)
               : avatarHelper->LoadAvatarForUser(player.custId);
}
