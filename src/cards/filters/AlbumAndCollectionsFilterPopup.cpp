#include "cards/filters/AlbumAndCollectionsFilterPopup.h"

#include "cards/filters/FilterHelper.h"
#include "cards/filters/FilterOption.h"
#include "engine/core/Binder.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "ui/images/ImageManager.h"

namespace {
Registered<AlbumAndCollectionsFilterPopup> registered;
Registered<CollectionFilterCell> cell;

const char* CircleFor(bool selected) {
  return selected ? "Filtering/SelectedCircle" : "Filtering/UnselectedCircle";
}
}  // namespace

void AlbumAndCollectionsFilterPopup::Bind(Binder& bind) {
  bind("albums", albums)("resetButton", resetButton)("emptyState", emptyState)("leagueButton", leagueButton);
  bind("scroller", scroller)("searchBar", searchBar);
  bind("doneButton", doneButton);
}

// The layout is shared with the popups that derive from this one.
void AlbumAndCollectionsFilterPopup::Awake() {
  leagueButton->clicked.Add(this, [this] { FilterOptionButtonPressed(FilterHelper::featuredMarker); });
  resetButton->clicked.Add(this, &AlbumAndCollectionsFilterPopup::ResetButtonPressed);
  doneButton->clicked.Add(this, [this] { DoneButtonPressed(); });
  searchBar->changed.Add(this, [this](const std::string&) { ShowCollections(); });
}

void AlbumAndCollectionsFilterPopup::Edit(FilterViewController& panel) {
  filterController = panel;
  Begin(panel.CurrentValues(), true);
}

void AlbumAndCollectionsFilterPopup::Begin(std::vector<int> selection, bool offersFeatured) {
  optionsSelectedList = std::move(selection);
  albumsWithCards = FilterHelper::AlbumsWithCards();
  if (offersFeatured) featured = FilterHelper::FeaturedCollections();
  for (int position = 0; position < static_cast<int>(albumsWithCards.size()); ++position) {
    const RWCollection& album = *albumsWithCards[static_cast<size_t>(position)];
    Object& button = Templates::Create("Filtering/AlbumButton", *albums);
    button.Get<Image>()->SetSprite("Filtering/" + album.code);
    button.Find("label")->Get<Text>()->SetText(album.name);
    button.Get<Button>()->clicked.Add(this, [this, position] { FilterOptionButtonPressed(position); });
  }
  leagueButton->object().SetActive(!featured.empty());
  scroller->SetSource(*this);
  scroller->cellViewVisibilityChanged.Add(this, [](CellView& shown) {
    if (shown.active) static_cast<CollectionFilterCell&>(shown).SetCollectionImage();
  });
  Setup();
}

bool AlbumAndCollectionsFilterPopup::IsSelected(int value) const {
  return std::ranges::find(optionsSelectedList, value) != optionsSelectedList.end();
}

// --- Choosing ---

void AlbumAndCollectionsFilterPopup::FilterOptionButtonPressed(int option) {
  // Other albums offer other collections.
  std::erase_if(optionsSelectedList, [](int value) { return value > FilterHelper::featuredMarker; });
  if (std::erase(optionsSelectedList, option) == 0) optionsSelectedList.push_back(option);
  Setup();
}

void AlbumAndCollectionsFilterPopup::CollectionCellPressed(int id) {
  if (std::erase(optionsSelectedList, id) == 0) optionsSelectedList.push_back(id);
  ShowSelection();
}

void AlbumAndCollectionsFilterPopup::ResetButtonPressed() {
  optionsSelectedList.clear();
  searchBar->Clear();
  Setup();
}

void AlbumAndCollectionsFilterPopup::DoneButtonPressed() {
  if (filterController) filterController->Choose(optionsSelectedList);
  Close();
}

// --- Showing ---

void AlbumAndCollectionsFilterPopup::Setup() {
  ShowSelection();
  ShowCollections();
}

void AlbumAndCollectionsFilterPopup::ShowSelection() {
  for (size_t i = 0; i < albumsWithCards.size(); ++i) {
    const bool selected = IsSelected(static_cast<int>(i));
    albums->Child(i).Find("SelectedCircle")->Get<Image>()->SetSprite(CircleFor(selected));
    albums->Child(i).Find("SelectedBorder")->SetActive(selected);
  }
  const bool league = IsSelected(FilterHelper::featuredMarker);
  ShowOptionState(leagueButton->object(), league, CircleFor(league));
  resetButton->object().SetActive(!optionsSelectedList.empty());
  scroller->RefreshActiveCellViews();
}

void AlbumAndCollectionsFilterPopup::ShowCollection(int id) const {
  const auto place = std::ranges::find(displayCollectionsList, id, &RWCollection::id);
  if (place == displayCollectionsList.end()) return;
  const auto index = static_cast<int>(place - displayCollectionsList.begin());
  scroller->JumpToDataIndex(index, {.scrollerOffset = 0.25f, .cellOffset = 0.75f});
}

bool AlbumAndCollectionsFilterPopup::Offers(const RWCollection& collection) const {
  bool anyAlbum = false, itsAlbum = false;
  std::string albumCode;
  for (size_t i = 0; i < albumsWithCards.size(); ++i) {
    const RWCollection& album = *albumsWithCards[i];
    const bool selected = IsSelected(static_cast<int>(i));
    anyAlbum |= selected;
    itsAlbum |= selected && album.id == collection.parent;
    if (album.id == collection.parent) albumCode = album.code;
  }
  if (anyAlbum && !itsAlbum) return false;
  const auto features = [&](const std::string& code) {
    return std::ranges::find(featured, code) != featured.end();
  };
  return !IsSelected(FilterHelper::featuredMarker) || features(collection.code) || features(albumCode);
}

void AlbumAndCollectionsFilterPopup::ShowCollections() {
  const std::string search = SearchKey(Trimmed(searchBar->GetText()));
  displayCollectionsList = DatabaseManager::GetCollectionsWithCards();
  std::erase_if(displayCollectionsList, [&](const auto& collection) {
    return !Offers(*collection) || SearchKey(collection->name).find(search) == std::string::npos;
  });
  std::ranges::stable_sort(displayCollectionsList, [](const auto& a, const auto& b) {
    return CompareInLanguage(a->name, b->name) < 0;
  });
  emptyState->SetActive(displayCollectionsList.empty());
  scroller->ReloadData();
}

int AlbumAndCollectionsFilterPopup::GetNumberOfCells(ListView&) {
  return static_cast<int>(displayCollectionsList.size());
}

CellView* AlbumAndCollectionsFilterPopup::GetCellView(ListView& list, int dataIndex, int) {
  auto& view = list.TakeCell<CollectionFilterCell>("Filtering/CollectionFilterCell");
  view.SetData(*this, displayCollectionsList[static_cast<size_t>(dataIndex)]);
  return &view;
}

// --- Cells ---

void CollectionFilterCell::Bind(Binder& bind) {
  bind("collectionImage", collectionImage);
  bind.Action("CollectionButtonPressed", &CollectionFilterCell::CollectionButtonPressed);
}

void CollectionFilterCell::SetData(AlbumAndCollectionsFilterPopup& popup, const Shared<RWCollection>& shown) {
  albumAndCollectionsFilterPopup = popup;
  collection = shown;
  object().Find("label")->Get<Text>()->SetText(collection->name);
  RefreshCellView();
}

void CollectionFilterCell::RefreshCellView() {
  const bool selected =
      albumAndCollectionsFilterPopup && albumAndCollectionsFilterPopup->IsSelected(collection->id);
  ShowOptionState(object(), selected, CircleFor(selected));
}

void CollectionFilterCell::SetCollectionImage() {
  ImageManager::LoadImageForKey(collection->GetAsset("team_logo") + "_r", collectionImage->Get<Image>());
}

void CollectionFilterCell::CollectionButtonPressed() {
  if (albumAndCollectionsFilterPopup) albumAndCollectionsFilterPopup->CollectionCellPressed(collection->id);
}
