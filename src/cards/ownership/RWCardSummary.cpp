#include "cards/ownership/RWCardSummary.h"

#include "cards/model/JsonDictionary.h"

RWCardSummary RWCardSummary::FromArray(int cmid, const Json& array) {
  constexpr size_t length = 8;
  if (!array.is_array() || array.size() < length)
    throw DataError("expected a list of 8", std::to_string(cmid));
  const auto number = [&](size_t i) {
    const auto read = FromJson<std::optional<int64_t>>(array[i]);
    if (!read) throw DataError("expected a number", std::to_string(cmid));
    return *read;
  };
  const auto count = [&](size_t i) { return static_cast<int>(std::clamp<int64_t>(number(i), 0, INT32_MAX)); };
  if (!array[5].is_object() && !array[5].is_null())
    throw DataError("expected an object", std::to_string(cmid));

  RWCardSummary card;
  card.cmid = cmid;
  card.count = count(0);
  card.count_protected = count(2);
  card.count_locked = count(1) - count(2);
  card.count_trading = count(3);
  card.count_fusing = count(4);
  card.SetFusion(array[5]);
  card.received = number(6);
  card.lastModified = number(7);
  return card;
}

void RWCardSummary::SetFusion(Json value) {
  fusion = std::move(value);
  const Json* formulas = FindMember(fusion, "fuseReady");
  if (!formulas || !formulas->is_object() || formulas->empty()) return;
  const JsonDictionary ingredients(formulas->front());
  fusionNeed = ingredients.GetInt("need");
  fusionHave = ingredients.GetInt("have");
}
