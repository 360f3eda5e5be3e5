#pragma once
#include "cards/filters/FilterCriteria.h"
#include "cards/model/RWCardModel.h"

// Whether one of the card's abilities is what an ABILITY (from option 2 on), ABILITY_TRIGGER, ABILITY_TARGET
// or ABILITY_DURATION criterion asks for.
bool HasAbilityFor(const RWCardModel& card, const FilterCriteria& criterion);
