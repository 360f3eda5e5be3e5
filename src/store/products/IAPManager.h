#pragma once
#include "account/Customer.h"
#include "account/Unsent.h"
#include "engine/core/Answer.h"
#include "store/products/ProductRequests.h"

// What is sold to the signed-in player, and the one place where it is bought:
//
//   auto& shop = Customer::Instance()->Get<IAPManager>();
//   if (const auto purchase = co_await shop.PurchaseProduct(product)) shop.HandlePurchase(*purchase,
//   product);
//
// Whatever becomes of the answer, nothing is paid twice, and what was paid for is the player's.
class IAPManager : public Referable {
 public:
  explicit IAPManager(const Customer& player);

  std::vector<RWProduct> products;  // all that are known
  Event<> changed;                  // of the products
  Event<const RWPurchase&> bought;  // before the balances follow

  Answer<bool> RefreshStoreData();
  void Take(const std::vector<RWProduct>& newest);  // for a list that asks for them itself
  // After an offer that has ended comes the next one, for as long as the screen is there.
  void FollowOffers(Component& screen);
  std::vector<RWProduct> ProductsForStore() const;                               // what the shop shows
  std::vector<RWProduct> ProductsOfCategory(const std::string& category) const;  // in their order
  std::vector<RWProduct> ProductsGiving(const std::string& currencyId) const;    // coins or gems, the same
  const RWProduct* GetProductForCode(const std::string& code) const;
  struct Offer {
    std::optional<RWProduct> product;
    std::string whyNone;  // for the player; empty when the backend hasn't answered, which was told
  };
  // One that is on offer: unless it is known, the newest products are asked for it.
  Answer<Offer> GetProductForCodeAsync(const std::string& code);

  // Only for who can pay. Empty when nothing was bought; the player knows why.
  Answer<std::optional<RWPurchase>> PurchaseProduct(const RWProduct& product);
  // Opens the packs. False when there is none, and the player stays on this screen.
  static bool HandlePurchase(const RWPurchase& purchase, const RWProduct& product);
  // A guest is asked to register: each time that money was paid, and once a session after coins and
  // the like that cost none.
  static void CreateAccountWarning(const RWProduct& product);

  void SendKept();                          // what was paid before the game ended, and not yet given
  void Bought(const RWPurchase& purchase);  // for the requests

 private:
  using Done = Answer<std::optional<RWPurchase>>;
  std::vector<std::string> owned;  // codes of the one-offs that the player has
  bool TakeOutOwned(const std::function<bool(const RWProduct&)>& isOwned);
  Unsent paid;  // to the platform's store, and not yet given: products by purchase
  std::string OpenPaymentFor(const RWProduct& product) const;  // empty when there is none
  static Routine Buy(Ref<IAPManager> self, RWProduct product, Done done);
  static Routine Receive(Ref<IAPManager> self, RWProduct product, std::string purchaseId, Done done);
  void ReceiveLater(const std::string& purchaseId, const Sent<ConfirmPurchaseRequest>& confirmed);
};

// As the player reads them.
struct PriceTexts {
  static std::string Of(const RWProduct& product);      // "1,200", "4.99 €" or "Free"
  static std::string FullOf(const RWProduct& product);  // without the discount; empty when there is none
  static int DiscountOf(const RWProduct& product);      // in percent; of money to the nearest ten
};
