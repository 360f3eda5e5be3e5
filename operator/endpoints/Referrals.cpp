#include "engine/data/Files.h"
#include "engine/data/Random.h"
#include "engine/data/Unicode.h"
#include "operator/Blocks.h"
#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

// Players who bring in others. What it gives stands in rewards.json.
namespace {

constexpr std::string_view letters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";  // none that look alike
enum Problem { unknownCode = 206, alreadyDone = 209, notAllowed = 211 };

class Referrals {
 public:
  explicit Referrals(Operator& host)
      : host(host), rewards(ParseJson(ReadFile(host.Files() / "competition/rewards.json"))) {
    host.store.Define(R"(
      CREATE TABLE IF NOT EXISTS referralCode (customer INTEGER PRIMARY KEY, code TEXT NOT NULL UNIQUE);
      CREATE TABLE IF NOT EXISTS referral (
        newcomer INTEGER PRIMARY KEY, referrer INTEGER NOT NULL, registered INTEGER NOT NULL,
        claimed INTEGER NOT NULL DEFAULT 0);
      CREATE INDEX IF NOT EXISTS referralByReferrer ON referral (referrer);
      CREATE TABLE IF NOT EXISTS referralStep (
        customer INTEGER, friends INTEGER, PRIMARY KEY (customer, friends)) WITHOUT ROWID)");
    host.store.DefineColumn("referral", "device", "TEXT NOT NULL DEFAULT ''");
    host.store.Define("CREATE INDEX IF NOT EXISTS referralByDevice ON referral (device)");
    host.store.DefineColumn("referral", "counts", "INTEGER NOT NULL DEFAULT 1");
  }

  Json Status(const Call& call) {
    Json steps = Json::array();
    for (const Json& step : content.at("steps")) {
      const int pack = step.at("pack");
      steps.push_back({{"threshold", step.at("friends")},
                       {"claimed", HasClaimed(call.customerId, step.at("friends")) ? 1 : 0},
                       {"rewardDscr", call.Localised("LK_" + host.packs.NameOf(pack))},
                       {"assets", {{"bg", host.packs.PictureOf(pack)}}}});
    }
    return {{"referralCode", CodeOf(call.customerId)},
            {"referCount", CountOf(call.customerId)},
            {"tiers", steps},
            {"unclaimed", FriendsOf(call.customerId, true)},
            {"expected", FriendsOf(call.customerId, false)}};
  }

  // Each player is brought once, by one other, and only while they are new. So is each device: who makes
  // one account after another gets no pack for them. The window in which the game offers it closes here, so
  // that it is closed also when the game never hears of the success.
  Json Register(const Call& call) {
    const std::string code = TypedCode(call.Part("code"));
    if (FindMember(rewards.at("codes"), code))
      throw Refusal(unknownCode, "A gift code",
                    call.Localised("LK_This is a gift code. Redeem it in the settings."));
    return Register(call,
                    host.store.Value<std::string>("SELECT customer FROM referralCode WHERE code = ?", code));
  }
  Json RegisterByName(const Call& call) {
    return Register(
        call, host.store.Value<std::string>("SELECT id FROM customer WHERE nickname = ?", call.Part("name")));
  }
  Json Register(const Call& call, const std::optional<std::string>& referrer) {
    const auto refuse = [&](int problem, const char* text) {
      return Refusal(problem, text, call.Localised("LK_" + std::string(text)));
    };
    if (host.identity.IsGuest(call.uid)) throw refuse(notAllowed, "Create an account first.");
    if (!referrer || host.robots.Find(*referrer) || IsBlockBetween(host.store, call.customerId, *referrer))
      throw refuse(unknownCode, "Nobody has this code.");
    if (*referrer == call.customerId) throw refuse(notAllowed, "This is your own code.");
    if (ReferrerOf(call.customerId)) throw refuse(alreadyDone, "You have used a friend's code already.");
    if (HasBrought(call.customerId, *referrer)) throw refuse(notAllowed, "You have invited this friend.");
    if (!IsNew(call)) throw refuse(notAllowed, "This is for new players.");
    if (IsDeviceKnown(call.customerId))
      throw refuse(notAllowed, "A friend's code was used on this device already.");
    host.store.Run(R"(INSERT INTO referral (newcomer, referrer, registered, device, counts)
                      SELECT id, ?, ?, device, 0 FROM customer WHERE id = ?)",
                   *referrer, call.now, call.customerId);
    host.database.Write(DataPath("cust_profiles/" + call.customerId + "/enter_referral_code_enabled_status"),
                        false, call.now);
    CountAsBrought(host, call.customerId, call.now);
    Json reward = Pack(call, content.at("newcomer"));
    reward["referrer"] = host.customers.NicknameOf(*referrer);
    return reward;
  }

  Json ClaimStep(const Call& call) {
    const int64_t friends = call.Number("friends");
    const Json& steps = content.at("steps");
    const auto step =
        std::ranges::find_if(steps, [&](const Json& one) { return one.at("friends") == friends; });
    if (step == steps.end() || CountOf(call.customerId) < friends) throw Refusal(404, "Not reached yet");
    if (HasClaimed(call.customerId, friends)) throw Claimed(call);
    host.store.Run("INSERT INTO referralStep VALUES (?, ?)", call.customerId, friends);
    return Pack(call, step->at("pack"));
  }

  // For one friend, by their customer id.
  Json ClaimFriend(const Call& call) {
    const std::string& newcomer = call.Part("newcomer");
    if (!host.store.Has("SELECT 1 FROM referral WHERE newcomer = ? AND referrer = ? AND counts", newcomer,
                        call.customerId))
      throw Refusal(404, "Nobody whom the player has brought");
    if (!host.store.Run("UPDATE referral SET claimed = 1 WHERE newcomer = ? AND claimed = 0", newcomer))
      throw Claimed(call);
    return Pack(call, content.at("friend"));
  }

 private:
  Operator& host;
  const Json rewards;
  const Json& content = rewards.at("referral");

  // Players type it, so it is short. It is made when it is asked for first, and stays.
  std::string CodeOf(const std::string& customer) {
    while (true) {
      if (auto code =
              host.store.Value<std::string>("SELECT code FROM referralCode WHERE customer = ?", customer))
        return *code;
      std::string code;
      for (int i = 0; i < 7; ++i) code += Chance().Pick(letters);
      host.store.Run("INSERT OR IGNORE INTO referralCode VALUES (?, ?)", customer, code);
    }
  }
  std::optional<std::string> ReferrerOf(const std::string& customer) {
    return host.store.Value<std::string>("SELECT referrer FROM referral WHERE newcomer = ?", customer);
  }
  // Whose reward waits, or those who don't count yet.
  Json FriendsOf(const std::string& referrer, bool count) {
    Json friends = Json::array();
    host.store.Each(
        [&](SQLite::Statement& row) {
          const std::string newcomer = row.getColumn(0);
          friends.push_back({{"custId", newcomer}, {"nickname", host.customers.NicknameOf(newcomer)}});
        },
        R"(SELECT newcomer FROM referral JOIN customer ON id = newcomer
           WHERE referrer = ? AND claimed = 0 AND counts = ? AND (counts OR NOT hasLeft)
           ORDER BY registered LIMIT 50)",
        referrer, count);
    return friends;
  }
  // Also by way of others: no circle of friends pays itself.
  bool HasBrought(const std::string& referrer, const std::string& customer) {
    return host.store.Has(
        R"(WITH RECURSIVE above (id) AS (SELECT referrer FROM referral WHERE newcomer = ?1
             UNION SELECT referrer FROM referral JOIN above ON newcomer = id)
           SELECT 1 FROM above WHERE id = ?2)",
        customer, referrer);
  }
  // The game asks for the code in a player's first three days; some begin to play later.
  bool IsNew(const Call& call) {
    constexpr int64_t week = 7 * 86'400'000;
    return host.store.Has("SELECT 1 FROM customer WHERE id = ? AND created > ?", call.customerId,
                          call.now - week);
  }
  bool IsDeviceKnown(const std::string& customer) {
    return host.store.Has("SELECT 1 FROM referral JOIN customer USING (device) WHERE id = ? AND device <> ''",
                          customer);
  }
  int64_t CountOf(const std::string& customer) {
    return host.store.Value<int64_t>("SELECT count(*) FROM referral WHERE referrer = ? AND counts", customer)
        .value_or(0);
  }
  bool HasClaimed(const std::string& customer, int64_t friends) {
    return host.store.Has("SELECT 1 FROM referralStep WHERE customer = ? AND friends = ?", customer, friends);
  }
  Json Pack(const Call& call, int model) {
    return host.packs.Reward(call.customerId, model, "referral", call.now);
  }
  static Refusal Claimed(const Call& call) {
    return {alreadyDone, "Claimed already", call.Localised("LK_You have this already.")};
  }
};

}  // namespace

void CountAsBrought(Operator& host, const std::string& newcomer, int64_t now) {
  const auto referrer = host.store.Value<std::string>(
      "SELECT referrer FROM referral WHERE newcomer = ? AND NOT counts", newcomer);
  if (!referrer || !host.trades.IsOpenTo(newcomer)) return;
  host.store.Run("UPDATE referral SET counts = 1 WHERE newcomer = ?", newcomer);
  host.alerts.Send(*referrer, {.type = Alerts::ReferralUsed, .sender = newcomer}, now);
}

void AddReferrals(Operator& host) {
  const auto referrals = std::make_shared<Referrals>(host);
  Router& router = host.router;
  router.Get("rewards/referral/tiered/status/{channel}",
             [=](Call& call) -> Response { return referrals->Status(call); });
  router.Get("rewards/referral/tiered/register/{channel}/{code}",
             [=](Call& call) -> Response { return referrals->Register(call); });
  router.Post("customers/referral/{name}",
              [=](Call& call) -> Response { return referrals->RegisterByName(call); });
  router.Get("rewards/referral/tiered/claim/{channel}/{friends}",
             [=](Call& call) -> Response { return referrals->ClaimStep(call); });
  router.Get("rewards/referrer/claim/{newcomer}",
             [=](Call& call) -> Response { return referrals->ClaimFriend(call); });
}
