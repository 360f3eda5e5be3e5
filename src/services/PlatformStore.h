#pragma once
#include <string>

#include "engine/data/OrderedMap.h"

// The shop of the phone's maker, in which things are paid with money. Here it is a list of prices, and all
// purchases are tests.
class PlatformStore {
 public:
  PlatformStore();
  static PlatformStore& Current();
  double PriceOf(const std::string& product) const;  // in euros; 0 for what it doesn't have

 private:
  OrderedMap<std::string, double> prices;
};
