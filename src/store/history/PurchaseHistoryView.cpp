#include "store/history/PurchaseHistoryView.h"

#include <fmt/chrono.h>

#include "app/Numbers.h"
#include "cards/views/CardManagerView.h"
#include "cards/views/CardViewer.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "store/shop/ProductImage.h"
#include "ui/lists/LoadedList.h"

namespace {

Registered<PurchaseHistoryView> registered;
Registered<PurchaseHistoryHeaderCellView> header;
Registered<PurchaseCardsRow> cardsRow;
Registered<PurchaseCurrencyRow> currencyRow;

constexpr size_t cardsInRow = 5, currenciesInRow = 3;

std::string DateText(int64_t epochSeconds) {
  return fmt::format("{}, {:%H:%M}", Numbers::Date(epochSeconds),
                     fmt::localtime(static_cast<std::time_t>(epochSeconds)));
}

// So many in a row, in their order.
template <class Row, class List>
void AddRows(std::vector<Row>& rows, const List& all, size_t inRow) {
  for (size_t start = 0; start < all.size(); start += inRow)
    rows.emplace_back(List(all.begin() + static_cast<ptrdiff_t>(start),
                           all.begin() + static_cast<ptrdiff_t>(std::min(start + inRow, all.size()))));
}

}  // namespace

PurchaseHistoryObject::PurchaseHistoryObject(const Json& entry) {
  const auto read = [&](size_t place, auto& value) {
    if (entry.is_array() && place < entry.size()) Populate(value, entry[place]);
  };
  read(0, timestamp);
  read(1, packName);
  read(2, cardsFullDetailList);
  read(3, codes);
  read(4, currency);
  read(5, picture);
}

void PurchaseHistoryView::Bind(Binder& bind) { bind("list", list); }

void PurchaseHistoryView::Load() {
  list->SetSource(*this);
  list->whenEmpty.state = EmptyStateEnum::PURCHASES;
  list->Load<PurchaseHistoryRequest>([this](const auto& purchases) { Take(purchases); });
}

void PurchaseHistoryView::Take(const std::vector<Json>& purchases) {
  rows.clear();
  for (const Json& entry : purchases) {
    const PurchaseHistoryObject purchase(entry);
    rows.emplace_back(purchase);
    CardList cards;  // the same one may have come twice
    for (const std::string& code : purchase.codes)
      if (const CardModel card = DatabaseManager::GetCardModelWithCode(code)) cards.push_back(card);
    AddRows(rows, cards, cardsInRow);
    AddRows(rows, Currencies(purchase.currency.begin(), purchase.currency.end()), currenciesInRow);
  }
}

float PurchaseHistoryView::GetCellViewSize(ListView&, int dataIndex) {
  constexpr float heights[] = {186, 284, 120};
  return heights[rows[static_cast<size_t>(dataIndex)].index()];
}

CellView* PurchaseHistoryView::GetCellView(ListView& list, int dataIndex, int) {
  const auto fill = [&]<class Cell>(Cell& cell, const auto& data) -> CellView* {
    cell.SetData(data);
    return &cell;
  };
  const Row& row = rows[static_cast<size_t>(dataIndex)];
  if (const auto* purchase = std::get_if<PurchaseHistoryObject>(&row))
    return fill(list.TakeCell<PurchaseHistoryHeaderCellView>("Settings/PurchaseHeader"), *purchase);
  if (const auto* cards = std::get_if<CardList>(&row))
    return fill(list.TakeCell<PurchaseCardsRow>("Settings/PurchaseCards"), *cards);
  return fill(list.TakeCell<PurchaseCurrencyRow>("Settings/PurchaseCurrencies"), std::get<Currencies>(row));
}

void PurchaseHistoryHeaderCellView::Bind(Binder& bind) {
  bind("packImage", packImage)("packNameLabel", packNameLabel)("dateLabel", dateLabel);
}

void PurchaseHistoryHeaderCellView::SetData(const PurchaseHistoryObject& purchase) {
  StoreImage::Show(*packImage, purchase.picture);
  packNameLabel->SetText(purchase.packName);
  dateLabel->SetText({purchase.timestamp, DateText});
}

void PurchaseCardsRow::Bind(Binder& bind) { bind("cardButton", buttons); }

void PurchaseCardsRow::Awake() {
  for (size_t i = 0; i < buttons.size(); ++i)
    buttons[i]->clicked.Add(this, [this, i] { CardViewer::Open(cards, cards[i]); });
}

void PurchaseCardsRow::SetData(CardList newCards) {
  cards = std::move(newCards);
  for (size_t i = 0; i < buttons.size(); ++i) {
    const bool exists = i < cards.size();
    buttons[i]->object().SetActive(exists);
    auto& view = *buttons[i]->object().GetInChildren<CardManagerView>();
    if (exists && view.cardModel != cards[i]) view.ClearCardModel();  // they come one a frame
  }
  loading.Stop();
  loading = StartRoutine(LoadCards());
}

Routine PurchaseCardsRow::LoadCards() {
  for (size_t i = 0; i < cards.size(); ++i) {
    buttons[i]->object().GetInChildren<CardManagerView>()->LoadCardModel(cards[i]);
    co_await NextFrame();
  }
}

void PurchaseCurrencyRow::Bind(Binder& bind) { bind("amount", cells); }

void PurchaseCurrencyRow::SetData(const std::vector<std::pair<std::string, int64_t>>& amounts) {
  for (size_t i = 0; i < cells.size(); ++i) {
    cells[i]->SetActive(i < amounts.size());
    if (i >= amounts.size()) continue;
    cells[i]->Child("icon")->Get<Image>()->SetSprite("Currency/" + amounts[i].first);
    cells[i]->Child("quantityLabel")->Get<Text>()->SetText(Numbers::Grouped(amounts[i].second));
  }
}
