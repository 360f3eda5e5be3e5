#include "store/products/RWProduct.h"

#include "account/Currency.h"
#include "engine/core/World.h"
#include "engine/data/Unicode.h"

void ShopCellBanner::AfterJson() {
  for (const auto* size : {&small, &medium, &large}) {
    for (const auto& [member, value] : {std::pair("text", &text), {"style", &style}})
      if (const Json* own = size->Find(member); own && own->is_string()) *value = own->get<std::string>();
  }
}

void ShopCategory::AfterJson() {
  if (!attributes) return;
  if (const Json* own = attributes->Find("name"); own && own->is_string() && attributes->contains("page"))
    name = own->get<std::string>();
  if (name.empty()) name = code;
}

std::string RWProduct::CurrencyId() const {
  return ForMoney() ? Currency::money : currencyDescription == "Gems" ? Currency::gems : Currency::coins;
}

bool RWProduct::IsTheme() const { return ToUpper(code).find("THEME") != code.npos; }

bool RWProduct::HasEnded() const { return offerEnd > 0 && offerEnd <= World::Current().clock.UtcSeconds(); }

void RWProduct::SetTimeLeft(int64_t seconds) {
  offerEnd = seconds > 0 ? World::Current().clock.UtcSeconds() + seconds : 0;
}

void RWProduct::SetAttributes(const Json& attributes) {
  code = ValueOr(attributes, "code", "");
  if (const std::string category = ValueOr(attributes, "category_store_v2", ""); !category.empty())
    categoryV2 = category;
  generatorCurrencyId = ValueOr(attributes, "generatorCurrencyId", "");
  album = ValueOr(attributes, "album", "");
  amount = ValueOr(attributes, "amount", "");
  order = ValueOr(attributes, "order", int64_t{0});
  saleLifetimeMins = ValueOr(attributes, "saleLifetimeMins", int64_t{0});
  hidden |= ValueOr(attributes, "hidden", "") == "1";
  info |= ValueOr(attributes, "info", "") == "1";
  vip |= ValueOr(attributes, "vip", "") == "1";
  onOffer |= ValueOr(attributes, "offer", "") == "1";
  bannerText = ValueOr(attributes, "banner_text", "");
  hexString = ValueOr(attributes, "store_image_large_bg_color", "");
  meta = ValueOr(attributes, "meta", meta);
  assets = ValueOr(attributes, "assets", assets);
  banner = ValueOr(attributes, "banner", banner);
  contents = ValueOr(attributes, "contents", contents);
}
