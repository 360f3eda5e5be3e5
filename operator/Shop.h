#pragma once
#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/data/Records.h"

class Operator;
struct Call;

// What is sold, see content/products.json. Buying is one step: the price is taken, the goods are given and
// the purchase is written down, or nothing happens at all.
//
//   Json bought = shop.Buy(call, "pack_sea", "0", 450);   // {"purchaseId": "7", "products": {"packs": ...}}
//
// What costs money of the platform's store is ordered first, and given once that store has confirmed it.
class Shop {
 public:
  explicit Shop(Operator& host);

  Json Categories(const Call& call) const;
  // Also the hidden ones, which are reached through links and other screens. What is sold once and is the
  // player's already comes only to who asks "withOwned", as "soldOut".
  Json Products(const Call& call) const;
  // The price is the one that the player saw: another one is never taken unasked.
  Json Buy(const Call& call, const std::string& id, const std::string& currency, int64_t price);
  // Gives once, and answers the same however often it is told.
  Json Confirm(const Call& call, int64_t purchase);
  // What the packs of a product hold, and how likely it is.
  Json Chances(const Call& call, const std::string& id) const;
  // [seconds, name, [], card codes, currencies, picture] of each purchase, the last one first.
  Json History(const Call& call) const;

  static constexpr int priceChanged = 410, noLongerSold = 411;
  static constexpr const char* money = "11";

 private:
  struct Category {
    std::string code, name;
    int perRow = 0;
    template <class V>
    void Members(V&& v) {
      v("code", code);
      v("name", name);
      v("perRow", perRow);
    }
  };
  struct Product {
    std::string id, title, category, album, banner;
    std::string currency = money;
    std::string sku, fullSku;  // in the platform's store; the second has the price without discount
    int64_t price = 0, fullPrice = 0, saleMinutes = 0;
    OrderedMap<std::string, int> packs;      // how many of each model
    OrderedMap<std::string, int64_t> gives;  // currencies
    std::vector<std::string> cosmetics;
    OrderedMap<std::string, std::string> assets;
    std::vector<int64_t> hours;  // of an offer that comes again: every so many, for so many, from then on
    bool once = false, hidden = false;
    bool seasonPass = false;  // opens the premium track, as long as the season goes on
    template <class V>
    void Members(V&& v) {
      v("id", id);
      v("title", title);
      v("category", category);
      v("album", album);
      v("banner", banner);
      v("currency", currency);
      v("sku", sku);
      v("fullSku", fullSku);
      v("price", price);
      v("fullPrice", fullPrice);
      v("saleMinutes", saleMinutes);
      v("packs", packs);
      v("gives", gives);
      v("cosmetics", cosmetics);
      v("assets", assets);
      v("hours", hours);
      v("once", once);
      v("hidden", hidden);
      v("seasonPass", seasonPass);
    }
  };
  struct Content {
    std::vector<Category> categories;
    std::vector<Product> products;
    template <class V>
    void Members(V&& v) {
      v("categories", categories);
      v("products", products);
    }
  };

  Operator& host;
  const Content content;

  const Product& Find(const std::string& id) const;
  const Product& Sold(const Call& call, const std::string& id) const;  // refuses what isn't, or no longer
  bool Has(const Call& call, const Product& product) const;
  // Milliseconds until the offer ends; 0 while it is away, the largest number for what stays.
  int64_t TimeLeft(const Product& product, int64_t now) const;
  Json Describe(const Call& call, const Product& product, size_t place) const;
  Json Deliver(const Call& call, const Product& product, int64_t purchase);
  Json Answer(const Call& call, const std::string& product, int64_t purchase, const Json& goods);
  void AddContents(int64_t pack, Json& codes, OrderedMap<std::string, int64_t>& currencies) const;
};
