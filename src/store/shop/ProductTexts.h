#pragma once
#include <string>
#include <vector>

struct RWProduct;

// What is in a product, as the player reads it.
struct ProductTexts {
  struct Item {
    std::string number, label;
  };
  static std::vector<Item> ItemsOf(const RWProduct& product);
  // Where they are put on in place of a number: "Decks", "Card back, Sleeve".
  static std::vector<Item> CosmeticsOf(const RWProduct& product);
  static std::string ContentsOf(const RWProduct& product);  // "3 packs, 5,000 coins, 250 gems"
  static std::string RarityOf(int tier);
};
