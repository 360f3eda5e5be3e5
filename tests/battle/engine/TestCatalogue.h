#pragma once
#include "battle/engine/rules/BattleCatalogue.h"
#include "engine/data/Files.h"
#include "operator/catalogue/AbilityText.h"
#include "operator/catalogue/Catalogue.h"

// Cards for battles without a card database: made by hand, or all that the game has.
class TestCatalogue : public BattleCatalogue {
 public:
  std::vector<std::string> albums;
  std::vector<std::shared_ptr<const RWCardModel>> cards;

  static TestCatalogue FromContent() {
    const auto content = Catalogue::Shared(ProjectRoot() / "operator/content");
    TestCatalogue catalogue;
    for (const auto& card : content->Cards())
      catalogue.Add(RWCardModel::FromSyncArray(card->id, content->Record(*card, "en_GB"), 0));
    return catalogue;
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

  void Add(RWCardModel card) {
    albumOfCollection.emplace(card.collectionKey, card.albumKey);
    if (std::ranges::find(albums, card.albumKey) == albums.end()) albums.push_back(card.albumKey);
    const auto model = std::make_shared<RWCardModel>(std::move(card));
    byCode[model->code] = model;
    cards.push_back(model);
  }

  std::shared_ptr<const RWCardModel> GetCardModelWithCode(const std::string& code) const override {
    const auto found = byCode.find(code);
    return found == byCode.end() ? nullptr : found->second;
  }
  std::shared_ptr<const RWCardModel> GetCardModel(int id) const override {
    const auto found = std::ranges::find(cards, id, [](const auto& card) { return card->id; });
    return found == cards.end() ? nullptr : *found;
  }
  std::string AlbumOf(const std::string& code) const override {
    if (std::ranges::find(albums, code) != albums.end()) return code;
    const auto found = albumOfCollection.find(code);
    return found == albumOfCollection.end() ? "" : found->second;
  }
  std::vector<std::string> Albums() const override { return albums; }

 private:
  std::unordered_map<std::string, std::shared_ptr<const RWCardModel>> byCode;
  std::map<std::string, std::string> albumOfCollection;
};
