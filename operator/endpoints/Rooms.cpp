#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

// A player enters the match rooms with the connection over which their events are to come. What is asked in
// there goes straight to the desk: see Operator::AnswerAtOnce.
void AddRooms(Operator& host) {
  host.router.Put(
      "connections/{connection}/rooms",
      [](Call& call) {
        if (call.customerId.empty()) throw Refusal(403, "No session yet", {}, 403);
        call.host.database.connections.Check(call.Part("connection"), call.uid);
        call.host.rooms.Enter(call.Part("connection"), call.customerId, call.Text("version"));
        return Json(true);
      },
      Caller::Account);
}
