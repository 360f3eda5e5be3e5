#pragma once
#include <cstdint>

class Customers;
class Store;

// A guest's key lasts for ever, and so does what they have reached. But guests cost nothing to invent:
// whoever came on one day only, never played, and wasn't seen for a year, is removed with all that they were
// given. Whoever has a name, experience, a match, a purchase, a friend or a shared deck stays.
class ForgottenGuests {
 public:
  ForgottenGuests(Store& store, Customers& customers) : store(store), customers(customers) {}

  // Looks at the next few accounts; all of them have their turn when it is called again and again.
  void Remove(int64_t now);

 private:
  Store& store;
  Customers& customers;
  int64_t looked = 0;  // up to this row
};
