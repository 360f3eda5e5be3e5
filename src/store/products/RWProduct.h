#pragma once
#include "engine/data/Records.h"

// The ribbon at the top of a product.
struct ShopCellBanner {
  std::string text;   // in place of the style's word
  std::string style;  // "NEW", "POPULAR", "BEST_OFFER", "GUARANTEED", "VALUE" or "HOT"
  OrderedMap<std::string, Json> small, medium, large;  // each with words and a style of its own
  void AfterJson();                                    // the largest one counts
  template <class V>
  void Members(V&& v) {
    v("text", text);
    v("style", style);
    v("small", small);
    v("medium", medium);
    v("large", large);
  }
};

// What is in a product, for the player to read before buying it.
struct ProductContents {
  int packs = 0, cards = 0;               // cards: in all of the packs
  int atLeast = 0;                        // the rarity that one of them has or surpasses
  int cosmetics = 0;                      //
  std::string album;                      // of all the cards; empty for any
  OrderedMap<std::string, int> currency;  // amounts by id
  template <class V>
  void Members(V&& v) {
    v("packs", packs);
    v("cards", cards);
    v("atLeast", atLeast);
    v("cosmetics", cosmetics);
    v("album", album);
    v("currency", currency);
  }
};

// Something that the shop sells, for coins, gems or money.
struct RWProduct {
  std::string storeId;  // names it in a purchase
  std::string title;
  std::string currencyDescription;    // of the price: "Coins" or "Gems"
  int64_t currentPrice = 0;           // in that currency
  int64_t fullPrice = 0;              // without the discount; 0 when there is none
  std::string iTunesProductId;        // in the platform's store; empty when it costs no money
  std::string storeItcProductIdFull;  // the same there without the discount
  bool oneOff = false;                // sold once to each player
  bool soldOut = false;               // of a one-off: the player has it
  int64_t offerEnd = 0;               // epoch seconds of this device's clock; 0: it stays
  bool hideBuyAgain = false;
  // Told by the backend, and shown nowhere.
  int currencyId = 0;
  bool vip = false, onOffer = false;
  std::string bannerText, hexString;
  OrderedMap<std::string, std::string> meta;

  // --- Of its attributes ---
  std::string code;
  std::string categoryV2 = "Theme";
  std::string generatorCurrencyId;              // the generator that it gives
  std::string album;                            // whose colours it has
  std::string amount;                           // of the currency that it gives
  int64_t order = 0;                            // in every list
  int64_t saleLifetimeMins = 0;                 // of an offer that begins when it is first shown
  bool hidden = false;                          // only for links and other screens
  bool info = false;                            // there is more to tell about its packs
  OrderedMap<std::string, std::string> assets;  // pictures: "store_image" and what stands around it
  ShopCellBanner banner;
  ProductContents contents;

  bool ForMoney() const { return !iTunesProductId.empty(); }
  std::string CurrencyId() const;
  bool IsTheme() const;
  bool HasEnded() const;

  void SetAttributes(const Json& attributes);
  void SetTimeLeft(int64_t seconds);
  template <class V>
  void Members(V&& v) {
    v("storeId", storeId);
    v("localeTitleLong", title);
    v("currencyDescription", currencyDescription);
    v("storePriceCurrent", currentPrice);
    v("storePriceFull", fullPrice);
    v("storeItcProductId", iTunesProductId);
    v("storeItcProductIdFull", storeItcProductIdFull);
    v("storeOneOffSale", oneOff);
    v("hideBuyAgain", hideBuyAgain);
    v("currencyId", currencyId);
    v("soldOut", soldOut);
    v.Setter("storeTimeLeft", [this](int64_t seconds) { SetTimeLeft(seconds); });
    v.Setter("attributes", [this](Json attributes) { SetAttributes(attributes); });
  }
};

// A part of the shop.
struct ShopCategory {
  std::string code;  // that of its products, in capitals
  std::string name;
  int cell_size = 1;  // products in a row
  int order = 0;
  std::string category;
  std::optional<OrderedMap<std::string, Json>> attributes;  // with a "page" they have its "name"
  void AfterJson();
  template <class V>
  void Members(V&& v) {
    v("code", code);
    v("name", name);
    v("cell_size", cell_size);
    v("order", order);
    v("category", category);
    v("attributes", attributes);
  }
};

struct RWPurchasePack {
  std::string mid;  // the pack's model
  std::vector<int64_t> ids;
  template <class V>
  void Members(V&& v) {
    v("mid", mid);
    v("ids", ids);
  }
};

struct RWPurchaseCurrency {
  std::string id;
  int qty = 0;
  template <class V>
  void Members(V&& v) {
    v("id", id);
    v("qty", qty);
  }
};

struct RWPurchaseProducts {
  std::vector<RWPurchasePack> packs;
  std::vector<RWPurchaseCurrency> currency;
  std::vector<std::string> nonconsumable;  // keys of cosmetics
  template <class V>
  void Members(V&& v) {
    v("packs", packs);
    v("currency", currency);
    v("nonconsumable", nonconsumable);
  }
};

// What the player has now, or has ordered.
struct RWPurchase {
  std::string purchaseId;
  std::string productId;
  bool needsConfirm = false;  // the platform's store comes first; nothing is given yet
  RWPurchaseProducts products;
  Json balances;  // after it, by currency
  template <class V>
  void Members(V&& v) {
    v("purchaseId", purchaseId);
    v("productId", productId);
    v("needsConfirm", needsConfirm);
    v("products", products);
    v("balances", balances);
  }
};
