#include "operator/Shop.h"

#include "engine/data/Files.h"
#include "engine/data/NumberStyle.h"
#include "operator/Operator.h"

namespace {

constexpr int64_t hour = 3'600'000, always = std::numeric_limits<int64_t>::max();

const std::string& NameOfTier(size_t tier) {
  static const std::string names[] = {"Common",       "Rare",   "Epic",  "Legendary", "Fusion",
                                      "Ultra Fusion", "Mythic", "World", "Fabled"};
  return names[std::min(tier, std::size(names) - 1)];
}

std::string Filled(std::string text, const std::vector<std::string>& values) {
  for (size_t i = 0; i < values.size(); ++i)
    if (const size_t place = text.find(fmt::format("{{{}}}", i)); place != text.npos)
      text.replace(place, 3, values[i]);
  return text;
}

}  // namespace

Shop::Shop(Operator& host)
    : host(host), content(FromJson<Content>(ParseJson(ReadFile(host.Files() / "content/products.json")))) {
  host.store.Define(R"(
    CREATE TABLE IF NOT EXISTS purchase (
      id INTEGER PRIMARY KEY AUTOINCREMENT, customer INTEGER NOT NULL, product TEXT NOT NULL,
      title TEXT NOT NULL, bought INTEGER NOT NULL, goods TEXT);
    CREATE INDEX IF NOT EXISTS purchaseByCustomer ON purchase (customer))");
}

Json Shop::Categories(const Call& call) const {
  Json list = Json::array();
  for (const Category& category : content.categories)
    list.push_back({{"code", category.code},
                    {"name", call.Localised("LK_" + category.name)},
                    {"cell_size", category.perRow},
                    {"order", list.size()}});
  return list;
}

Json Shop::Products(const Call& call) const {
  Json list = Json::array();
  const bool withOwned = call.Query("withOwned") == "true";
  for (size_t i = 0; i < content.products.size(); ++i) {
    const Product& product = content.products[i];
    if (TimeLeft(product, call.now) > 0 && (withOwned || !Has(call, product)))
      list.push_back(Describe(call, product, i));
  }
  return list;
}

Json Shop::Describe(const Call& call, const Product& product, size_t place) const {
  Json contents = {{"currency", product.gives}, {"cosmetics", product.cosmetics.size()}};
  if (product.seasonPass) contents["packs"] = host.seasonPass.CountOfSteps();
  for (const auto& [model, count] : product.packs) {
    const Packs::Promise promise = host.packs.PromiseOf(std::stoi(model));
    contents["album"] = promise.album;
    contents["packs"] = ValueOr(contents, "packs", 0) + count;
    contents["cards"] = ValueOr(contents, "cards", 0) + count * promise.cards;
    contents["atLeast"] = std::max(ValueOr(contents, "atLeast", 0), promise.atLeast);
  }
  OrderedMap<std::string, std::string> assets = product.assets;  // a theme's things by type, as they are
  for (const auto& cosmetic : host.catalogue->Cosmetics())
    if (cosmetic.product == product.id) assets[cosmetic.type] = cosmetic.key;
  Json attributes = {{"code", product.id},
                     {"order", place},
                     {"category_store_v2", product.category},
                     {"hidden", product.hidden ? "1" : "0"},
                     {"info", product.packs.empty() ? "0" : "1"},
                     {"saleLifetimeMins", product.saleMinutes},
                     {"assets", assets},
                     {"album", product.album},
                     {"contents", contents}};
  if (!product.banner.empty()) attributes["banner"] = {{"style", product.banner}};
  if (product.gives.size() == 1 && product.packs.empty()) {
    const auto& [currency, amount] = *product.gives.begin();
    attributes[product.category == "Crafting" ? "generatorCurrencyId" : "amount"] =
        product.category == "Crafting" ? currency : std::to_string(amount);
  }
  const int64_t left = TimeLeft(product, call.now);
  return {{"storeId", product.id},
          {"localeTitleLong", call.Localised("LK_" + product.title)},
          {"currencyDescription", product.currency == Customers::gems ? "Gems" : "Coins"},
          {"storePriceCurrent", product.price},
          {"storePriceFull", product.fullPrice},
          {"storeItcProductId", product.sku},
          {"storeItcProductIdFull", product.fullSku},
          {"storeOneOffSale", product.once || product.seasonPass},
          {"soldOut", Has(call, product)},
          {"storeTimeLeft", left == always ? 0 : (left + 999) / 1000},
          {"attributes", attributes}};
}

int64_t Shop::TimeLeft(const Product& product, int64_t now) const {
  if (product.seasonPass) return host.seasonPass.TimeLeft(now);
  if (product.hours.size() != 3) return always;
  const int64_t every = product.hours[0] * hour, lasts = product.hours[1] * hour;
  return lasts - (now + every - product.hours[2] * hour) % every;
}

bool Shop::Has(const Call& call, const Product& product) const {
  if (product.seasonPass) return host.seasonPass.HasPremium(call.customerId, call.now);
  return product.once &&
         host.store.Has("SELECT 1 FROM purchase WHERE customer = ? AND product = ? AND goods IS NOT NULL",
                        call.customerId, product.id);
}

const Shop::Product& Shop::Find(const std::string& id) const {
  const auto product = std::ranges::find(content.products, id, &Product::id);
  if (product == content.products.end()) throw Refusal(404, "No such product");
  return *product;
}

const Shop::Product& Shop::Sold(const Call& call, const std::string& id) const {
  const Product& product = Find(id);
  if (TimeLeft(product, call.now) <= 0)
    throw Refusal(noLongerSold, "The offer is over", call.Localised("LK_This offer is over."));
  if (Has(call, product))
    throw Refusal(noLongerSold, "Sold once only", call.Localised("LK_You have this already."));
  return product;
}

Json Shop::Buy(const Call& call, const std::string& id, const std::string& currency, int64_t price) {
  const Product& product = Sold(call, id);
  if (currency != product.currency) throw BadRequest("Not the currency of its price");
  const bool forMoney = currency == money;
  if (!forMoney) {
    if (price != product.price)
      throw Refusal(priceChanged, "Another price",
                    call.Localised("LK_The price has changed. Nothing was taken."));
    if (host.customers.Balance(call.customerId, currency) < price)
      throw Refusal(Customers::notEnoughCurrency, "Too dear",
                    call.Localised(currency == Customers::gems ? "LK_SORRY, NOT ENOUGH GEMS!"
                                                               : "LK_SORRY, NOT ENOUGH COINS!"));
    host.customers.Charge(call.customerId, currency, price);
  }
  host.store.Run("INSERT INTO purchase (customer, product, title, bought) VALUES (?, ?, ?, ?)",
                 call.customerId, product.id, product.title, call.now);
  const int64_t purchase = host.store.LastId();
  if (forMoney) return {{"purchaseId", std::to_string(purchase)}, {"needsConfirm", true}};
  return Deliver(call, product, purchase);
}

Json Shop::Confirm(const Call& call, int64_t purchase) {
  const auto id = host.store.Value<std::string>("SELECT product FROM purchase WHERE id = ? AND customer = ?",
                                                purchase, call.customerId);
  if (!id) throw Refusal(404, "No such purchase");
  if (const auto goods = host.store.Value<std::string>("SELECT goods FROM purchase WHERE id = ?", purchase))
    return Answer(call, *id, purchase, ParseJson(*goods));
  // It is paid for. An offer that has ended meanwhile still holds, and what is sold once may have been paid
  // on two devices at the same time.
  return Deliver(call, Find(*id), purchase);
}

Json Shop::Deliver(const Call& call, const Product& product, int64_t purchase) {
  Json packs = Json::array(), currencies = Json::array();
  for (const auto& [model, count] : product.packs) {
    Json granted = Json::array();
    for (int i = 0; i < count; ++i)
      granted.push_back(host.packs.Grant(call.customerId, std::stoi(model), call.now));
    packs.push_back({{"mid", model}, {"ids", granted}});
  }
  if (!product.packs.empty()) host.deeds.Saw(call.customerId, "buyPack");
  for (const auto& [currency, amount] : product.gives) {
    host.customers.Pay(call.customerId, currency, amount);
    currencies.push_back({{"id", currency}, {"qty", amount}});
  }
  if (product.seasonPass) host.seasonPass.GivePremium(call.customerId, call.now);
  for (const std::string& cosmetic : product.cosmetics)
    host.ownership.GiveCosmetic(call.customerId, cosmetic);
  const Json goods = {{"packs", packs}, {"currency", currencies}, {"nonconsumable", product.cosmetics}};
  host.store.Run("UPDATE purchase SET bought = ?, goods = ? WHERE id = ?", call.now, JsonText(goods),
                 purchase);
  return Answer(call, product.id, purchase, goods);
}

Json Shop::Answer(const Call& call, const std::string& product, int64_t purchase, const Json& goods) {
  return {{"purchaseId", std::to_string(purchase)},
          {"productId", product},
          {"needsConfirm", false},
          {"products", goods},
          {"balances", host.customers.Balances(call.customerId)}};
}

Json Shop::Chances(const Call& call, const std::string& id) const {
  std::string rates;
  for (const auto& [model, count] : Find(id).packs) {
    const Packs::Promise promise = host.packs.PromiseOf(std::stoi(model));
    if (!rates.empty()) rates += "\n\n";
    rates += call.Localised("LK_" + host.packs.NameOf(std::stoi(model))) + "\n" +
             Filled(call.Localised("LK_{0} cards, one of them at least {1}"),
                    {std::to_string(promise.cards),
                     call.Localised("LK_" + NameOfTier(static_cast<size_t>(promise.atLeast)))});
    for (size_t tier = 0; tier < promise.chances.size(); ++tier)
      if (promise.chances[tier] > 0)
        rates += fmt::format("\n{}: {}", call.Localised("LK_" + NameOfTier(tier)),
                             NumberStyle::Of(call.locale).Percent(promise.chances[tier]));
    for (const auto& [currency, range] : promise.currencies) {
      const Json known = host.database.Read(DataPath("currencies/" + currency));
      rates += fmt::format("\n{}: {}", call.Localised("LK_" + ValueOr(known, "name", "")), range.at(0));
      if (range.at(1) > range.at(0)) rates += fmt::format("–{}", range.at(1));
    }
  }
  return {{"projection", call.Localised("LK_What may be inside:")}, {"dropRate", rates}};
}

Json Shop::History(const Call& call) const {
  constexpr int most = 100;
  Json list = Json::array();
  host.store.Each(
      [&](SQLite::Statement& row) {
        const Json goods = ParseJson(row.getColumn(2).getString());
        Json codes = Json::array();
        OrderedMap<std::string, int64_t> currencies;
        for (const Json& currency : goods.at("currency"))
          currencies[currency.at("id").get<std::string>()] += currency.at("qty").get<int64_t>();
        for (const Json& packs : goods.at("packs"))
          for (const Json& pack : packs.at("ids")) AddContents(pack.get<int64_t>(), codes, currencies);
        const std::string product = row.getColumn(3);
        const auto sold = std::ranges::find(content.products, product, &Product::id);
        const std::string* picture =
            sold == content.products.end() ? nullptr : sold->assets.Find("store_image");
        list.push_back({row.getColumn(0).getInt64() / 1000,
                        call.Localised("LK_" + row.getColumn(1).getString()), Json::array(), codes,
                        currencies, picture ? *picture : ""});
      },
      "SELECT bought, title, goods, product FROM purchase WHERE customer = ? AND goods IS NOT NULL "
      "ORDER BY bought DESC, id DESC LIMIT ?",
      call.customerId, most);
  return list;
}

void Shop::AddContents(int64_t pack, Json& codes, OrderedMap<std::string, int64_t>& currencies) const {
  const auto opened = host.store.Value<std::string>("SELECT rows FROM pack WHERE id = ?", pack);
  if (!opened) return;
  for (const Json& found : ParseJson(*opened)) {
    if (const std::string card = ValueOr(found, "cmid", ""); !card.empty())
      codes.push_back(host.catalogue->FindCard(std::stoi(card))->code);
    if (const std::string currency = ValueOr(found, "curid", ""); !currency.empty())
      currencies[currency] += ValueOr(found, "qty", int64_t{0});
  }
}
