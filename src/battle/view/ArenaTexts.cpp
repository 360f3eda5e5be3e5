#include "battle/view/ArenaTexts.h"

#include <algorithm>

#include "battle/engine/rules/RoundLozenge.h"
#include "cards/db/DatabaseManager.h"

namespace {

struct Pictures {
  std::string_view album, segments, roundGraphic;
};
constexpr Pictures pictures[] = {
    {"SEA", "oceans", "oceansAndSeas"}, {"SCI", "science", "science"},
    {"SPA", "space", "space"},          {"PAL", "paleo", "PaleoLand"},
    {"GEO", "geography", "geo"},        {"TECH", "tech", "tech"},
    {"ARTS", "arts", "arts"},           {"LOL", "lifeOnLand", "lifeOnLand"},
    {"EXP", "history", "exploration"},
};

const Pictures* PicturesOf(const std::string& code) {
  const auto collection = DatabaseManager::GetCollectionWithCode(code);
  const auto album = collection ? DatabaseManager::GetCollection(collection->parent) : nullptr;
  const auto* found = std::ranges::find(pictures, album ? album->code : code, &Pictures::album);
  return found == std::end(pictures) ? nullptr : found;
}

std::string Line(const std::string& code, int64_t boost) {
  return fmt::format("{} <b>{}{}</b>", ArenaTexts::NameOf(code), boost > 0 ? "+" : "", boost);
}

}  // namespace

std::string ArenaTexts::NameOf(const std::string& albumOrCollection) {
  const auto collection = DatabaseManager::GetCollectionWithCode(albumOrCollection);
  return collection ? collection->name : albumOrCollection;
}

std::string ArenaTexts::BonusLines(const RoundLozenge& round) {
  const std::string featured = CollectionLine(round);
  return Line(round.albumKey, round.albumBoost) + (featured.empty() ? "" : "<br>" + featured);
}

std::string ArenaTexts::CollectionLine(const RoundLozenge& round) {
  return round.collectionKey.empty() ? "" : Line(round.collectionKey, round.collectionBoost);
}

std::string ArenaTexts::Segment(const std::string& albumOrCollection, int number) {
  const Pictures* its = PicturesOf(albumOrCollection);
  return its ? fmt::format("Game/ArenaSegments/{}Segment0{}", its->segments, number) : "";
}

std::string ArenaTexts::RoundGraphic(const std::string& albumOrCollection) {
  const Pictures* its = PicturesOf(albumOrCollection);
  return its ? fmt::format("Game/{}RoundGraphic", its->roundGraphic) : "";
}
