#pragma once
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "engine/data/Json.h"

// The number of a name in a list of names; empty for an unknown one.
std::optional<int> NumberOf(std::span<const std::string_view> names, std::string_view name);
std::optional<int> NumberOfRarity(std::string_view name);

// What abilities may refer to.
struct AbilityReferences {
  std::function<bool(const std::string& code)> isCard, isCollection, isAlbum, isTag;
};

// Turns an effect of the content, which goes by names, into the ability object that the game reads, which
// goes by numbers. Whatever can't work in a battle is told to `report`.
Json TranslateAbility(const Json& effect, const AbilityReferences& references,
                      const std::function<void(const std::string& problem)>& report);
