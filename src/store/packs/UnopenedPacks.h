#pragma once
#include "store/packs/OpenPackData.h"

class Customer;

// The packs that wait for the signed-in player, as the live database has them.
//
//   OpenPackData::Open(Customer::Instance()->Get<UnopenedPacks>().waiting);
class UnopenedPacks : public Referable {
 public:
  explicit UnopenedPacks(const Customer& player);
  std::vector<OpenPackData::Pack> waiting;
  Event<> changed;
  std::optional<std::string> picture;  // of the first one, once it is known: a file key

 private:
  void Take(const Json& packs);
};
