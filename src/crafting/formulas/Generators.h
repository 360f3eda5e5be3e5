#pragma once
#include <cstdint>
#include <string>

class Customer;

// The things that make crafting faster. Each is a currency, and its id is the currency's.
struct Generators {
  static constexpr int basic = 6000, instant = 6003;

  struct Kind {
    int id;
    const char* title;  // by localisation key
    const char* speed;
    const char *picture, *border, *icon;  // sprites
    const char* stream;                   // the colour of what rises from it at work
    int64_t Customer::*count;             // that the player has
  };
  // The basic one for a craft without any; null for an unknown one.
  static const Kind* Find(int id);

  // "01", "30" and "05" of so many seconds; the hours go on counting.
  struct ClockTime {
    explicit ClockTime(int64_t seconds);
    std::string hours, minutes, seconds;
    std::string Text() const { return hours + ":" + minutes + ":" + seconds; }
  };
};
