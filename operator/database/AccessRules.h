#pragma once
#include <functional>
#include <string>
#include <vector>

#include "operator/database/DataPath.h"

class DataTree;

// Whoever reads or writes the realtime database.
struct Visitor {
  std::string uid;         // empty: not signed in
  std::string customerId;  // empty: no session yet
};

// Decides by the table in AccessRules.cpp. A right at a place holds for all that lies below it.
bool MayRead(const Visitor& visitor, const DataPath& path);
// Judges a change to some places by comparing the tree before and after it: `change` is carried out in
// between, and the caller takes it back when the answer is no.
bool MayWrite(const Visitor& visitor, const std::vector<DataPath>& paths, DataTree& tree,
              const std::function<void()>& change);
// All that is a player's own.
std::vector<DataPath> PlacesOf(const Visitor& player);
