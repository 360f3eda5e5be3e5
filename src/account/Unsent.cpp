#include "account/Unsent.h"

#include "account/Customer.h"
#include "services/Services.h"

Unsent::Unsent(const Customer& player, const std::string& name) : key(player.custId + name) {
  if (const auto saved = TryParseJson(Services::Current().preferences.GetText(key)))
    kept = FromJson<OrderedMap<std::string, Json>>(*saved);
}

void Unsent::Keep(const std::string& id, const Json& body) {
  kept[id] = body;
  Save();
}

void Unsent::Forget(const std::string& id) {
  kept.erase(id);
  Save();
}

void Unsent::Save() const {
  Preferences& preferences = Services::Current().preferences;
  kept.empty() ? preferences.Delete(key) : preferences.SetText(key, JsonText(ToJson(kept)));
  preferences.Save();  // the game may be killed at any moment
}
