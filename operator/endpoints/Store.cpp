#include "operator/Operator.h"
#include "operator/Shop.h"
#include "operator/endpoints/Endpoints.h"

// Whatever shop a phone belongs to, it sells the same.
void AddStore(Operator& host) {
  const auto shop = std::make_shared<Shop>(host);
  Router& router = host.router;
  router.Get("store/categories", [shop](Call& call) -> Response { return shop->Categories(call); });
  router.Get("store/products/{platform}", [shop](Call& call) -> Response {
    Json shown = Json::array();
    for (Json& product : shop->Products(call))
      if (product.at("attributes").at("hidden") != "1") shown.push_back(std::move(product));
    return shown;
  });
  router.Get("store/products/full/{platform}",
             [shop](Call& call) -> Response { return shop->Products(call); });
  router.Post("store/purchase/{platform}", [shop](Call& call) -> Response {
    return shop->Buy(call, call.Text("productId"), call.Text("currencyId"),
                     ValueOr(call.Body(), "price", int64_t{-1}));
  });
  router.Post("store/confirm/{purchase}",
              [shop](Call& call) -> Response { return shop->Confirm(call, call.Number("purchase")); });
  router.Get("store/packInfo/{product}",
             [shop](Call& call) -> Response { return shop->Chances(call, call.Part("product")); });
  router.Get("store/packPurchaseHistory", [shop](Call& call) -> Response { return shop->History(call); });
}
