#pragma once
#include <cstdint>
#include <filesystem>
#include <memory>

#include "engine/core/Routine.h"

class Operator;
class World;

// The operator inside the game. Without room for it on the device it opens with the first screen, which says
// what is wrong, and tries again.
class OwnOperator {
 public:
  OwnOperator(std::filesystem::path data, int64_t seasonLength);
  ~OwnOperator();  // after the game

  // Null when there is no room.
  Operator* TryOpen(World& world);
  // Once the services are there.
  void Serve();

 private:
  const std::filesystem::path data;
  const int64_t seasonLength;
  std::filesystem::path damaged;  // where what could not be read has gone
  std::unique_ptr<Operator> host;

  void Open(World& world);
  void Join();
  Routine OpenLate();
  Routine TellOfDamage();
};
