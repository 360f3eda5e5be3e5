#include "cards/filters/FilteredList.h"

#include "account/Customer.h"
#include "cards/ownership/CardSummaryManager.h"

namespace {

template <class Condition>
void EraseIf(FilterCriteriaDictionary& criteria, const Condition& condition) {
  for (auto entry = criteria.begin(); entry != criteria.end();)
    entry = condition(entry->second) ? criteria.erase(entry) : std::next(entry);
}

std::vector<int> IdsWith(const CardManager::OtherPlayersCards& cards, int CardSummaryObject::*count,
                         int least) {
  std::vector<int> ids;
  for (const auto& [id, card] : cards)
    if (card.*count >= least) ids.push_back(id);
  return ids;
}

bool SpeaksOfCards(Criteria kind) {
  using enum Criteria;
  return IsOneOf(kind, FAVOURITES, NO_FAVOURITES, DUPLICATES, NO_DUPLICATES, PROTECTED, UNPROTECTED, OWNED,
                 UNOWNED);
}

}  // namespace

bool FilteredList::FiltersEnabled() const {
  return std::ranges::any_of(filterCriteraDictionary,
                             [](const auto& entry) { return !entry.second.permanent; });
}

int FilteredList::GetCountOfFilters() const {
  return static_cast<int>(std::ranges::count_if(filterCriteraDictionary, [](const auto& entry) {
    return !entry.second.IsOfScreen() && !entry.second.permanent;
  }));
}

bool FilteredList::IsPermanent(Criteria kind) const {
  const FilterCriteria* criterion = filterCriteraDictionary.Find(NameOf(kind));
  return criterion && criterion->permanent;
}

// When another player's cards came isn't known.
bool FilteredList::CanSortBy(SortCondition sort) const {
  return !otherUserCards || !IsOneOf(sort, SortCondition::RECEIVED, SortCondition::LAST_MODIFIED);
}

bool FilteredList::HasAnythingToClear() const {
  return currentSortingCondition != SortCondition::ID ||
         std::ranges::any_of(filterCriteraDictionary, [](const auto& entry) {
           return !entry.second.permanent && !entry.second.IsOfScreen();
         });
}

void FilteredList::ClearFilters() {
  EraseIf(filterCriteraDictionary, [](const auto& one) { return !one.permanent && !one.IsOfScreen(); });
  currentSortingCondition = SortCondition::ID;
}

void FilteredList::RemovePermanentCriteria() {
  EraseIf(filterCriteraDictionary, [](const auto& one) { return one.permanent; });
}

std::vector<int> FilteredList::CardIdsFor(Criteria kind) const {
  using enum Criteria;
  if (IsOneOf(kind, FAVOURITES, NO_FAVOURITES)) {
    const Customer* player = Customer::Instance();
    return player ? player->favouriteCmids : std::vector<int>{};
  }
  const bool duplicates = IsOneOf(kind, DUPLICATES, NO_DUPLICATES);
  const bool owned = IsOneOf(kind, OWNED, UNOWNED);
  if (otherUserCards) {
    if (duplicates || owned) return IdsWith(*otherUserCards, &CardSummaryObject::c, duplicates ? 2 : 1);
    return IdsWith(*otherUserCards, &CardSummaryObject::p, 1);
  }
  const auto cards = CardSummaryManager::Instance();
  if (!cards) return {};
  if (duplicates) return cards->GetDuplicateCMIDs();
  return owned ? cards->GetOwnedCMIDs() : cards->GetProtectedCMIDs();
}

bool FilteredList::UpdateCardIds() {
  bool changed = false;
  for (auto& [name, criterion] : filterCriteraDictionary) {
    if (!SpeaksOfCards(criterion.criteriaEnum) || criterion.permanent) continue;
    std::vector<int> ids = CardIdsFor(criterion.criteriaEnum);
    if (ids == criterion.values) continue;
    criterion.values = std::move(ids);
    changed = true;
  }
  return changed;
}
