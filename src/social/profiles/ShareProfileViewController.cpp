#include "social/profiles/ShareProfileViewController.h"

#include "app/AppStaticData.h"
#include "cards/views/CardManagerView.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/LayoutGroups.h"
#include "social/avatars/AvatarHelper.h"
#include "social/profiles/ProfilePage.h"
#include "social/profiles/ProfileSlot.h"

namespace {
Registered<ShareProfileViewController> registered;
}

void ShareProfileViewController::Bind(Binder& bind) {
  bind("page", page)("largeAvatar", largeAvatar)("cardsSection", cardsSection)("ownName", ownName);
}

void ShareProfileViewController::Show(const std::string& customerId, const CustomerProfile& profile) {
  largeAvatar->LoadAvatarForUser(customerId);
  page->Show(profile, false);
  FanCards(profile.favoriteCards.size());
}

// Slightly fanned, as large as they can be without covering one another's names.
void ShareProfileViewController::FanCards(size_t count) {
  if (count == 0) return;
  constexpr float room = 1040, largest = 440, gap = 10, edge = 60;
  const float width = std::min(largest, room / static_cast<float>(count) - gap),
              middle = (static_cast<float>(count) - 1) / 2;
  const Vec2 size = CardManagerView::design * (width / CardManagerView::design.x);
  cardsSection->Get<LayoutElement>()->preferred.y = size.y + edge;
  cardsSection->MarkLayout();
  size_t place = 0;
  for (const ProfileSlot* slot : cardsSection->GetAllInChildren<ProfileSlot>()) {
    const float side = static_cast<float>(place++) - middle;
    RectTransform& rect = slot->object().rect;
    rect.SetSize(size);
    rect.SetAnchoredPosition({side * (width + gap), 10 - side * side * 8});
    rect.SetAngle(side * -2);
  }
}

void ShareProfileViewController::GetText(std::function<void(const std::string&)> got) {
  got(AppStaticData::Get().configuration.profileShareText);
}
