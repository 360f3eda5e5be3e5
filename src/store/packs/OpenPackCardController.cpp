#include "store/packs/OpenPackCardController.h"

#include "app/Localised.h"
#include "cards/lists/CardCellView.h"
#include "cards/views/CardManagerView.h"
#include "cards/views/CardViewer.h"
#include "cards/views/CurrencyCardCellView.h"
#include "cards/views/RarityEffectController.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "store/packs/OpenPackData.h"
#include "store/packs/UnopenedPacks.h"
#include "store/products/IAPManager.h"
#include "store/shop/LoadBuyProductView.h"

namespace {
Registered<OpenPackCardController> registered;
constexpr float roomForGlow = 60;  // at the sides
}  // namespace

void OpenPackCardController::Bind(Binder& bind) {
  CardCollectionViewController::Bind(bind);
  bind("continueButton", continueButton)("nextPack", nextPack)("openNextLabel", openNextLabel);
  bind("buyAgainButton", buyAgainButton)("buyAgainIcon", buyAgainIcon)("buyAgainCostLabel",
                                                                       buyAgainCostLabel);
  bind.Action("ContinueButtonPressed", [](Object&) { OpenPackData::Close(); });
  bind.Action("OpenNextPackButtonPressed", [](Object&) { OpenPackData::OpenNext(); });
  bind.Action("BuyAgainButtonPressed", [this](Object&) {
    const auto& shop = Customer::Instance()->Get<IAPManager>();
    if (const RWProduct* product = shop.GetProductForCode(OpenPackData::Get().product->code))
      StartRoutine(BuyAgain(*product));
  });
}

void OpenPackCardController::SetCardModels(const std::vector<CardModel>& cards,
                                           const std::vector<OpenPackCardModel>& currencies) {
  cardModels = CardList(cards.begin(), cards.end());
  for (size_t i = 0; i < currencies.size(); ++i) {
    if (i % itemsInRow == 0) dataList.emplace_back(std::vector<TQCurrencyCardOld>());
    std::get<0>(dataList.back()).push_back({currencies[i].curid, currencies[i].qty});
  }
  for (size_t i = 0; i < cards.size(); ++i) {
    if (i % itemsInRow == 0) dataList.emplace_back(CardList());
    std::get<1>(dataList.back()).push_back(cards[i]);
  }
  ChooseButtons();
  object().SetActive(true);
}

void OpenPackCardController::ChooseButtons() {
  Customer* player = Customer::Instance();
  player->Get<UnopenedPacks>().changed.Add(this, &OpenPackCardController::ShowNext);
  if (OpenPackData::Get().product)
    player->Get<IAPManager>().changed.Add(this, &OpenPackCardController::ShowBuyAgain);
  ShowNext();
}

void OpenPackCardController::ShowNext() {
  const size_t left = OpenPackData::Get().waiting.size();
  continueButton->SetActive(left == 0);
  nextPack->SetActive(left > 0);
  openNextLabel->SetText(Localised::Of("OPEN NEXT ([NUMBER])", left));
  ShowBuyAgain();
}

void OpenPackCardController::Setup() {
  scroller->SetSidePadding(roomForGlow);
  scroller->cellViewVisibilityChanged.Add(this, &OpenPackCardController::RowShown);
}

void OpenPackCardController::ShowBuyAgain() {
  const auto& bought = OpenPackData::Get().product;
  const auto& shop = Customer::Instance()->Get<IAPManager>();
  const RWProduct* product = bought ? shop.GetProductForCode(bought->code) : nullptr;  // at today's price
  const bool can = product && !product->oneOff && !product->hideBuyAgain && !product->HasEnded() &&
                   OpenPackData::Get().waiting.empty();
  buyAgainButton->object().SetActive(can);
  if (!can) return;
  buyAgainIcon->object().SetActive(!product->ForMoney());
  buyAgainIcon->SetSprite("Currency/" + product->CurrencyId());
  buyAgainCostLabel->SetText(PriceTexts::Of(*product));
}

Routine OpenPackCardController::BuyAgain(RWProduct product) {
  if (!LoadBuyProductView::CheckUserHasEnoughCurrencyForProduct(product)) co_return;
  buyAgainButton->SetInteractable(false);
  const auto purchase = co_await Customer::Instance()->Get<IAPManager>().PurchaseProduct(product);
  buyAgainButton->SetInteractable(true);
  if (purchase) IAPManager::HandlePurchase(*purchase, product);
}

float OpenPackCardController::GetCellViewSize(ListView& list, int) {
  return (list.object().rect.Width() - 2 * roomForGlow) / 2;
}

CellView* OpenPackCardController::GetCellView(ListView& list, int dataIndex, int) {
  const Row& data = dataList[static_cast<size_t>(dataIndex)];
  if (const auto* currencies = std::get_if<0>(&data)) {
    auto& row = list.TakeCell<CurrencyCardCellView>("Cards/CurrencyCardCellView");
    row.SetData(*currencies);
    return &row;
  }
  auto& row = list.TakeCell<CardCellView>("Cards/CardRow");
  row.SetUp(*this, "Cards/CardCell", itemsInRow);
  row.centred = true;
  row.SetData(std::get<1>(data));
  return &row;
}

void OpenPackCardController::RowShown(CellView& cell) {
  if (!cell.active) return;
  if (auto* currencies = dynamic_cast<CurrencyCardCellView*>(&cell)) {
    currencies->StartRoutine(currencies->LoadThemeImage());
    return;
  }
  const bool first = appeared.insert(cell.dataIndex).second;
  int index = 0;
  // The cards come one a frame, and the places after the last stay empty.
  for (CardManagerView* card : cell.object().GetAllInChildren<CardManagerView>()) {
    if (!card->cardModel || !card->object().Parent()->ActiveInHierarchy()) continue;
    const CardRarityTier tier = card->cardModel->rarityTier();
    if (!first) {
      card->RarityEffect().ShowCardRarityGlowEffect(tier);
      continue;
    }
    card->RarityEffect().DoBumpAndAllRarityAnimationAtIndex({.index = index++,
                                                             .rowIndex = cell.dataIndex,
                                                             .acquireType = card->cardModel->acquireType,
                                                             .rarityTier = tier,
                                                             .cardManager = card});
  }
}

void OpenPackCardController::ZoomInOnCardModel(const CardModel& card) {
  CardViewer::Open(cardModels, card).closed.Add(this, [this] { RefreshFromZoomedView(); });
}
