#pragma once
#include <string>
#include <vector>

#include "engine/data/OrderedMap.h"

// Which info panels the card viewer shows, and in which order. The device remembers both.
class InfoModalStatus {
 public:
  enum Id { Shinies = 0, Ability = 1, Tags = 2, FusionIngredients = 3 };
  struct Description {
    std::string name, description;  // in the player's language
  };
  static Description GetDescription(int id);

  static bool GetState(int id);
  static void SetState(int id, bool shown);
  // Of the panels that the player may move; each of them once.
  static std::vector<int> Order();
  static void SetOrder(const std::vector<int>& ids);

 private:
  static OrderedMap<int, bool> States();
};
