#pragma once
#include "battle/engine/rules/BattleCatalogue.h"

#include <fstream>

// Cards for battles without a card database: made by hand, or read from the game's content files.
class TestCatalogue : public BattleCatalogue {
 public:
  std::map<std::string, std::string> albumOfCollection;
  std::vector<std::string> albums;
  std::vector<std::shared_ptr<const RWCardModel>> cards;

  // Abilities as the content files write them: names in place of numbers, `{"effect": "LOCK", "target":
  // ...}`.
  static std::string AbilityText(const Json& effects) {
    Json list = Json::array();
    for (const Json& effect : effects) {
      Json numbers = Json::object();
      for (const auto& [key, value] : effect.items()) {
        const int* number = value.is_string() ? NumberOf(value.get<std::string>()) : nullptr;
        numbers[key] = number && IsNamed(key) ? Json(*number) : value;
      }
      list.push_back(std::move(numbers));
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

  static TestCatalogue FromContent() {
    TestCatalogue catalogue;
    const std::filesystem::path content = PROJECT_ROOT "/operator/content";
    std::map<std::string, Json> combos;
    for (const Json& combo : ReadJson(content / "combos.json"))
      for (const Json& code : combo["cards"]) combos[code] = combo;
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::directory_iterator(content / "cards"))
      files.push_back(entry.path());
    std::ranges::sort(files);
    for (const auto& file : files) catalogue.AddCollections(ReadJson(file), combos);
    return catalogue;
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
  static Json ReadJson(const std::filesystem::path& file) {
    std::ifstream stream(file);
    return Json::parse(stream);
  }

  void AddCollections(const Json& file, const std::map<std::string, Json>& combos) {
    for (const Json& collection : file.is_array() ? file : Json::array({file})) {
      for (const Json& source : collection["cards"]) {
        RWCardModel card;
        card.id = source["id"];
        card.code = source["code"];
        card.name = source["name"];
        card.albumKey = collection["album"];
        card.collectionKey = collection["code"];
        card.power = source["power"];
        card.energy = source["energy"];
        card.rarity = *NumberOf(source["rarity"]);
        card.acquireType = source.value("acquire", "normal");
        card.tags = source.value("tags", std::vector<std::string>());
        if (source.contains("ability")) card.SetAbilityString(AbilityText(source["ability"]["effects"]));
        if (const auto combo = combos.find(card.code); combo != combos.end()) {
          card.comboName = combo->second["name"];
          card.SetComboString(JsonText(combo->second["cards"]));
        }
        Add(std::move(card));
      }
    }
  }

  static bool IsNamed(const std::string& key) {
    const auto isConditionText = key.starts_with("conditionTarget") || key.starts_with("conditionValue");
    return !isConditionText && !key.ends_with("AbilityType") && !key.ends_with("AbilityTrigger");
  }

  // Every name of every enumeration that ability objects hold; no two mean different numbers.
  static const int* NumberOf(const std::string& name) {
    static const std::map<std::string, int> numbers = [] {
      std::map<std::string, int> all = {{"ON_PLAY_MOVED_SLOT", 99}, {"EXACT_POWER", 6}, {"EXACT_ENERGY", 7}};
      const auto add = [&](int first, std::string_view names) {
        for (const auto part : std::views::split(names, ' '))
          all.emplace(std::string(part.begin(), part.end()), first++);
      };
      add(0, "ON_PLAY ON_RECYCLE ON_DRAW START_OF_GAME START_OF_TURN");
      add(0, "POWER ENERGY POWER_TURN ENERGY_TURN ENERGY_DRAIN LOCK BURN POWER_SHIELD ENERGY_SHIELD");
      add(0,
          "NO_DURATION THIS_TURN NEXT_TURN UNTIL_AFFECTED_RECYCLED UNTIL_ROUND_END UNTIL_GAME_END "
          "NUMBER_OF_TURNS "
          "UNTIL_RESPONSIBLE_RECYCLED");
      add(1, "EQUALS GREATER_THAN LESS_THAN GREATER_THAN_OR_EQUAL_TO LESS_THAN_OR_EQUAL_TO");
      add(0,
          "PLAYER OPPONENT BOTH THIS_CARD PLAYER_HAND OPPONENT_HAND BOTH_HANDS RANDOM_CARD_IN_EITHER_HAND "
          "RANDOM_PLAYER_CARD_IN_HAND RANDOM_OPPONENT_CARD_IN_HAND PLAYER_ALL_CARDS OPPONENT_ALL_CARDS "
          "ADJACENT_CARDS OPPOSITE_CARD PLAYER_PLAYED OPPONENT_PLAYED BOTH_PLAYED BOTH_ALL_CARDS PLAYER_DECK "
          "OPPONENT_DECK BOTH_DECKS PLAYER_IN_PLAY OPPONENT_IN_PLAY BOTH_IN_PLAY");
      add(1, "MAXIMUM_POWER MINIMUM_POWER MAXIMUM_ENERGY MINIMUM_ENERGY CARD_SLOT");
      add(8, "TIMES_PLAYED MIN_TIMES_PLAYED MAX_TIMES_PLAYED BURNING LOCKED");
      add(0, "MINIMUM_RARITY MAXIMUM_RARITY SPECIFIC_RARITY");
      add(0, "COMMON RARE EPIC LEGENDARY FUSION ULTRAFUSION MYTHIC WORLD FABLED");
      add(0,
          "NO_CONDITION ROUND_SCORE_DIFFERENCE DRAWING_ROUND LOSING_ROUND COMBO TURN_SCORE_DIFFERENCE "
          "TURN_LOSS "
          "CURRENT_ROUND_TURN ARENA_BOOST UNIQUE_ALBUMS_IN_DECK RAINBOW_DECK NUM_CARDS_IN_MY_DECK "
          "MAX_CARDS_IN_MY_DECK CARD_MODEL_IN_MY_DECK NUM_CARDS_IN_OPPONENT_DECK NUM_CARDS_IN_EITHER_DECK "
          "CURRENT_ROUND ON_ROUND_NUMBER AFTER_ROUND_NUMBER ROUNDS_WON ROUNDS_LOST ALBUM_PLAYED_BEFORE "
          "COLLECTION_PLAYED_BEFORE MY_CARDS_PLAYED_BEFORE PLAYED_IN_SLOT PLAYED_NEXT_TO PLAYED_OPPOSITE "
          "WINNING_BY LOSING_BY PLAYED_OPPOSITE_COLLECTION BEFORE_ROUND_TURN AFTER_ROUND_TURN "
          "ON_LAST_ROUND_TURN "
          "WINNING_BY_LESS_THAN LOSING_BY_LESS_THAN NUMBER_OF_CARDS_PLAYED_THIS_TURN "
          "NUMBER_OF_OPPONENT_CARDS_PLAYED_THIS_TURN TAG_COUNT_MINIMUM TAG_COUNT_MAXIMUM TAG_PLAYED_BEFORE "
          "MAX_CARDS_IN_OPPONENT_DECK MAX_CARDS_IN_EITHER_DECK OPPONENT_CARDS_PLAYED_BEFORE "
          "EITHER_PLAYER_CARDS_PLAYED_BEFORE CURRENT_GAME_TURN AFTER_GAME_TURN UNIQUE_COLLECTIONS_IN_DECK "
          "UNIQUE_COLLECTIONS_IN_OPP_DECK SCORE_THIS_TURN OPP_SCORE_THIS_TURN COMBINED_SCORE_THIS_TURN "
          "WINNING_BY_ROUNDS COMBOS_PLAYED SCORE_THIS_ROUND OPP_SCORE_THIS_ROUND COMBINED_SCORE_THIS_ROUND "
          "MIN_CARDS_FROM_EVERY_ALBUM TURNS_WON TURNS_LOST");
      return all;
    }();
    const auto found = numbers.find(name);
    return found == numbers.end() ? nullptr : &found->second;
  }

  std::map<std::string, std::shared_ptr<const RWCardModel>> byCode;
};
