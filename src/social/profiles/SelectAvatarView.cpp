#include "social/profiles/SelectAvatarView.h"

#include <algorithm>

#include "account/Customer.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"
#include "services/Services.h"
#include "social/avatars/AvatarHelper.h"
#include "social/avatars/Avatars.h"
#include "ui/effects/GrowFrom.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/navigation/GenericNavBarController.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/overlay/LoadingView.h"

namespace {
Registered<SelectAvatarView> registered;
}

SelectAvatarView::SelectAvatarView()
    : ChoicePicker({"avatar", "Pickers/AvatarRow", 330, "Premium avatars", "Classic avatars"}) {}

SelectAvatarView& SelectAvatarView::Open() {
  return CanvasOverlay::Instance()->Open<SelectAvatarView>("Pickers/SelectAvatarView");
}

SelectAvatarView& SelectAvatarView::OpenFavourites(std::vector<std::string> favourites, size_t slot) {
  SelectAvatarView& view = Open();
  view.forFavourites = true;
  view.favourites = std::move(favourites);
  view.slot = std::min(slot, view.favourites.size());
  return view;
}

void SelectAvatarView::Bind(Binder& bind) {
  BindList(bind);
  bind("current", current)("avatarImage", avatarImage)("favouritesPanel", favouritesPanel);
  bind("favouriteSlot", slots);
  bind.Action("SlotPressed", &SelectAvatarView::SlotPressed);
}

void SelectAvatarView::Opened() {
  current->SetActive(!forFavourites);
  favouritesPanel->SetActive(forFavourites);
  if (forFavourites) {
    object().GetInChildren<GenericNavBarController>()->SetTitle("Your favourites");
    ShowSlots();
  }
  profile =
      Services::Current().database.Reference("cust_profiles/" + Customer::Instance()->custId + "/avatar");
  profile.On(DataEvent::Value, this, [this](const DataSnapshot& avatar) {
    ShowWorn(avatar.value.is_string() ? avatar.value.get<std::string>() : "");
  });
  StartRoutine(Load());
}

Answer<std::vector<std::string>> SelectAvatarView::Everybodys() { return Avatars::Classic(); }

void SelectAvatarView::ShowPicture(const Choice& choice, TarvoRawImage& picture) {
  ImageManager::LoadImageForKey(AvatarHelper::PictureOf(choice.key), &picture);
}

ChoiceView::Mark SelectAvatarView::MarkOf(const Choice& choice) const {
  using enum ChoiceView::Mark;
  if (!choice.IsOwn()) return None;
  if (forFavourites) return IsFavourite(choice.key) ? Starred : Open;
  return choice.key == worn ? Chosen : None;
}

void SelectAvatarView::Choose(ChoiceView& pressed) {
  if (!forFavourites) return Avatars::Wear(pressed.choice.key);
  StartRoutine(ChangeFavourites(pressed.choice.key, pressed.object().rect.WorldRect()));
}

// Also when the backend has taken the choice back.
void SelectAvatarView::ShowWorn(const std::string& key) {
  if (key == worn) return;
  const bool isFirst = worn.empty();
  worn = key;
  ImageManager::LoadImageForKey(AvatarHelper::PictureOf(worn, true), avatarImage);
  if (!isFirst) Punch(current, Property::Scale, 0.08f, 0.35);
  ShowMarks();
}

// --- Favourites ---

bool SelectAvatarView::IsFavourite(const std::string& key) const {
  return std::ranges::count(favourites, key) > 0;
}

void SelectAvatarView::ShowSlots() {
  for (size_t i = 0; i < slots.size(); ++i) {
    Object& place = slots[i]->object();
    place.Find("next")->SetActive(i == slot);
    auto& face = *place.Find("face")->Get<TarvoRawImage>();
    face.object().SetActive(i < favourites.size());
    if (i < favourites.size()) ImageManager::LoadImageForKey(AvatarHelper::PictureOf(favourites[i]), &face);
  }
}

void SelectAvatarView::SlotPressed(Object& pressed) {
  const auto place = std::ranges::find(slots, &pressed, [](const auto& button) { return &button->object(); });
  slot = std::min<size_t>(place - slots.begin(), favourites.size());
  ShowSlots();
}

// Pressed again, a favourite is one no longer; another one takes the place that was chosen.
Routine SelectAvatarView::ChangeFavourites(std::string key, Rect from) {
  const std::string before = slot < favourites.size() ? favourites[slot] : "";
  Json changes = Json::object();  // what makes place comes first
  if (!before.empty() && before != key) {
    if (IsFavourite(key)) co_return;
    changes[before] = false;
  }
  changes[key] = !IsFavourite(key);
  std::optional<LoadingView> loading(std::in_place);
  const auto request = co_await Send<SetFavouriteAvatarRequest>(changes);
  loading.reset();
  if (!request->succeeded) co_return;
  favourites = request->answer;
  slot = std::ranges::find(favourites, key) - favourites.begin();  // or the next one, once it has gone
  favouritesChanged(favourites);
  ShowSlots();
  ShowMarks();
  if (!IsFavourite(key)) co_return;
  co_await FlyIntoSlot(from);
  Punch(slots[slot], Property::Scale, 0.15f, 0.35);
  co_await Seconds(0.5);
  Close();
}

Tween SelectAvatarView::FlyIntoSlot(const Rect& from) {
  Object& face = *slots[slot]->object().Find("face");
  Object& flying = Templates::Create("Pickers/FlyingFace", object());
  ImageManager::LoadImageForKey(AvatarHelper::PictureOf(favourites[slot]),
                                flying.Find("face")->Get<TarvoRawImage>());
  flying.rect.SetPosition(face.rect.Position());
  face.SetActive(false);
  return GrowFrom(flying, from, 0.35).OnComplete([&face, &flying] {
    face.SetActive(true);
    flying.Destroy();
  });
}
