#include "matches/challenges/CustomRulesDraft.h"

void CustomRulesDraft::Choose(CustomRule::Kind kind, int value) {
  const bool isNew = chosen.insert(kind).second;
  if (isNew || Value(kind) != value) currrentCode.clear();
  CustomRule::Set(rules, kind, value);
}

void CustomRulesDraft::Reset(CustomRule::Kind kind) {
  CustomRule::Set(rules, kind, CustomRule::Standard(kind));
  chosen.erase(kind);
  currrentCode.clear();
}

void CustomRulesDraft::Feature(size_t slot, const std::string& collectionCode) {
  auto& featured = rules.featuredCollectionsV3;
  const int64_t boost = slot < featured.size() ? featured[slot].boost : 0;
  const FeaturedCollectionData entry{.code = collectionCode, .boost = boost};
  slot < featured.size() ? void(featured[slot] = entry) : featured.push_back(entry);
  slot = std::min(slot, featured.size() - 1);
  for (size_t other = featured.size(); other-- > 0;)
    if (other != slot && featured[other].code == collectionCode)
      featured.erase(featured.begin() + static_cast<std::ptrdiff_t>(other));
  currrentCode.clear();
}

void CustomRulesDraft::RemoveFeatured(size_t slot) {
  auto& featured = rules.featuredCollectionsV3;
  if (slot >= featured.size()) return;
  featured.erase(featured.begin() + static_cast<std::ptrdiff_t>(slot));
  currrentCode.clear();
}

void CustomRulesDraft::SetBoost(size_t slot, int boost) {
  if (slot >= Featured().size() || Featured()[slot].boost == boost) return;
  rules.featuredCollectionsV3[slot].boost = boost;
  currrentCode.clear();
}

void CustomRulesDraft::Load(const LeagueRules& fromSomebody) {
  LoadAsTheyAre(CustomRule::Sound(fromSomebody));
}

void CustomRulesDraft::LoadAsTheyAre(const LeagueRules& fromSomebody) {
  rules = fromSomebody;
  for (int kind = 0; kind < CustomRule::count; ++kind) chosen.insert(static_cast<CustomRule::Kind>(kind));
  currrentCode.clear();
}

void CustomRulesDraft::Clear() {
  rules = {};
  rules.usingCustomRules = true;
  chosen.clear();
  currrentCode.clear();
}
