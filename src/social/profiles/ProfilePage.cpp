#include "social/profiles/ProfilePage.h"

#include "app/Localised.h"
#include "app/ShownName.h"
#include "cards/db/DatabaseManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "progression/levels/XPLevelRanksHelper.h"
#include "social/avatars/AvatarHelper.h"
#include "social/avatars/PlayerNonconImageLoader.h"
#include "social/profiles/ProfileSlot.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"

namespace {
Registered<ProfilePage> registered;

Color NameColour(const std::string& nameColor) {
  constexpr size_t rrggbb = 6;
  try {
    return Color::Hex(nameColor.size() == rrggbb ? nameColor : CustomerProfile::usualColour);
  } catch (const std::invalid_argument&) {
    return Color::Hex(CustomerProfile::usualColour);
  }
}

}  // namespace

void ProfilePage::Bind(Binder& bind) {
  bind("background", background)("rankImage", rankImage);
  bind("usernameLabel", usernameLabel)("rankLabel", rankLabel);
  bind("statsSection", statsSection)("statsRows", statsRows);
  bind("cardsSection", sections[Cards])("avatarsSection", sections[Avatars]);
  bind("achievementsSection", sections[FavouriteAchievements])("recentSection", sections[RecentAchievements]);
  for (const Section section : {Cards, FavouriteAchievements, RecentAchievements, Avatars}) {
    size_t place = 0;
    for (ProfileSlot* slot : sections[section]->GetAllInChildren<ProfileSlot>())
      slot->pressed.Add(this, [this, section, place = place++] { pressed(section, place); });
  }
}

void ProfilePage::Show(const CustomerProfile& profile, bool withEmptyPlaces) {
  usernameLabel->SetText(ShownName(profile.username));
  usernameLabel->color = NameColour(profile.nameColor);
  rankLabel->SetText(fmt::format("{} · {}", Localised::Of(profile.rank), profile.level));
  ImageManager::LoadImageForKey(XPLevelRanksHelper::GetRWRankForLevel(profile.level).assets.badge, rankImage);
  ShowBackground(profile.background);

  const auto picture = [](ProfileSlot& slot, const TQAchievementTask& shown) { slot.ShowPicture(shown.img); };
  ShowSection(Cards, profile.favoriteCards, withEmptyPlaces, [](ProfileSlot& slot, const std::string& code) {
    slot.ShowCard(DatabaseManager::GetCardModelWithCode(code));
  });
  ShowSection(FavouriteAchievements, profile.favoriteAchievements, withEmptyPlaces, picture);
  ShowSection(RecentAchievements, profile.recentAchievements, false, picture);
  ShowSection(Avatars, profile.favoriteAvatars, withEmptyPlaces, [](ProfileSlot& slot, const auto& avatar) {
    slot.ShowPicture(AvatarHelper::PictureOf(avatar.code));
  });
  ShowStats(profile.stats);
}

void ProfilePage::ShowBackground(const std::string& key) {
  if (!key.empty()) PlayerNonconImageLoader::LoadBgImageWithKey(key, *background);
}

template <class Entry, class Fill>
void ProfilePage::ShowSection(Section section, const std::vector<Entry>& entries, bool withEmptyPlaces,
                              Fill fill) {
  sections[section]->SetActive(withEmptyPlaces || !entries.empty());
  size_t place = 0;
  for (ProfileSlot* slot : sections[section]->GetAllInChildren<ProfileSlot>()) {
    if (place < entries.size()) {
      fill(*slot, entries[place++]);
    } else {
      withEmptyPlaces ? slot->ShowEmpty() : slot->Hide();
    }
  }
}

// Two in a row; a last one alone fills it.
void ProfilePage::ShowStats(const std::vector<ProfileStat>& stats) {
  statsSection->SetActive(!stats.empty());
  statsRows->DestroyChildren();
  Object* row = nullptr;
  for (size_t i = 0; i < stats.size(); ++i) {
    if (i % 2 == 0) row = &Templates::Create("Profile/ProfileStatRow", *statsRows);
    Object& stat = Templates::Create("Profile/ProfileStat", *row);
    stat.Find("valueText")->Get<Text>()->SetText(stats[i].value);
    stat.Find("titleText")->Get<Text>()->SetText(stats[i].name);
  }
}
