#include "engine/data/Files.h"
#include "engine/data/Random.h"
#include "engine/data/Records.h"
#include "engine/data/Unicode.h"
#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

// Packs for coming back, for spins, for new levels and for codes: what there is stands in rewards.json.
namespace {

constexpr int tooEarly = 210;
enum CodeProblem { unknownCode = 206, expired = 207, allGone = 208, claimed = 209 };

class Rewards {
 public:
  explicit Rewards(Operator& host)
      : host(host), content(ParseJson(ReadFile(host.Files() / "competition/rewards.json"))) {
    host.store.Define(R"(
      CREATE TABLE IF NOT EXISTS timedReward (
        customer INTEGER, channel INTEGER, claims INTEGER NOT NULL, next INTEGER NOT NULL,
        PRIMARY KEY (customer, channel)) WITHOUT ROWID;
      CREATE TABLE IF NOT EXISTS spin (id TEXT PRIMARY KEY, customer INTEGER NOT NULL, answer TEXT NOT NULL);
      CREATE TABLE IF NOT EXISTS levelReward (customer INTEGER, level INTEGER, PRIMARY KEY (customer, level));
      CREATE TABLE IF NOT EXISTS codeReward (code TEXT, customer INTEGER, PRIMARY KEY (code, customer)))");
  }

  // --- Once in a while ---

  Json PeriodChannels(const Call& call) {
    Json channels = Json::array();
    for (const Json& channel : content.at("period")) {
      if (!IsFor(call, channel)) continue;
      const Claims claims = ClaimsOf(call, channel);
      channels.push_back({{"id", channel.at("id")},
                          {"name", channel.at("name")},
                          {"nextReward", claims.next},
                          {"totalPeriod", PeriodOf(channel)},
                          {"number", NumberOf(channel, claims.count)},
                          {"nextNumber", NumberOf(channel, claims.count + 1)},
                          {"canClaim", claims.next <= call.now},
                          {"attributes", {{"assets", PicturesOf(channel)}}}});
    }
    return channels;
  }

  Json ClaimTimed(const Call& call) {
    const Json& channel = Find("period", call.Number("channel"));
    if (!IsFor(call, channel)) throw Refusal(404, "Another player's channel");
    const Claims claims = ClaimsOf(call, channel);
    if (claims.next > call.now) throw Refusal(tooEarly, "The next reward isn't due yet");
    const int64_t next = call.now + PeriodOf(channel);
    host.store.Run("INSERT OR REPLACE INTO timedReward VALUES (?, ?, ?, ?)", call.customerId,
                   channel.at("id").get<int>(), claims.count + 1, next);
    const int number = NumberOf(channel, claims.count);
    const bool isWheel = channel.at("isWheel");
    host.deeds.Saw(call.customerId, isWheel ? "spinWheel" : "claimReward");
    return {
        {"reward", isWheel ? Spin(call, channel)
                           : Pack(call, channel.at("packs").at(static_cast<size_t>(number) - 1), "daily")},
        {"nextReward", next},
        {"totalPeriod", PeriodOf(channel)},
        {"number", number}};
  }

  // --- For spins ---

  Json ConsumableChannels() {
    Json channels = Json::array();
    for (const Json& channel : content.at("consumable"))
      channels.push_back({{"id", channel.at("id")},
                          {"name", channel.at("name")},
                          {"attributes", {{"assets", channel.at("assets")}}}});
    return channels;
  }

  // Each claim has an id: told again, it is the same one.
  Json ClaimConsumable(const Call& call) {
    const std::string& id = call.Part("claim");
    if (const auto answer = host.store.Value<std::string>(
            "SELECT answer FROM spin WHERE id = ? AND customer = ?", id, call.customerId))
      return ParseJson(*answer);
    const Json& channel = Find("consumable", call.Number("channel"));
    host.customers.Charge(call.customerId, channel.at("currency"), 1);
    const Json reward = Spin(call, channel);
    host.deeds.Saw(call.customerId, "spinWheel");
    host.store.Run("INSERT INTO spin VALUES (?, ?, ?)", id, call.customerId, JsonText(reward));
    return reward;
  }

  // --- For levels ---

  Json UnclaimedLevels(const std::string& customer) {
    Json levels = Json::array();
    const int reached = host.customers.LevelOf(customer);
    for (int level = 2; level <= reached; ++level)
      if (!host.store.Has("SELECT 1 FROM levelReward WHERE customer = ? AND level = ?", customer, level))
        levels.push_back(level);
    return levels;
  }

  Json ClaimLevel(const Call& call) {
    const int64_t level = call.Number("level");
    const Json open = UnclaimedLevels(call.customerId);
    if (std::ranges::find(open, Json(level)) == open.end()) throw Refusal(404, "No reward for this level");
    host.store.Run("INSERT INTO levelReward VALUES (?, ?)", call.customerId, level);
    if (open.size() == 1)
      host.database.Write(DataPath("status_user/" + call.uid + "/reward/level"), nullptr, call.now);
    const Json row = host.database.Read(DataPath("level/" + std::to_string(level - 1)));
    return Pack(call, row.at("attributes").at("pack"), "level");
  }

  // --- For codes ---

  Json Redeem(const Call& call) {
    const std::string code = TypedCode(call.Part("code"));
    const Json* reward = FindMember(content.at("codes"), code);
    if (!reward) {
      const bool isFriends = host.store.Has("SELECT 1 FROM referralCode WHERE code = ?", code);
      throw Refusal(
          unknownCode, "No such code",
          isFriends ? call.Localised("LK_This is a friend's code. New players enter it under Friends.") : "");
    }
    if (call.now >= ValueOr(*reward, "until", INT64_MAX)) throw Refusal(expired, "The code has expired");
    if (host.store.Has("SELECT 1 FROM codeReward WHERE code = ? AND customer = ?", code, call.customerId))
      throw Refusal(claimed, "Claimed already");
    const auto claims = host.store.Value<int64_t>("SELECT count(*) FROM codeReward WHERE code = ?", code);
    if (claims.value_or(0) >= ValueOr(*reward, "mostClaims", INT64_MAX)) throw Refusal(allGone, "All gone");
    host.store.Run("INSERT INTO codeReward VALUES (?, ?)", code, call.customerId);

    Json packs = Json::array();
    for (const Json& model : reward->at("packs"))
      packs.push_back(
          {{"mid", JsonText(model)},
           {"ids", {std::to_string(host.packs.Grant(call.customerId, model.get<int>(), call.now))}}});
    const Json currency = reward->value("currency", Json::object());
    for (const auto& [id, amount] : currency.items()) host.customers.Pay(call.customerId, id, amount);
    return {{"packs", packs}, {"currency", currency}, {"cards", Json::array()}};
  }

 private:
  struct Claims {
    int count = 0;
    int64_t next = 0;  // when another one is due
  };

  Operator& host;
  const Json content;

  const Json& Find(const char* list, int64_t id) const {
    for (const Json& channel : content.at(list))
      if (channel.at("id") == id) return channel;
    throw Refusal(404, "No such channel");
  }
  // Each player has one wheel that turns by itself, some of them twice as often.
  bool IsFor(const Call& call, const Json& channel) const {
    const Json* isDoubled = FindMember(channel, "doubled");
    return !isDoubled ||
           *isDoubled == ValueOr(host.database.Read(DataPath("status_user/" + call.uid + "/flags")),
                                 "DOUBLE_REWARDS", false);
  }
  static int64_t PeriodOf(const Json& channel) { return channel.at("minutes").get<int64_t>() * 60'000; }
  // From 1, round and round.
  static int NumberOf(const Json& channel, int claims) {
    return claims % static_cast<int>(channel.at("packs").size()) + 1;
  }

  // Of the days; the game has its own wheels.
  Json PicturesOf(const Json& channel) const {
    if (channel.at("isWheel")) return channel.at("assets");
    Json pictures = Json::object();
    for (const Json& model : channel.at("packs"))
      pictures["day_0" + std::to_string(pictures.size() + 1)] =
          host.database.Read(DataPath("pack_model/" + JsonText(model))).at("assets").at("img");
    return pictures;
  }

  // One that is due later than after a whole period was claimed while the operator's clock was ahead.
  Claims ClaimsOf(const Call& call, const Json& channel) {
    Claims claims;
    host.store.Each(
        [&](SQLite::Statement& row) {
          claims = {row.getColumn(0), row.getColumn(1).getInt64()};
        },
        "SELECT claims, next FROM timedReward WHERE customer = ? AND channel = ?", call.customerId,
        channel.at("id").get<int>());
    if (claims.next > call.now + PeriodOf(channel)) claims.next = call.now;
    return claims;
  }

  Json Pack(const Call& call, int model, const char* source) {
    return host.packs.Reward(call.customerId, model, source, call.now);
  }

  // Also tells where the wheel stops.
  Json Spin(const Call& call, const Json& channel) {
    const Json& packs = channel.at("packs");
    const int index = Chance().Int(0, static_cast<int>(packs.size()));
    Json reward = Pack(call, packs.at(static_cast<size_t>(index)), "wheel");
    reward["count"] = packs.size();
    reward["index"] = index;
    return reward;
  }
};

}  // namespace

void AddRewards(Operator& host) {
  const auto rewards = std::make_shared<Rewards>(host);
  Router& router = host.router;
  router.Get("rewards/period/channels",
             [=](Call& call) -> Response { return rewards->PeriodChannels(call); });
  router.Get("rewards/period/claim/{channel}",
             [=](Call& call) -> Response { return rewards->ClaimTimed(call); });
  router.Get("rewards/consumable/channels", [=](Call&) -> Response { return rewards->ConsumableChannels(); });
  router.Get("rewards/consumable/claim/{channel}/{claim}",
             [=](Call& call) -> Response { return rewards->ClaimConsumable(call); });
  router.Get("rewards/level/unclaimed",
             [=](Call& call) -> Response { return rewards->UnclaimedLevels(call.customerId); });
  router.Get("rewards/level/claim/{level}",
             [=](Call& call) -> Response { return rewards->ClaimLevel(call); });
  router.Get("rewards/redeem/{code}", [=](Call& call) -> Response { return rewards->Redeem(call); });
}
