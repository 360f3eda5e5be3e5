#include "social/sharing/ShareProfileViewController.h"

#include "app/AppStaticData.h"
#include "cards/views/CardManagerView.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "social/AvatarHelper.h"
#include "social/profiles/ProfilePage.h"
#include "social/profiles/ProfileSlot.h"

namespace {
Registered<ShareProfileViewController> registered;
}

void ShareProfileViewController::Bind(Binder& bind) {
  bind("page", page)("largeAvatar", largeAvatar)("cardsSection", cardsSection);
}

void ShareProfileViewController::Show(const std::string& customerId, const CustomerProfile& profile) {
  largeAvatar->LoadAvatarForUser(customerId);
  page->Show(profile, false);
  FanCards(profile.favoriteCards.size());
}

// As they are held in a hand: the outer ones lie lower.
void ShareProfileViewController::FanCards(size_t count) {
  const float middle = (static_cast<float>(count) - 1) / 2, height = count > 3 ? 620 : 680;
  size_t place = 0;
  for (const ProfileSlot* slot : cardsSection->GetAllInChildren<ProfileSlot>()) {
    const float side = static_cast<float>(place++) - middle;
    RectTransform& rect = slot->object().rect;
    rect.SetSize(CardManagerView::design * (height / CardManagerView::design.y));
    rect.SetAnchoredPosition({side * (count > 3 ? 200.0f : 270.0f), 20 - side * side * 18});
    rect.SetAngle(side * -6);
  }
}

void ShareProfileViewController::GetText(std::function<void(const std::string&)> got) {
  got(AppStaticData::Get().configuration.profileShareText);
}
