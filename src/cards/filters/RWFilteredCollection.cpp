#include "cards/filters/RWFilteredCollection.h"

#include "account/Customer.h"
#include "engine/data/Records.h"
#include "services/Services.h"

namespace {

// {"RARITY": 5, "values": [1, 2]}
std::optional<FilterCriteria> ReadCriterion(const Json& node) {
  const Json* values = FindMember(node, "values");
  if (!values || !values->is_array()) return std::nullopt;
  for (const auto& [name, number] : node.items()) {
    const auto kind = CriteriaNamed(name);
    if (!kind) continue;
    FilterCriteria criterion{*kind};
    for (const Json& value : *values)
      if (value.is_number_integer()) criterion.values.push_back(value.get<int>());
    return criterion;
  }
  return std::nullopt;
}

Json WriteCriterion(const FilterCriteria& criterion) {
  const std::vector<int> values = criterion.values.empty() ? std::vector{0} : criterion.values;
  return {{std::string(NameOf(criterion.criteriaEnum)), static_cast<int>(criterion.criteriaEnum)},
          {"values", values}};
}

}  // namespace

DataReference RWFilteredCollection::Node() {
  return Services::Current().database.Reference("savedCollections/" + Customer::Instance()->custId);
}

std::vector<RWFilteredCollection> RWFilteredCollection::FromNode(const Json& node) {
  std::vector<RWFilteredCollection> saved;
  if (!node.is_object()) return saved;
  for (const auto& [key, value] : node.items()) {
    RWFilteredCollection& one = saved.emplace_back();
    one.key = key;
    one.name = ValueOr(value, "name", "");
    const Json* criteria = FindMember(value, "collectionCriteria");
    if (!criteria || !criteria->is_array()) continue;
    for (const Json& criterion : *criteria)
      if (auto read = ReadCriterion(criterion)) one.collectionCriteria.push_back(std::move(*read));
  }
  return saved;
}

Json RWFilteredCollection::ToNode() const {
  Json criteria = Json::array();
  for (const FilterCriteria& criterion : collectionCriteria) criteria.push_back(WriteCriterion(criterion));
  return {{"name", name}, {"collectionCriteria", criteria}, {"key", key}};
}
