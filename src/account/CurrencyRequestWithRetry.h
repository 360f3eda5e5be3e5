#pragma once
#include <cstdint>
#include <functional>
#include <string>

#include "engine/core/Routine.h"

class Component;

// Waits for a payment that arrives at the backend on its own, such as the reward for an advert.
class CurrencyRequestWithRetry {
 public:
  // Asks once a second, at most ten times, until the balance is no longer the given one. The player's
  // balances are then up to date, and `block` hears true; it hears false after the last time or an error.
  // Ends with the caller.
  static RoutineHandle UpdateCurrencyWithRetry(Component& caller, std::string currencyIDToCheck,
                                               int64_t currentCurrencyCount, std::function<void(bool)> block);
};
