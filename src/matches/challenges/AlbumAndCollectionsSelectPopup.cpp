#include "matches/challenges/AlbumAndCollectionsSelectPopup.h"

#include "cards/filters/FilterHelper.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<AlbumAndCollectionsSelectPopup> registered;

// An album stands in the selection by its position.
int ValueOf(const RWCollection& chosen) {
  const CollectionList albums = FilterHelper::AlbumsWithCards();
  const auto album = std::ranges::find(albums, chosen.id, &RWCollection::id);
  return album == albums.end() ? chosen.id : static_cast<int>(album - albums.begin());
}
}  // namespace

void AlbumAndCollectionsSelectPopup::Open(CustomRulesSlideViewController& panel, size_t slot) {
  auto& popup = CanvasOverlay::Instance()->Open<AlbumAndCollectionsSelectPopup>(
      "Friend Battles/AlbumAndCollectionsSelectPopup");
  popup.customRulesSlideViewController = panel;
  popup.slot = slot;
  const auto& featured = panel.draft.Featured();
  const auto chosen =
      slot < featured.size() ? DatabaseManager::GetCollectionWithCode(featured[slot].code) : nullptr;
  popup.Begin(chosen ? std::vector{ValueOf(*chosen)} : std::vector<int>(), false);
  if (chosen) popup.ShowCollection(chosen->id);
}

void AlbumAndCollectionsSelectPopup::Choose(int value) {
  const bool again = IsSelected(value);
  optionsSelectedList.clear();
  if (!again) optionsSelectedList.push_back(value);
}

void AlbumAndCollectionsSelectPopup::FilterOptionButtonPressed(int option) {
  Choose(option);
  Setup();
}

void AlbumAndCollectionsSelectPopup::CollectionCellPressed(int id) {
  Choose(id);
  ShowSelection();
}

void AlbumAndCollectionsSelectPopup::DoneButtonPressed() {
  if (customRulesSlideViewController) {
    CustomRulesDraft& draft = customRulesSlideViewController->draft;
    if (optionsSelectedList.empty()) {
      draft.RemoveFeatured(slot);
    } else {
      const auto value = static_cast<size_t>(optionsSelectedList.front());
      const auto chosen = value < albumsWithCards.size()
                              ? albumsWithCards[value]
                              : DatabaseManager::GetCollection(static_cast<int>(value));
      draft.Feature(slot, chosen->code);
    }
    customRulesSlideViewController->Setup();
    // A collection without a bonus changes nothing.
    if (slot < draft.Featured().size() && draft.Featured()[slot].boost == 0)
      customRulesSlideViewController->CollectionBoostButtonPressed(slot);
  }
  Close();
}
