#include "store/shop/ProductTexts.h"

#include "account/Currency.h"
#include "app/LocalisationManager.h"
#include "app/Localised.h"
#include "app/Numbers.h"
#include "cards/db/DatabaseManager.h"
#include "cards/filters/CriteriaTexts.h"
#include "engine/data/Unicode.h"
#include "store/products/RWProduct.h"

namespace {

// What they are, and where the player puts them on.
constexpr struct {
  const char *type, *place, *name;
} cosmeticKinds[] = {{"avatar", "Profile", "Avatar"},
                     {"background", "Profile", "Background"},
                     {"card_back", "Decks", "CARD BACK"},
                     {"deck_sleeve", "Decks", "SLEEVE"},
                     {"taunt", "Battles", "Sayings"}};

// A label as it reads within a line. English and German keep its capital.
std::string WithinLine(const std::string& label) {
  const std::string& language = LocalisationManager::Get().languageKey;
  if (language.starts_with("en") || language.starts_with("de")) return label;
  const std::string first = Utf16Substring(label, 0, 1);
  return ToLower(first) + label.substr(first.size());
}

}  // namespace

std::string ProductTexts::RarityOf(int tier) {
  const auto names = OptionsOf(Criteria::RARITY);
  return tier >= 0 && tier < static_cast<int>(names.size()) ? Localised::Of(names[static_cast<size_t>(tier)])
                                                            : "";
}

std::vector<ProductTexts::Item> ProductTexts::ItemsOf(const RWProduct& product) {
  const ProductContents& contents = product.contents;
  std::vector<Item> items;
  const auto add = [&](int64_t number, const std::string& label) {
    if (number > 0) items.push_back({Numbers::Grouped(number), label});
  };
  contents.packs > 1 ? add(contents.packs, Localised::Of("Packs"))
                     : add(contents.cards, Localised::Of("Cards"));
  if (contents.packs == 1 && contents.atLeast > 0)
    add(1, Localised::Of("{0} or better", RarityOf(contents.atLeast)));
  for (const auto& [id, amount] : contents.currency)
    if (const Currency* currency = Currency::Find(id))
      add(amount, Localised::Of(id == Currency::goldSpins && Numbers::IsOne(amount) ? "Golden spin"
                                                                                    : currency->name));
  if (contents.cosmetics > 0) std::ranges::copy(CosmeticsOf(product), std::back_inserter(items));
  return items;
}

std::vector<ProductTexts::Item> ProductTexts::CosmeticsOf(const RWProduct& product) {
  const auto isIncluded = [&](const auto& cosmetic) {
    return ValueOr(cosmetic->attributeDictionary, "product", "") == product.code;
  };
  std::vector<Item> items;
  for (const auto& [type, place, name] : cosmeticKinds) {
    if (std::ranges::none_of(DatabaseManager::GetNonConsWithType(type), isIncluded)) continue;
    const std::string where = Localised::Of(place);
    std::string thing = Localised::Of(name);
    ReplaceAll(thing, " ", "\u00A0");  // lines end between two of them
    if (items.empty() || items.back().number != where) {
      items.push_back({where, thing});
    } else {
      items.back().label += ", " + WithinLine(thing);
    }
  }
  return items;
}

std::string ProductTexts::ContentsOf(const RWProduct& product) {
  std::string text;
  for (const Item& item : ItemsOf(product))
    text += (text.empty() ? "" : " · ") + item.number + " " + WithinLine(item.label);
  return text;
}
