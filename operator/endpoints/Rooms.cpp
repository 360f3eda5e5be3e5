#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

// A player enters the match rooms with the connection over which their events are to come. What is asked in
// there goes straight to the desk: see Operator::PassOn.
void AddRooms(Operator& host) {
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
        call.host.rooms.Enter(call.Part("connection"), call.customerId, call.Text("version"),
                              std::move(avoided), call.host.customers.ShownNameOf(call.customerId));
        return Json(true);
      },
      Caller::Account);
}
