#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

class Customer;

// What players own by number. This is the one list of all that the game knows:
//
//   if (const Currency* gems = Currency::Find(Currency::gems)) player->*gems->balance += 5;
struct Currency {
  const char* id;
  const char* name;               // a localisation key without "LK_"
  int64_t Customer::*balance;     // null for experience, which the profile holds
  const char* counter = nullptr;  // the one of `CurrencyContainerController` that it flies into, if any

  static constexpr const char *coins = "0", *gems = "4000", *spins = "2001", *goldSpins = "2002",
                              *tradeTokens = "3000", *seasonPoints = "4010", *experience = "-1",
                              *money = "11";  // real: players have no balance of it

  std::string Icon() const { return std::string("Currency/") + id; }  // a sprite

  static std::span<const Currency> All();
  static const Currency* Find(std::string_view id);  // null for an unknown one
};
