#include "operator/Customers.h"

#include "engine/data/Records.h"
#include "operator/Limits.h"
#include "operator/Nickname.h"
#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

namespace {

constexpr int nicknameRefused = 410;

void RequireSelf(const Call& call) {
  if (call.Part("customer") != call.customerId) throw Refusal(403, "Another player's account", {}, 403);
}

Response Summary(Call& call) {
  const std::string& customer = call.Part("customer");
  call.host.customers.Require(customer);
  const auto follows = [&](const std::string& follower, const std::string& followed) {
    return call.host.store.Has("SELECT 1 FROM follow WHERE follower = ? AND followed = ?", follower,
                               followed);
  };
  return Json{{"custId", customer},
              {"nickname", call.host.customers.NicknameOf(customer)},
              {"iFollow", follows(call.customerId, customer)},
              {"followsMe", follows(customer, call.customerId)},
              {"takesChallenges", !call.host.robots.Find(customer)}};
}

Response SetNickname(Call& call) {
  RequireSelf(call);
  const std::string name = call.Text("nickname");
  const auto refuse = [&](const std::string& why) {
    return Refusal(nicknameRefused, why, call.Localised("LK_" + why));
  };
  const std::string fault = FaultOfNickname(name, call.host.texts.RudeWords());
  if (!fault.empty()) throw refuse(fault);
  if (call.host.store.Has("SELECT 1 FROM customer WHERE nickname = ? AND id <> ?", name, call.customerId))
    throw refuse("Sorry, this nickname is already in use.");
  call.host.shares.Try(limits::newNames, call.customerId, call.now);
  call.host.store.Run("UPDATE customer SET nickname = ? WHERE id = ?", name, call.customerId);
  call.host.rooms.Rename(call.customerId, name);
  call.host.board.Rename(call.customerId, name, call.now);
  call.host.alerts.Rename(call.customerId, name, call.now);
  call.host.database.Write(DataPath("cust_profiles/" + call.customerId + "/nickname"), name, call.now);
  TellFriends(call.host, call.customerId);
  return Json{{"nickname", name}};
}

Response SetInfo(Call& call) {
  const Json info = call.Body();
  const std::string email = ValueOr(info, "email", ""), locale = ValueOr(info, "locale", "");
  if (email.size() + locale.size() > 300) throw BadRequest("No address is so long");
  call.host.store.Run("UPDATE customer SET email = ?, locale = ? WHERE id = ?", email, locale,
                      call.customerId);
  return Json::object();
}

Response Balances(Call& call) {
  call.host.customers.FillTradeTokens(call.customerId, call.now);
  RequireSelf(call);
  return call.host.customers.Balances(call.customerId, call.request.body.empty() ? Json() : call.Body());
}

}  // namespace

void AddCustomers(Operator& host) {
  host.router.Get("customers/{customer}/summary", Summary);
  host.router.Post("customers/{customer}/nickname", SetNickname);
  host.router.Post("customers/{customer}/currency", Balances);
  host.router.Put("customers/info", SetInfo);
}
