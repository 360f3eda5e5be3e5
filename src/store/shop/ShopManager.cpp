#include "store/shop/ShopManager.h"

#include <set>

#include "account/Currency.h"
#include "account/Customer.h"
#include "app/AnalyticsManager.h"
#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "store/banners/BannerItems.h"
#include "store/products/IAPManager.h"
#include "store/products/ProductRequests.h"
#include "store/rewards/RewardChannels.h"
#include "store/shop/CurrencyTooltip.h"
#include "store/shop/LoadBuyProductView.h"
#include "store/shop/ShopCellView.h"
#include "store/shop/ThemesInfoPopup.h"
#include "ui/effects/CollectingEffectController.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/widgets/EmptyStateHelper.h"

namespace {

Registered<ShopManager> registered;

// What the tabs lead to; the first one is the top of the list.
constexpr const char* tabs[] = {"", "PACKS", "GEMS", "THEMES"};
constexpr int packsTab = 1, themesTab = 3;
constexpr float offerHeight = 435;

}  // namespace

void ShopManager::Open(const std::string& category) {
  if (Customer* player = Customer::Instance()) player->Get<Visit>().category = category;
  World::Current().scenes.Load("ShopScene");
}

void ShopManager::Bind(Binder& bind) {
  bind("scroller", scroller)("waiting", waiting)("emptyState", emptyState)("bottomTabBar", tabBar);
  bind("coinsEffect", coinsEffect)("gemsEffect", gemsEffect)("interstitialBanner", interstitialBanner);
  bind.Action("CoinsPressed", [](Object&) { CurrencyTooltip::Open(Currency::coins); });
  bind.Action("GemsPressed", [](Object&) { CurrencyTooltip::Open(Currency::gems); });
}

void ShopManager::Start() {
  Customer* player = Customer::Instance();
  AnalyticsManager::SendGenericAnalyticsEvent("shop_visited");
  scroller->SetSource(*this);
  scroller->listScrolled.Add(this, [this](float) { FollowScrolling(); });
  player->Get<BannerItems>().changed.Add(this, &ShopManager::SortShopData);  // also when the products do
  auto& rewards = player->Get<RewardChannels>();
  rewards.updated.Add(this, &ShopManager::SortShopData);
  rewards.Load();
  player->Get<IAPManager>().bought.Add(this, &ShopManager::Collect);
  interstitialBanner->SetActive(player->EligibleForInterstitials());
  coinsEffect->source = gemsEffect->source = &scroller->object();
  StartRoutine(BeginShopSetup());
  player->Get<IAPManager>().FollowOffers(*this);
}

Routine ShopManager::BeginShopSetup() {
  waiting->SetActive(true);
  emptyState->HideEmptyState();
  const auto products = Customer::Instance()->Get<IAPManager>().RefreshStoreData();
  const auto categories = co_await Send<ShopOrderRequest>();
  co_await products;
  if (categories->succeeded) shopCategoriesList = categories->answer;
  std::ranges::stable_sort(shopCategoriesList, {}, &ShopCategory::order);
  waiting->SetActive(false);
  SortShopData();
  const Visit visit = std::exchange(Customer::Instance()->Get<Visit>(), {});
  if (!visit.category.empty()) {
    ScrollTo(visit.category, 0);
  } else if (visit.position > 0) {
    scroller->SetListPosition(visit.position);
  }
}

void ShopManager::SortShopData() {
  if (waiting->ActiveSelf()) return;
  const auto& shop = Customer::Instance()->Get<IAPManager>();
  dataList.clear();
  if (Customer::Instance()->Get<RewardChannels>().daily) dataList.push_back({.dailyReward = true});
  if (!Customer::Instance()->Get<BannerItems>().Live(true).empty()) dataList.emplace_back();
  for (const ShopCategory& category : shopCategoriesList) {
    if (category.name.empty() || IndexOf(category.code) >= 0) continue;
    const auto perRow = static_cast<size_t>(std::clamp(category.cell_size, 1, 3));
    size_t place = 0;
    for (const RWProduct& product : shop.ProductsForStore()) {
      if (ToUpper(product.categoryV2) != category.code || product.HasEnded()) continue;
      if (place == 0) dataList.push_back({.category = &category});
      if (place++ % perRow == 0) dataList.push_back({.category = &category});
      dataList.back().products.push_back(product);
    }
  }
  const bool sells = std::ranges::any_of(dataList, &Row::category);
  emptyState->HideEmptyState();
  if (!sells) {
    dataList.clear();
    emptyState->ShowEmptyState(EmptyStateEnum::NOT_LOADED);
    emptyState->OfferWayOn("Try again", [this] { StartRoutine(BeginShopSetup()); });
  }
  tabBar->ShowTab(themesTab, IndexOf(tabs[themesTab]) >= 0);
  scroller->ReloadData(true);
}

void ShopManager::Collect(const RWPurchase& purchase) {
  // Whoever has bought a theme may want another one.
  const bool isTheme = RWProduct{.code = purchase.productId}.IsTheme();
  if (!purchase.products.packs.empty()) {  // the screen of the packs shows them
    auto& next = Customer::Instance()->Get<Visit>();
    isTheme ? void(next.category = tabs[themesTab]) : void(next.position = scroller->ListPosition());
    return;
  }
  if (isTheme) After(0.1, [this] { ScrollTo(tabs[themesTab], 0.5); });  // in the list without it
  constexpr int most = 16;
  for (const RWPurchaseCurrency& currency : purchase.products.currency) {
    if (currency.id == Currency::coins) coinsEffect->CollectItem(std::min(currency.qty, most), true, 0.3);
    if (currency.id == Currency::gems) gemsEffect->CollectItem(std::min(currency.qty, most), true, 0.3);
  }
}

int ShopManager::IndexOf(const std::string& category) const {
  const auto row = std::ranges::find_if(
      dataList, [&](const Row& row) { return row.category && row.category->code == category; });
  return row == dataList.end() ? -1 : static_cast<int>(row - dataList.begin());
}

std::string ShopManager::CardsInPacks() const {
  std::set<int> numbers;
  for (const Row& row : dataList)
    if (row.category && row.category->code == tabs[packsTab])
      for (const RWProduct& product : row.products) numbers.insert(product.contents.cards);
  const int least = *numbers.begin(), most = *numbers.rbegin();
  return least == most ? Localised::Of("{0} cards each", least)
                       : Localised::Of("{0} to {1} cards each", least, most);
}

float ShopManager::GetCellViewSize(ListView&, int dataIndex) {
  const Row& row = dataList[static_cast<size_t>(dataIndex)];
  if (!row.category) return row.dailyReward ? 176 : 196;
  if (row.products.empty()) return 80;
  const int perRow = std::clamp(row.category->cell_size, 1, 3);
  if (perRow == 1 && AppStaticData::Get().useOtherSpecialShopCell()) return offerHeight + 90;
  constexpr float heights[] = {offerHeight, 588, 500};
  return heights[perRow - 1];
}

CellView* ShopManager::GetCellView(ListView& list, int dataIndex, int) {
  const Row& row = dataList[static_cast<size_t>(dataIndex)];
  if (row.dailyReward) {
    auto& cell = list.TakeCell<ShopDailyRewardCell>("Shop/ShopDailyReward");
    cell.RefreshCellView();
    return &cell;
  }
  if (!row.category) return &list.TakeCell<ShopBannerCellController>("Shop/ShopBanners");
  if (row.products.empty()) {
    auto& header = list.TakeCell<ShopHeaderCellViewV2>("Shop/ShopHeader");
    const RWProduct& first = dataList[static_cast<size_t>(dataIndex) + 1].products.front();
    header.SetupHeaderCell(*row.category, row.category->code == tabs[packsTab] ? CardsInPacks() : "",
                           first.IsTheme());
    header.infoPressed.RemoveOwner(this);
    header.infoPressed.Add(this, &ThemesInfoPopup::Open);
    return &header;
  }
  const int perRow = std::clamp(row.category->cell_size, 1, 3);
  auto& cells = list.TakeCell<ShopCellView>(perRow == 1 ? "Shop/ShopOfferRow" : "Shop/ShopRow");
  cells.SetData(row.products, perRow);
  cells.pressed.RemoveOwner(this);
  cells.pressed.Add(
      this, [](const RWProduct& product) { LoadBuyProductView::ShowViewWithProduct(product, "shop"); });
  return &cells;
}

// --- Tabs ---

void ShopManager::BottomTabBarButtonPressed(int tab) {
  if (waiting->ActiveSelf()) Customer::Instance()->Get<Visit>() = {.category = tabs[tab]};  // once it's there
  ScrollTo(tabs[tab], 0.5);
}

void ShopManager::ScrollTo(const std::string& category, double seconds) {
  if (!category.empty() && IndexOf(category) < 0) return;
  scroller->JumpToDataIndex(category.empty() ? 0 : IndexOf(category),
                            {.countSpacing = true, .seconds = seconds, .easing = Easing::InOutSine});
}

void ShopManager::FollowScrolling() {
  const float end = scroller->ListPosition() + scroller->object().rect.Height();
  const int top = end >= scroller->ListLength() - 1 ? scroller->LastDataIndex() : scroller->DataIndexAt(0.3f);
  if (top < 0) return;
  int shown = 0;
  for (int tab = 1; tab < static_cast<int>(std::size(tabs)); ++tab)
    if (const int start = IndexOf(tabs[tab]); start >= 0 && start <= top) shown = tab;
  if (tabBar->SelectedIndex() != shown) tabBar->SelectTabUpdateUI(shown + 1);
}
