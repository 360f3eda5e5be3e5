#include "onboarding/FirstRun.h"

#include <algorithm>

#include "account/Customer.h"
#include "services/Services.h"

namespace {
DataReference Node(const char* member) {
  const std::string node = "prefs/" + Customer::Instance()->firebaseUID + "/firstRun/";
  return Services::Current().database.Reference(node + member);
}
}  // namespace

FirstRun& FirstRun::Get() { return Customer::Instance()->Get<FirstRun>(); }

void FirstRun::SetPosition(int value) {
  position = value;
  Node("position").Set(value);
}

void FirstRun::SetStarterPack(int task) {
  starterPack = task;
  Node("starterPack").Set(task);
}

void FirstRun::Follow() {
  Node("position").On(DataEvent::Value, Customer::Instance(), [this](const DataSnapshot& now) {
    if (now.value.is_number_integer()) position = std::max(position, std::optional(now.value.get<int>()));
  });
}
