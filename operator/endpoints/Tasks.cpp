#include "engine/data/Records.h"
#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

namespace {

Response Triggers(Call& call) {
  std::vector<const TaskRule*> rules = call.host.quests.Rules();
  std::ranges::copy(call.host.achievements.Rules(), std::back_inserter(rules));
  return Json{{"expiration", 0}, {"triggers", TriggersOf(rules)}};
}

// What players did. Answers with the tasks that it has moved.
Response Report(Call& call) {
  const Json reported = call.Body();
  if (!reported.is_array()) throw BadRequest("Expected a list of events");
  for (const Json& event : reported) {
    const Json* details = FindMember(event, "actionData");
    if (ValueOr(event, "action", "").empty() || (details && !details->is_array()))
      throw BadRequest("An event needs an action and a list of details");
  }
  const Json events = call.host.deeds.Confirm(call.customerId, reported, call.now);
  Json updates = call.host.quests.Report(call.customerId, events, call.locale, call.now);
  for (Json& update : call.host.achievements.Report(call.customerId, events, call.locale, call.now))
    updates.push_back(std::move(update));
  // The match that teaches the game has no other report.
  call.host.achievements.Look(call.customerId, call.locale, call.now);
  if (std::ranges::any_of(updates, [](const Json& update) { return update["numNewCompletions"] > 0; }))
    call.host.customers.PossessionsChanged(call.customerId);
  return updates;
}

Response Claim(Call& call) {
  Json rewards = Json::array();
  for (const auto& code : FromJson<std::vector<std::string>>(call.Body()))
    rewards.push_back(call.host.quests.Claim(call.customerId, code, call.now));
  call.host.achievements.Look(call.customerId, call.locale, call.now);
  return rewards;
}

Response Star(Call& call) {
  call.host.favourites.CloseGaps(call.customerId, "achievement");
  for (const auto& [code, starred] : FromJson<OrderedMap<std::string, bool>>(call.Body()))
    call.host.achievements.Star(call.customerId, code, starred, call.now);
  return Json::object();
}

// One quest, where it stands among the others.
Response Detail(Call& call) {
  Json list = call.host.quests.List(call.customerId, call.locale, call.now);
  for (Json& section : list)
    for (const char* part : {"active", "unclaimed"}) {
      Json& quests = section.at(part);
      for (size_t i = quests.size(); i-- > 0;)
        if (quests[i].at("code") != call.Part("code")) quests.erase(i);
    }
  return list;
}

// Single achievements bring points, and these the rewards.
Response Nothing(Call&) { return Json::object(); }

}  // namespace

void AddTasks(Operator& host) {
  Router& router = host.router;
  router.Get("tasks/quests", [](Call& call) -> Response {
    return call.host.quests.List(call.customerId, call.locale, call.now);
  });
  // The season's alone, as sets of quests.
  router.Get("tasks/special-quests", [](Call& call) -> Response {
    const Json all = call.host.quests.List(call.customerId, call.locale, call.now);
    return Json::array({Json{{"special", all.at("special")}}});
  });
  router.Get("tasks/detail/{code}", Detail);
  router.Get("tasks/triggers", Triggers);
  router.Post("tasks/events", Report);
  router.Post("tasks/claim-rewards", Claim);
  router.Post("tasks/refresh", [](Call& call) -> Response {
    return call.host.quests.Refresh(call.customerId, call.request.body, call.locale, call.now);
  });

  router.Get("tasks/achievements", [](Call& call) -> Response {
    return call.host.achievements.List(call.customerId, call.locale, call.now);
  });
  router.Get("tasks/achievements/levels",
             [](Call& call) -> Response { return call.host.achievements.Levels(call.customerId); });
  router.Post("tasks/achievements/levels/claim-rewards", [](Call& call) -> Response {
    return call.host.achievements.ClaimLevel(call.customerId, FromJson<int64_t>(call.Body()), call.now);
  });
  router.Get("tasks/starred",
             [](Call& call) -> Response { return call.host.achievements.Starred(call.customerId); });
  router.Post("tasks/starred", Star);
  for (const char* path :
       {"{action}", "summary/{depth}", "claim/{action}/{threshold}", "claim/{action}/{threshold}/{key}"})
    router.Get(std::string("rewards/achievement/") + path, Nothing);
  router.Delete("rewards/achievement/activeChallenge/{action}", Nothing);
}
