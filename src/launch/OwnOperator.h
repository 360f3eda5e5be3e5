#pragma once
#include <cstdint>
#include <filesystem>
#include <memory>

#include "engine/core/Routine.h"

class Operator;
class World;

// The operator inside the game. As long as the device has no room for it, the first screen says so, and each
// "Try again" there opens it anew.
class OwnOperator {
 public:
  OwnOperator(std::filesystem::path data, int64_t seasonLength);
  ~OwnOperator();  // after the game

  // Null when there is no room.
  Operator* Open(World& world);
  // Once the services are there.
  void Serve();

 private:
  const std::filesystem::path data;
  const int64_t seasonLength;
  std::filesystem::path damaged;  // where what could not be read has gone
  std::unique_ptr<Operator> host;

  void Join();
  Routine OpenLate();
  Routine TellOfDamage();
};
