#include <algorithm>

#include "engine/data/NumberStyle.h"
#include "engine/data/Records.h"
#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

// What players show of themselves, and what everybody sees of it.
namespace {

// --- Their favourites ---

bool HasCard(Call& call, const std::string& customer, const std::string& code) {
  const Catalogue::Card* card = call.host.catalogue->FindCard(code);
  return card && call.host.ownership.Cards(customer, card->id).count > 0;
}

// A card may have been given away since.
std::vector<std::string> FavouriteCards(Call& call, const std::string& customer) {
  std::vector<std::string> codes = call.host.favourites.Of(customer, "card");
  std::erase_if(codes, [&](const std::string& code) { return !HasCard(call, customer, code); });
  return codes;
}

// Takes {code: bool}, and answers with the codes in their places. What the player has no longer makes place.
Response SetFavourites(Call& call, const char* kind,
                       bool (*has)(Call&, const std::string&, const std::string&)) {
  Favourites& favourites = call.host.favourites;
  for (const std::string& code : favourites.Of(call.customerId, kind))
    if (!has(call, call.customerId, code)) favourites.Set(call.customerId, kind, code, false);
  favourites.CloseGaps(call.customerId, kind);
  for (const auto& [code, favourite] : FromJson<OrderedMap<std::string, bool>>(call.Body())) {
    if (favourite && !has(call, call.customerId, code)) throw Refusal(404, "The player doesn't have this");
    favourites.Set(call.customerId, kind, code, favourite, Favourites::places);
  }
  return ToJson(favourites.Of(call.customerId, kind));
}

// --- What others see ---

Json Avatars(Call& call, const std::vector<std::string>& keys) {
  Json avatars = Json::array();
  for (const std::string& key : keys)
    if (const Catalogue::Cosmetic* avatar = call.host.ownership.FindCosmetic(key)) {
      const Json record = call.host.catalogue->Record(*avatar, call.locale);
      avatars.push_back({{"code", key}, {"name", record["attributes"]["name"]}});
    }
  return avatars;
}

// Players write its key themselves, so it must be one that they have.
std::string BackgroundOf(Call& call, const std::string& customer, const Json& profile) {
  const std::string key = ValueOr(profile, "background", "");
  const bool isEverybodys =
      (key.size() == 1 && key >= "1" && key <= "9") || key == "brandedHomeScreenBackground";
  return isEverybodys || call.host.ownership.HasCosmetic(customer, key, "background") ? key : "";
}

// Null while it is hidden, and before the end of the first match: an opponent may be looking.
Json LastDeck(Call& call, const std::string& customer) {
  const auto deck = call.host.store.Value<std::string>(
      R"(SELECT side.deck FROM battleSide side JOIN battle ON battle.id = side.battle
         JOIN customer ON customer.id = CAST(side.customer AS INTEGER) AND customer.showsDeck
         WHERE side.customer = ?1 AND battle.guest <> '0' AND battle.status = 'COMPLETED'
           AND side.started >= ifnull((SELECT started FROM battleSide WHERE customer = ?1
                                       ORDER BY started DESC LIMIT 1 OFFSET 1000), 0)
         ORDER BY side.started DESC LIMIT 1)",
      customer);
  Json codes = Json::array();
  for (const Json& id : deck ? ParseJson(*deck) : Json())
    if (const auto* card = id.is_number_integer() ? call.host.catalogue->FindCard(id.get<int>()) : nullptr)
      codes.push_back(card->code);
  return codes.empty() ? Json() : codes;
}

Json Stats(Call& call, const std::string& customer) {
  Json stats = Json::array();
  const auto add = [&](const char* type, const char* name, const std::string& value) {
    stats.push_back({{"name", call.Localised(std::string("LK_") + name)}, {"type", type}, {"value", value}});
  };
  const auto [played, won] = call.host.deeds.MatchesOf(customer);
  const NumberStyle& numbers = NumberStyle::Of(call.locale);
  add("wins", "Matches won", numbers.Grouped(won));
  if (played > 0) add("winRate", "Win rate", numbers.Percent((won * 100 + played / 2) / played));
  const auto all =
      std::ranges::count_if(call.host.catalogue->Cards(), [](const auto& card) { return !card->withdrawn; });
  const Robots::Robot* robot = call.host.robots.Find(customer);
  const auto cards =
      robot ? robot->Cards(all) : std::ranges::count_if(call.host.catalogue->Cards(), [&](const auto& card) {
        return !card->withdrawn && call.host.ownership.Cards(customer, card->id).count > 0;
      });
  if (cards > 0) add("cards", "Cards collected", fmt::format("{}/{}", cards, all));
  if (const Seasons::Tier* tier = call.host.standings.BestTier(customer, Channel::League))
    add("league", "Best league", call.Localised(tier->name));
  return stats;
}

// The operator's own players have no days behind them, but a level that tells of many. It is always the same.
void ShowRobot(Call& call, const Robots::Robot& robot, Json& profile) {
  const Robots& robots = call.host.robots;
  const int level = profile["level"];
  Random random(static_cast<uint64_t>(robot.id));
  const auto some = [&](const std::vector<std::string>& keys) {
    return random.Pick(keys, 1 + random.Index(Favourites::places));
  };
  const std::vector<std::string> backgrounds = robots.CosmeticsAt(level, "background");
  const std::vector<std::string> deck =
      robots.DeckWorth(200 + static_cast<int64_t>(250 * robot.skill), random);
  profile["background"] = random.Pick(backgrounds);
  profile["lastPlayedDeck"] = deck;
  profile["favoriteCards"] = some(deck);
  profile["favoriteAvatars"] = Avatars(call, some(robots.CosmeticsAt(level, "avatar")));
  const auto entered = call.host.store.Value<int64_t>("SELECT created FROM customer WHERE id = ?", robot.id);
  profile.update(call.host.achievements.ShownAt(level, *entered / 1000, random, call.locale));
}

Response Profile(Call& call) {
  const std::string& customer = call.Part("customer");
  call.host.customers.Require(customer);
  const Json live = call.host.database.Read(DataPath("cust_profiles/" + customer));
  Json profile = call.host.achievements.ShownBy(customer, call.locale);
  profile["username"] = call.host.customers.NicknameOf(customer);
  profile["rank"] = ValueOr(live, "rank", "");
  profile["level"] = ValueOr(live, "level", 1);
  profile["nameColor"] =
      call.host.store.Value<std::string>("SELECT nameColour FROM customer WHERE id = ?", customer)
          .value_or("");
  profile["background"] = BackgroundOf(call, customer, live);
  profile["deckVisible"] = call.host.store.Has("SELECT 1 FROM customer WHERE id = ? AND showsDeck", customer);
  profile["lastPlayedDeck"] = LastDeck(call, customer);
  profile["favoriteCards"] = FavouriteCards(call, customer);
  profile["favoriteAvatars"] = Avatars(call, call.host.favourites.Of(customer, "avatar"));
  profile["stats"] = Stats(call, customer);
  if (const Robots::Robot* robot = call.host.robots.Find(customer)) ShowRobot(call, *robot, profile);
  return profile;
}

Response SetNameColour(Call& call) {
  if (call.Part("customer") != call.customerId) throw Refusal(403, "Another player's account", {}, 403);
  const std::string& colour = call.request.body;
  if (colour.size() != 6 || colour.find_first_not_of("0123456789ABCDEFabcdef") != std::string::npos)
    throw BadRequest("Expected a colour as RRGGBB");
  call.host.store.Run("UPDATE customer SET nameColour = ? WHERE id = ?", colour, call.customerId);
  return Json::object();
}

}  // namespace

void AddProfiles(Operator& host) {
  host.store.DefineColumn("customer", "nameColour", "TEXT NOT NULL DEFAULT ''");
  host.store.DefineColumn("customer", "showsDeck", "INTEGER NOT NULL DEFAULT 1");
  Router& router = host.router;
  router.Get("customers/{customer}/profile", Profile);
  router.Put("customers/{customer}/nickname/color", SetNameColour);
  router.Put("customers/deckVisibility", [](Call& call) -> Response {
    call.host.store.Run("UPDATE customer SET showsDeck = ? WHERE id = ?", FromJson<bool>(call.Body()),
                        call.customerId);
    return Json::object();
  });
  router.Post("cards/starred", [](Call& call) { return SetFavourites(call, "card", HasCard); });
  router.Post("noncon/favoriteAvatars", [](Call& call) {
    return SetFavourites(call, "avatar",
                         [](Call& asked, const std::string& customer, const std::string& key) {
                           return asked.host.ownership.HasCosmetic(customer, key, "avatar");
                         });
  });
}
