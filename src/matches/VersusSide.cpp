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

void VersusSide::Show(const std::string& nickname, const std::string& custId) {
  nameLabel->SetText(nickname);
  initialLabel->SetText(ToUpper(Utf16Substring(nickname, 0, 1)));
  avatarHelper->LoadAvatarForUser(custId);
}
