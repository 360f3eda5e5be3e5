#include "collection/decks/CuratedDecksViewController.h"

#include "app/Localised.h"
#include "collection/decks/DeckSceneMasterController.h"
#include "collection/decks/SharedDeckView.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "ui/images/ImageManager.h"
#include "ui/lists/LoadedList.h"

namespace {
Registered<CuratedDecksViewController> registered;
Registered<CuratedDeckCellView> cell;
}  // namespace

void CuratedDecksViewController::Bind(Binder& bind) { bind("list", list); }

void CuratedDecksViewController::Start() {
  list->SetSource(*this);
  list->scroller->cellViewVisibilityChanged.Add(this, [](CellView& shown) {
    if (shown.active) static_cast<CuratedDeckCellView&>(shown).LoadCover();
  });
  list->whenEmpty = {.state = EmptyStateEnum::DECKS_CURATED};
  list->Load<GetCuratedDecksRequest>([this](const auto& answer) { curatedDecks = answer; });
}

CellView* CuratedDecksViewController::GetCellView(ListView& list, int dataIndex, int) {
  auto& view = list.TakeCell<CuratedDeckCellView>("DeckBuilding/CuratedDeckCell");
  view.SetData(*this, curatedDecks[static_cast<size_t>(dataIndex)]);
  return &view;
}

void CuratedDecksViewController::DeckSelected(const CuratedDeck& deck) {
  const std::string maker =
      fmt::format("{} {}\n{}", Localised::Of("Made by:"), deck.creator, deck.creator_info);
  auto& view = SharedDeckView::Open(object().GetInParent<DeckSceneMasterController>(),
                                    RWDeck::CopyOf(deck.title, deck.card_models));
  view.ShowMaker(maker);
  view.ShowDescription(deck.description);
}

void CuratedDeckCellView::Bind(Binder& bind) {
  bind("coverImage", coverImage)("titleLabel", titleLabel)("creatorLabel", creatorLabel)("newBadge",
                                                                                         newBadge);
  bind.Action("ViewDeckButtonPressed", &CuratedDeckCellView::ViewDeckButtonPressed);
}

void CuratedDeckCellView::SetData(CuratedDecksViewController& list, const CuratedDeck& newDeck) {
  curatedDecksViewController = list;
  deck = newDeck;
  titleLabel->SetText(deck.title);
  creatorLabel->SetText(deck.creator_info);
  constexpr int64_t twoDays = 172'800'000;
  newBadge->SetActive(deck.create_date != 0 && world().clock.UtcNow() - deck.create_date < twoDays);
}

void CuratedDeckCellView::LoadCover() {
  const Json* image = deck.assets.Find("img");
  const std::string key = image && image->is_string() ? image->get<std::string>() : "";
  ImageManager::LoadImageForKey(key + "_r", coverImage);
}

void CuratedDeckCellView::ViewDeckButtonPressed() { curatedDecksViewController->DeckSelected(deck); }
