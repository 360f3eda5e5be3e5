#include "engine/data/Files.h"
#include "engine/data/Records.h"
#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

// What is sold for coins and gems; see content/products.json.
namespace {

struct Product {
  std::string id, title, category;
  std::string currency;  // of the price
  std::string gives;     // one of this currency
  int64_t price = 0;
  template <class V>
  void Members(V&& v) {
    v("id", id);
    v("title", title);
    v("category", category);
    v("currency", currency);
    v("gives", gives);
    v("price", price);
  }
};
using Products = std::vector<Product>;

Response List(Call& call, const Products& products) {
  Json list = Json::array();
  for (const Product& product : products)
    list.push_back({{"storeId", product.id},
                    {"localeTitleLong", call.Localised("LK_" + product.title)},
                    {"currencyDescription", product.currency == "0" ? "Coins" : "Gems"},
                    {"storePriceCurrent", product.price},
                    {"attributes",
                     {{"code", product.id},
                      {"order", list.size()},
                      {"category_store_v2", product.category},
                      {"hidden", "1"},
                      {"generatorCurrencyId", product.gives}}}});
  return list;
}

Response Buy(Call& call, const Products& products) {
  const auto product = std::ranges::find(products, call.Text("productId"), &Product::id);
  if (product == products.end()) throw Refusal(404, "No such product");
  if (call.Text("currencyId") != product->currency) throw BadRequest("Not the currency of its price");
  if (call.host.customers.Balance(call.customerId, product->currency) < product->price)
    throw Refusal(Customers::notEnoughCurrency, "Too dear",
                  call.Localised(product->currency == "0" ? "LK_SORRY, NOT ENOUGH COINS!"
                                                          : "LK_SORRY, NOT ENOUGH GEMS!"));
  call.host.customers.Charge(call.customerId, product->currency, product->price);
  call.host.customers.Pay(call.customerId, product->gives, 1);
  return Json{{"purchaseId", std::to_string(call.now)},
              {"needsConfirm", false},
              {"products",
               {{"packs", Json::array()},
                {"currency", Json::array({Json{{"id", product->gives}, {"qty", 1}}})},
                {"nonconsumable", Json::array()}}}};
}

}  // namespace

void AddStore(Operator& host) {
  const auto products = std::make_shared<const Products>(
      FromJson<Products>(ParseJson(ReadFile(host.Files() / "content/products.json"))));
  // Whatever shop a phone belongs to, coins and gems are spent here.
  host.router.Get("store/products/full/{shop}", [products](Call& call) { return List(call, *products); });
  host.router.Post("store/purchase/{shop}", [products](Call& call) { return Buy(call, *products); });
}
