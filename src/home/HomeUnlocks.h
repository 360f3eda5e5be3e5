#pragma once
#include <span>
#include <string>

class Customer;

// A place of the game that opens once a player has come so far: with a lock on its button before, and a small
// feast on the day it opens.
struct HomeUnlock {
  const char* name;     // by which its button is found, and remembered that it was closed
  const char* title;    // a localisation key, as the next two
  const char* joy;      // what the feast says
  const char* picture;  // a sprite
  bool (*isOpen)(const Customer& player);
  int (*level)();   // at which it opens; may be 0
  void (*enter)();  // or says what is missing

  static std::span<const HomeUnlock> All();
  static const HomeUnlock* Find(std::string_view name);
  // One that was closed when the player was here last, and is open now; each comes up once.
  static const HomeUnlock* TakeNew(const Customer& player);
};
