#include "store/products/RWProduct.h"

#include "engine/core/World.h"
#include "engine/data/Unicode.h"

bool RWProduct::IsTheme() const { return ToUpper(code).find("THEME") != code.npos; }

bool RWProduct::HasEnded() const {
  return offerEnd > 0 && offerEnd <= World::Current().clock.UtcNow() / 1000;
}

void RWProduct::SetTimeLeft(int64_t seconds) {
  offerEnd = seconds > 0 ? World::Current().clock.UtcNow() / 1000 + seconds : 0;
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
  assets = ValueOr(attributes, "assets", assets);
  banner = ValueOr(attributes, "banner", banner);
  contents = ValueOr(attributes, "contents", contents);
}
