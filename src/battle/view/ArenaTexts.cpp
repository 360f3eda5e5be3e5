#include "battle/view/ArenaTexts.h"

#include "battle/engine/rules/RoundLozenge.h"
#include "cards/db/DatabaseManager.h"
#include "engine/ui/Theme.h"

namespace {
std::string Line(const std::string& code, int64_t boost, const std::string& colour) {
  return fmt::format("<color={}>{}</color> <b>{}{}</b>", Theme::Get().Value(colour), ArenaTexts::NameOf(code),
                     boost > 0 ? "+" : "", boost);
}
}  // namespace

std::string ArenaTexts::NameOf(const std::string& albumOrCollection) {
  const auto collection = DatabaseManager::GetCollectionWithCode(albumOrCollection);
  return collection ? collection->name : albumOrCollection;
}

std::string ArenaTexts::BonusLines(const RoundLozenge& round, const std::string& colour) {
  std::string text = Line(round.albumKey, round.albumBoost, colour);
  if (!round.collectionKey.empty()) text += "<br>" + Line(round.collectionKey, round.collectionBoost, colour);
  return text;
}
