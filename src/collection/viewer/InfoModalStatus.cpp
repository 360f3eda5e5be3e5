#include "collection/viewer/InfoModalStatus.h"

#include "engine/data/Json.h"
#include "engine/data/Records.h"
#include "services/Services.h"

namespace {

constexpr const char* stateKey = "card_info_state";
constexpr const char* orderKey = "card_info_order";

constexpr std::array<InfoModalStatus::Description, 4> table{{
    {"Shinies", "See your progression to make the card shiny"},
    {"Card Ability", "Split out the ability to make it more readable"},
    {"Tags", "Used for certain special abilities to trigger"},
    {"Fusion Ingredients", "See all the ingredients needed for that fusion card"},
}};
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

const InfoModalStatus::Description& InfoModalStatus::GetDescription(int id) {
  return table.at(static_cast<size_t>(id));
}

OrderedMap<int, bool> InfoModalStatus::States() {
  auto states = Remembered<OrderedMap<int, bool>>(stateKey);
  for (int id = 0; id < static_cast<int>(table.size()); ++id) states.emplace(id, true);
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
