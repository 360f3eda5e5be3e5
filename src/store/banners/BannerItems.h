#pragma once
#include <vector>

#include "engine/core/Event.h"
#include "engine/data/Records.h"

class Customer;

// What the operator advertises at home and in the shop.
struct RWBannerItem {
  int order = 0, action = 0, storeId = 0;
  std::string asset;           // key of the picture
  std::string banner_text;     // by its localisation key
  std::string url;             // a web address, or a link into the game
  std::string code;            // of a product
  int64_t start = 0, end = 0;  // epoch seconds between which it is shown; 0: no bound
  template <class V>
  void Members(V&& v) {
    v("order", order);
    v("action", action);
    v("storeId", storeId);
    v("asset", asset);
    v("banner_text", banner_text);
    v("url", url);
    v("code", code);
    v("start", start);
    v("end", end);
  }
  bool IsLive(int64_t now) const { return start <= now && (end == 0 || now < end); }
  void Press() const;  // leads to what it is about
};

// Customer::Instance()->Get<BannerItems>()
class BannerItems : public Referable {
 public:
  explicit BannerItems(Customer& player);
  Event<> changed;
  bool Known() const;  // until then there may be some
  // Those of today whose product is sold. In the shop only what leads further.
  std::vector<RWBannerItem> Live(bool inShop) const;

 private:
  Customer& player;
  std::vector<RWBannerItem> items;
  bool heard = false;
};
