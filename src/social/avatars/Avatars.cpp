#include "social/avatars/Avatars.h"

#include "account/Customer.h"
#include "account/PrefsHelper.h"
#include "app/AnalyticsManager.h"
#include "engine/data/Log.h"
#include "services/Services.h"

Answer<std::vector<std::string>> Avatars::Classic() {
  const Answer<std::vector<std::string>> keys;
  Services::Current().database.Reference("avatar").Read([keys](const DataSnapshot& list) {
    std::vector<std::string> read;
    try {
      if (list.Exists()) read = FromJson<std::vector<std::string>>(list.value);
    } catch (const DataError& error) {
      LogWarning("The avatars can't be read: {}", error.what());
    }
    keys(std::move(read));
  });
  return keys;
}

void Avatars::Wear(const std::string& key) {
  const Customer* player = Customer::Instance();
  if (!player || player->custId.empty() || key.empty()) return;
  AnalyticsManager::SendGenericAnalyticsEvent("avatar_change", {{"avatar_key", key}});
  if (!PrefsHelper::CheckTutorial("set_avatar")) PrefsHelper::SetGetStartedTaskComplete("set_avatar");
  Services::Current().database.Reference("cust_profiles/" + player->custId + "/avatar").Set(key);
}
