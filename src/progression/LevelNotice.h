#pragma once
#include "engine/core/Ref.h"

class Customer;

// Tells the signed-in player of each new level as soon as it is reached, wherever that is.
class LevelNotice : public Referable {
 public:
  explicit LevelNotice(Customer& player);

 private:
  Customer& player;
  int level;
  void Check();
};
