#pragma once
#include <string>
#include <string_view>

class Customer;

// A place of the game that opens once a player has come so far. Its button has a lock until then.
struct HomeUnlock {
  const char* button;
  bool (*isOpen)(const Customer& player);
  int (*level)();  // at which it opens; 0 when it isn't a matter of levels

  static const HomeUnlock* Find(std::string_view button);
  // True once: it was closed when this player saw it last, and is open now.
  bool HasJustOpened(const Customer& player) const;
};
