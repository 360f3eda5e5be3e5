#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

// A player enters the match rooms with the connection over which their events are to come. What is asked in
// there goes straight to the desk (see Operator::PassOn), but for those who let others go first.
void AddRooms(Operator& host) {
  host.router.Post(
      "connections/{connection}/rooms",
      [](Call& call) { return call.host.rooms.Take(call.Part("connection"), call.request.body, call.now); },
      Caller::Line);
  host.router.Put(
      "connections/{connection}/rooms",
      [](Call& call) {
        if (call.customerId.empty()) throw Refusal(403, "No session yet", {}, 403);
        call.host.database.connections.Check(call.Part("connection"), call.uid);
        std::set<std::string> avoided;  // whom the player has blocked, and who has blocked the player
        call.host.store.Each([&](SQLite::Statement& row) { avoided.insert(row.getColumn(0)); },
                             R"(SELECT CAST(blocked AS TEXT) FROM block WHERE customer = ?1
                                UNION SELECT CAST(customer AS TEXT) FROM block WHERE blocked = ?1)",
                             call.customerId);
        constexpr size_t longestVersion = 100;  // each room and each line keeps it
        const std::string version = call.Text("version");
        if (version.size() > longestVersion) throw BadRequest("This can't be a version");
        call.host.rooms.Enter(call.Part("connection"), call.customerId, version, std::move(avoided),
                              call.host.customers.ShownNameOf(call.customerId));
        return Json(true);
      },
      Caller::Account);
}
