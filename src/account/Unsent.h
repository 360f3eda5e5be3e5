#pragma once
#include "engine/data/Json.h"
#include "engine/data/OrderedMap.h"

class Customer;

// What a player has done and the backend hasn't confirmed yet. It stays on the device, so that neither a lost
// connection nor a killed game loses it.
class Unsent {
 public:
  Unsent(const Customer& player, const std::string& name);

  const OrderedMap<std::string, Json>& All() const { return kept; }  // by id, oldest first
  void Keep(const std::string& id, const Json& body);
  void Forget(const std::string& id);

 private:
  const std::string key;  // of the device's preferences
  OrderedMap<std::string, Json> kept;
  void Save() const;
};
