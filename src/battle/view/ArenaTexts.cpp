#include "battle/view/ArenaTexts.h"

#include "battle/engine/rules/RoundLozenge.h"
#include "cards/db/DatabaseManager.h"

namespace {
std::string Line(const std::string& code, int64_t boost) {
  return fmt::format("{} <b>{}{}</b>", ArenaTexts::NameOf(code), boost > 0 ? "+" : "", boost);
}
}  // namespace

std::string ArenaTexts::NameOf(const std::string& albumOrCollection) {
  const auto collection = DatabaseManager::GetCollectionWithCode(albumOrCollection);
  return collection ? collection->name : albumOrCollection;
}

std::string ArenaTexts::BonusLines(const RoundLozenge& round) {
  std::string text = Line(round.albumKey, round.albumBoost);
  if (!round.collectionKey.empty()) text += "<br>" + Line(round.collectionKey, round.collectionBoost);
  return text;
}
