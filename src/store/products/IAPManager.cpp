#include "store/products/IAPManager.h"

#include <cmath>

#include "account/CreateAccountPopup.h"
#include "account/Currency.h"
#include "account/CustomerManager.h"
#include "account/PrefsHelper.h"
#include "app/AnalyticsManager.h"
#include "app/AppStaticData.h"
#include "app/LocalisationManager.h"
#include "app/Localised.h"
#include "app/Numbers.h"
#include "app/RemoteConfigVariablesManager.h"
#include "cards/db/CatalogueRequests.h"
#include "engine/data/Files.h"
#include "engine/data/Unicode.h"
#include "engine/ui/SceneChange.h"
#include "progression/tasks/TasksManager.h"
#include "services/PlatformStore.h"
#include "services/Services.h"
#include "store/packs/OpenPackData.h"
#include "store/shop/ProductTexts.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/overlay/LoadingView.h"
#include "ui/overlay/NotificationController.h"
#include "ui/popups/BasicPopupController.h"

namespace {

// Of a refused purchase: what the player saw is no longer true.
constexpr int priceChanged = 410, noLongerSold = 411;

std::string Money(double euros) { return Localised::Of("{0} €", Numbers::Decimal(euros, 2)); }

void TellShop(const RWPurchase& purchase) {
  if (Customer* player = Customer::Instance()) player->Get<IAPManager>().Bought(purchase);
}

// What a guest has bought is lost with the device.
struct RegistrationOffer {
  bool waits = false, wasMade = false;  // in this session
};

bool MayBeInterrupted() {
  World& world = World::Current();
  return !AppStaticData::Get().activePopup && !world.Get<SceneChange>().Covers() &&
         !IsOneOf(world.scenes.Active(), "OpenPack", "GameSearchScene", "GameScene");
}

// Once the player is through with buying: coins may have been bought on the way to a pack.
Routine OfferRegistration(Ref<Customer> player) {
  constexpr double timeToSeeIt = 2.5;  // what was bought flies to the balances
  do {
    co_await Until([player] { return !player || MayBeInterrupted(); });
    co_await Seconds(timeToSeeIt);
  } while (player && !MayBeInterrupted());
  if (!player) co_return;
  player->Get<RegistrationOffer>().waits = false;
  if (CustomerManager::Instance()->IsGuest()) CreateAccountPopup::Open({}, "Register to secure your account");
}

// The platform's store takes the money here.
Answer<bool> AskToPay(const RWProduct& product) {
  return BasicPopupController::Ask(
      product.title, Localised::Of("This is a test purchase. It costs nothing, and no money is taken."),
      Localised::Of("Buy for {0}", PriceTexts::Of(product)));
}

}  // namespace

void PurchaseIntentRequest::Succeeded() {
  if (answer.needsConfirm) return;
  AnalyticsManager::VirtualProductPurchased(product.title, product.code, product.currencyDescription,
                                            product.currentPrice);
  TellShop(answer);
}
void ConfirmPurchaseRequest::Succeeded() { TellShop(answer); }

// --- The catalogue ---

IAPManager::IAPManager(const Customer& player) : paid(player, "_paid_purchases") {
  LocalisationManager::Get().languageChanged.Add(this, [this] {
    if (!products.empty()) RefreshStoreData();  // with their names in it
  });
}

Answer<bool> IAPManager::RefreshStoreData() {
  const Answer<bool> done;
  Send<ShopRequestManager>().Then(this, [this, done](const auto& request) {
    if (request->succeeded) Take(request->answer);
    done(request->succeeded);
  });
  return done;
}

void IAPManager::Take(const std::vector<RWProduct>& newest) {
  products = newest;
  owned.clear();
  TakeOutOwned(&RWProduct::soldOut);
  std::ranges::stable_sort(products, {}, &RWProduct::order);
  changed();
}

bool IAPManager::TakeOutOwned(const std::function<bool(const RWProduct&)>& isOwned) {
  return std::erase_if(products, [&](const RWProduct& product) {
    const bool isGone = product.oneOff && isOwned(product);
    if (isGone) owned.push_back(product.code);
    return isGone;
  });
}

void IAPManager::FollowOffers(Component& screen) {
  screen.Every(10, [shop = Ref(*this)] {
    if (shop && std::ranges::any_of(shop->ProductsForStore(), &RWProduct::HasEnded)) shop->RefreshStoreData();
  });
}

std::vector<RWProduct> IAPManager::ProductsForStore() const {
  std::vector<RWProduct> shown = products;
  std::erase_if(shown, [](const RWProduct& product) {
    return product.hidden || !product.assets.contains("store_image");
  });
  return shown;
}

std::vector<RWProduct> IAPManager::ProductsOfCategory(const std::string& category) const {
  std::vector<RWProduct> found = products;
  std::erase_if(found, [name = ToUpper(category)](const RWProduct& product) {
    return ToUpper(product.categoryV2) != name;
  });
  return found;
}

std::vector<RWProduct> IAPManager::ProductsGiving(const std::string& currencyId) const {
  return ProductsOfCategory(RemoteConfigVariablesManager::GetStringVariable(
      currencyId == Currency::coins ? "commonCurrencyName" : "premiumCurrencyName"));
}

const RWProduct* IAPManager::GetProductForCode(const std::string& code) const {
  const auto product = std::ranges::find(products, code, &RWProduct::code);
  return product == products.end() ? nullptr : &*product;
}

Answer<IAPManager::Offer> IAPManager::GetProductForCodeAsync(const std::string& code) {
  const Answer<Offer> found;
  const auto onOffer = [this, code] {
    const RWProduct* product = GetProductForCode(code);
    return product && !product->HasEnded() ? std::optional(*product) : std::nullopt;
  };
  if (const auto known = onOffer()) {
    found({known, {}});
  } else {
    RefreshStoreData().Then(this, [this, found, onOffer, code](bool isAnswered) {
      const bool isOwned = std::ranges::find(owned, code) != owned.end();
      const char* whyNone = isOwned ? "You have this already." : "This offer is over.";
      const auto product = onOffer();
      found({product, product || !isAnswered ? "" : Localised::Of(whyNone)});
    });
  }
  return found;
}

// --- Buying ---

Answer<std::optional<RWPurchase>> IAPManager::PurchaseProduct(const RWProduct& product) {
  const Done done;
  // The overlay stays whatever screen the player goes to.
  CanvasOverlay::Instance()->StartRoutine(Buy(this, product, done));
  return done;
}

Routine IAPManager::Buy(Ref<IAPManager> self, RWProduct product, Done done) {
  std::string payment = self->OpenPaymentFor(product);  // it comes first: nobody pays twice for one
  if (payment.empty()) {
    std::optional<LoadingView> loading(std::in_place);
    const auto intent = co_await Send<PurchaseIntentRequest>(product);
    loading.reset();
    if (self && (intent->error.code == priceChanged || intent->error.code == noLongerSold))
      self->RefreshStoreData();
    if (!intent->succeeded) co_return done({});
    if (!intent->answer.needsConfirm) co_return done(intent->answer);
    if (!HasRoom(Services::Current().data)) {  // what is paid couldn't be kept until it is given
      CanvasOverlay::ShowErrorMessage(
          Localised::Of("This device has no room left. Make some, and try again."));
      co_return done({});
    }
    const bool agreed = co_await AskToPay(product);
    if (!agreed || !self) co_return done({});
    payment = intent->answer.purchaseId;
    self->paid.Keep(payment, ToJson(product));
  }
  co_await Receive(self, product, payment, done);
}

Routine IAPManager::Receive(Ref<IAPManager> self, RWProduct product, std::string purchaseId, Done done) {
  std::optional<LoadingView> loading(std::in_place);
  const auto confirmed = Send<ConfirmPurchaseRequest>(purchaseId);
  co_await loading->For(confirmed);
  loading.reset();
  if (!self) co_return done({});
  if (!confirmed.Ready()) {
    self->ReceiveLater(purchaseId, confirmed);
    BasicPopupController::Tell(
        product.title, Localised::Of("You have paid for this. It will be yours once there is a connection."));
    co_return done({});
  }
  if (confirmed.Value()->HasAnswer()) self->paid.Forget(purchaseId);
  done(confirmed.Value()->succeeded ? std::optional(confirmed.Value()->answer) : std::nullopt);
}

std::string IAPManager::OpenPaymentFor(const RWProduct& product) const {
  for (const auto& [purchaseId, kept] : paid.All())
    if (ValueOr(kept, "storeId", "") == product.storeId) return purchaseId;
  return "";
}

void IAPManager::SendKept() {
  const auto open = paid.All();
  for (const auto& [purchaseId, kept] : open)
    ReceiveLater(purchaseId, Send<ConfirmPurchaseRequest>(purchaseId));
}

// The player may be on any screen by then. Packs wait at home.
void IAPManager::ReceiveLater(const std::string& purchaseId, const Sent<ConfirmPurchaseRequest>& confirmed) {
  confirmed.Then(this, [this, purchaseId](const auto& request) {
    const Json* kept = paid.All().Find(purchaseId);
    if (!kept || !request->HasAnswer()) return;
    const RWProduct product = kept->is_object() ? FromJson<RWProduct>(*kept) : RWProduct();
    paid.Forget(purchaseId);
    if (!request->succeeded) return;
    auto& banner =
        CanvasOverlay::Instance()->Notify<NotificationController>("Notifications/GenericNotification");
    banner.SetText(product.title, true);
    banner.SetText(Localised::Of("Your purchase has arrived."), false);
    CreateAccountWarning(product);
  });
}

void IAPManager::Bought(const RWPurchase& purchase) {
  bought(purchase);
  Customer::Instance()->UpdateBalances(purchase.balances);  // at once: the player may go on buying
  CustomerManager::Instance()->UpdateCustomerCurrency();    // that answer may be an old one, sent again
  if (!purchase.products.nonconsumable.empty()) Send<NonConOwnedRequest>();
  if (!purchase.products.packs.empty()) {
    if (!PrefsHelper::CheckTutorial("buy_pack")) PrefsHelper::SetGetStartedTaskComplete("buy_pack");
    TasksManager::Report(TasksManager::BUY_PACK);
    TasksManager::Report(TasksManager::OPEN_PACK);
  }
  if (TakeOutOwned([&](const RWProduct& product) { return product.storeId == purchase.productId; }))
    changed();
}

bool IAPManager::HandlePurchase(const RWPurchase& purchase, const RWProduct& product) {
  std::vector<OpenPackData::Pack> packs;
  for (const RWPurchasePack& pack : purchase.products.packs)
    for (const int64_t id : pack.ids) packs.push_back({.packModelID = pack.mid, .id = std::to_string(id)});
  if (packs.empty()) {
    std::vector<OpenPackCardModel> gained;
    for (const RWPurchaseCurrency& currency : purchase.products.currency)
      gained.push_back({.curid = currency.id, .qty = std::to_string(currency.qty)});
    OpenPackData bought;
    bought.product = product;
    bought.SendCurrencyEvent(gained);
    if (!purchase.products.nonconsumable.empty()) {
      std::string text = Localised::Of("All of it is yours now, and ready to be used.") + "\n";
      for (const auto& [place, things] : ProductTexts::CosmeticsOf(product))
        text += "\n" + Localised::Of("{0}: {1}", place, things);
      BasicPopupController::Tell(product.title, text);
    }
    CreateAccountWarning(product);
    return false;
  }
  OpenPackData::Get().product = product;
  OpenPackData::Open(std::move(packs));
  return true;
}

void IAPManager::CreateAccountWarning(const RWProduct& product) {
  Customer* player = Customer::Instance();
  if (!CustomerManager::Instance()->IsGuest()) return;
  auto& offer = player->Get<RegistrationOffer>();
  const bool isNews = !std::exchange(offer.wasMade, true) || product.ForMoney();
  if (isNews && !std::exchange(offer.waits, true))
    CanvasOverlay::Instance()->StartRoutine(OfferRegistration(player));
}

// --- Prices ---

std::string PriceTexts::Of(const RWProduct& product) {
  if (product.ForMoney()) return Money(PlatformStore::Current().PriceOf(product.iTunesProductId));
  return product.currentPrice == 0 ? Localised::Of("FREE") : Numbers::Grouped(product.currentPrice);
}

std::string PriceTexts::FullOf(const RWProduct& product) {
  if (DiscountOf(product) == 0) return "";
  if (!product.ForMoney()) return Numbers::Grouped(product.fullPrice);
  return Money(PlatformStore::Current().PriceOf(product.storeItcProductIdFull));
}

int PriceTexts::DiscountOf(const RWProduct& product) {
  if (!RemoteConfigVariablesManager::GetBoolVariable("displayStrikethroughPrice")) return 0;
  const PlatformStore& store = PlatformStore::Current();
  const double full = product.ForMoney() ? store.PriceOf(product.storeItcProductIdFull)
                                         : static_cast<double>(product.fullPrice),
               now = product.ForMoney() ? store.PriceOf(product.iTunesProductId)
                                        : static_cast<double>(product.currentPrice);
  if (full <= now || now <= 0) return 0;
  const double part = (full - now) / full;
  return product.ForMoney() ? 10 * static_cast<int>(std::nearbyint(part * 10))
                            : static_cast<int>(std::lround(part * 100));
}
