#pragma once
#include "social/profiles/CustomerProfile.h"

class Image;
class ProfileSlot;
class TarvoRawImage;
class Text;

// A profile as everybody sees it, in any layout that has places for it: the screen's, or that of a picture to
// share. What the player shows nothing in goes, unless it is one's own with places to fill.
class ProfilePage : public Component {
 public:
  enum Section { Cards, FavouriteAchievements, RecentAchievements, Avatars };
  Event<Section, size_t> pressed;  // the place

  void Show(const CustomerProfile& profile, bool withEmptyPlaces);
  void ShowBackground(const std::string& key);

  void Bind(Binder& bind) override;

 private:
  Ref<TarvoRawImage> background, rankImage;
  Ref<Text> usernameLabel, rankLabel;
  Ref<Object> statsSection, statsRows;
  std::array<Ref<Object>, 4> sections;

  template <class Entry, class Fill>
  void ShowSection(Section section, const std::vector<Entry>& entries, bool withEmptyPlaces, Fill fill);
  void ShowStats(const std::vector<ProfileStat>& stats);
};
