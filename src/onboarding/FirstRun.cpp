#include "onboarding/FirstRun.h"

#include "account/Customer.h"
#include "services/Services.h"

namespace {
void Write(const char* member, int value) {
  const std::string node = "prefs/" + Customer::Instance()->firebaseUID + "/firstRun/";
  Services::Current().database.Reference(node + member).Set(value);
}
}  // namespace

FirstRun& FirstRun::Get() { return Customer::Instance()->Get<FirstRun>(); }

void FirstRun::SetPosition(int value) {
  position = value;
  Write("position", value);
}

void FirstRun::SetStarterPack(int task) {
  starterPack = task;
  Write("starterPack", task);
}
