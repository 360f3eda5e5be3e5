#include "collection/viewer/InfoModalStatus.h"

#include "app/LocalisationManager.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/data/Records.h"
#include "services/Services.h"

namespace {

constexpr const char* stateKey = "card_info_state";
constexpr const char* orderKey = "card_info_order";

// The panels by their ids, from assets/cardInfo.json.
struct StateData {
  std::string name, nameFallback, description, descriptionFallback;
  template <class V>
  void Members(V&& v) {
    v("name", name);
    v("nameFallback", nameFallback);
    v("description", description);
    v("descriptionFallback", descriptionFallback);
  }
};
struct CardInfoStateData {
  std::vector<StateData> stateData;
  template <class V>
  void Members(V&& v) {
    v("stateData", stateData);
  }
};
const std::vector<StateData>& Table() {
  static const auto data =
      FromJson<CardInfoStateData>(ParseJson(ReadFile(ProjectRoot() / "assets/cardInfo.json")));
  return data.stateData;
}

constexpr std::array movable{InfoModalStatus::Ability, InfoModalStatus::Tags,
                             InfoModalStatus::FusionIngredients};

// What the device remembers; nothing when it makes no sense.
template <class T>
T Remembered(const char* key) {
  try {
    const auto json = TryParseJson(Services::Current().preferences.GetText(key));
    return json ? FromJson<T>(*json) : T{};
  } catch (const DataError&) {
    return {};
  }
}

template <class T>
void Remember(const char* key, const T& value) {
  Services::Current().preferences.SetText(key, JsonText(ToJson(value)));
}

}  // namespace

InfoModalStatus::Description InfoModalStatus::GetDescription(int id) {
  const StateData& panel = Table().at(static_cast<size_t>(id));
  const auto& text = LocalisationManager::GetLocalisedText;
  return {text(panel.name, panel.nameFallback), text(panel.description, panel.descriptionFallback)};
}

OrderedMap<int, bool> InfoModalStatus::States() {
  auto states = Remembered<OrderedMap<int, bool>>(stateKey);
  for (int id = 0; id < static_cast<int>(Table().size()); ++id) states.emplace(id, true);
  return states;
}

bool InfoModalStatus::GetState(int id) {
  const OrderedMap<int, bool> states = States();
  const bool* shown = states.Find(id);
  return !shown || *shown;
}

void InfoModalStatus::SetState(int id, bool shown) {
  OrderedMap<int, bool> states = States();
  states[id] = shown;
  Remember(stateKey, states);
}

std::vector<int> InfoModalStatus::Order() {
  std::vector<int> order;
  const auto add = [&](int id) {
    if (std::ranges::count(movable, id) == 1 && std::ranges::count(order, id) == 0) order.push_back(id);
  };
  std::ranges::for_each(Remembered<std::vector<int>>(orderKey), add);
  std::ranges::for_each(movable, add);
  return order;
}

void InfoModalStatus::SetOrder(const std::vector<int>& ids) { Remember(orderKey, ids); }
