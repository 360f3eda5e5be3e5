#pragma once
#include "battle/engine/live/ContentCatalogue.h"
#include "engine/data/Files.h"
#include "operator/catalogue/AbilityText.h"
#include "operator/catalogue/Catalogue.h"

// Cards for battles without a card database: made by hand, or all that the game has.
class TestCatalogue : public ContentCatalogue {
 public:
  using ContentCatalogue::ContentCatalogue;
  static TestCatalogue FromContent() {
    return TestCatalogue(*Catalogue::Shared(ProjectRoot() / "operator/content"));
  }

  // The text of a card's abilities, from effects as the content writes them. Numbers may stand in for names,
  // also such as no card would have.
  static std::string AbilityText(const Json& effects) {
    const auto exists = [](const std::string&) { return true; };
    Json list = Json::array();
    for (const Json& effect : effects) {
      Json ability = TranslateAbility(effect, {exists, exists, exists, exists}, [](const std::string&) {});
      for (const auto& [key, value] : effect.items())
        if (value.is_number() && !ability.contains(key)) ability[key] = value;
      list.push_back(std::move(ability));
    }
    return JsonText(list);
  }
};
