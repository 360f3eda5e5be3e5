#pragma once
#include "engine/core/Tweens.h"
#include "services/LiveDatabase.h"
#include "social/profiles/ChoicePicker.h"

// Where players choose the face that others see, or those that stand on their profile as favourites.
//
//   SelectAvatarView::Open();
//   SelectAvatarView::OpenFavourites(codes, slot).favouritesChanged.Add(this, [this](const auto& codes) { ...
//   });
class SelectAvatarView : public ChoicePicker {
 public:
  SelectAvatarView();

  static SelectAvatarView& Open();
  // `slot` is the place to fill, or to fill anew.
  static SelectAvatarView& OpenFavourites(std::vector<std::string> favourites, size_t slot);

  Event<const std::vector<std::string>&> favouritesChanged;  // all that there are now

  void Bind(Binder& bind) override;
  void Opened() override;

 protected:
  Answer<std::vector<std::string>> Everybodys() override;
  void ShowPicture(const Choice& choice, TarvoRawImage& picture) override;
  ChoiceView::Mark MarkOf(const Choice& choice) const override;
  void Choose(ChoiceView& pressed) override;

 private:
  Ref<Object> current, favouritesPanel;
  Ref<TarvoRawImage> avatarImage;
  std::vector<Ref<Button>> slots;
  std::string worn;
  DataReference profile;

  bool forFavourites = false;
  std::vector<std::string> favourites;
  size_t slot = 0;

  bool IsFavourite(const std::string& key) const;
  void ShowWorn(const std::string& key);
  void ShowSlots();
  void SlotPressed(Object& pressed);
  Routine ChangeFavourites(std::string key, Rect from);
  Tween FlyIntoSlot(const Rect& from);
};
