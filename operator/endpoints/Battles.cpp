#include "engine/data/Records.h"
#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

namespace {

constexpr int opponentHasWon = 335;  // the game takes the match as lost

struct Battle {
  std::string host, guest, status;
  bool hostWon = false;
};

// Of a match that the caller plays in.
Battle Find(Call& call) {
  std::optional<Battle> battle;
  call.host.store.Each(
      [&](SQLite::Statement& row) {
        battle = {row.getColumn(0).getString(), row.getColumn(1).getString(), row.getColumn(2).getString(),
                  row.getColumn(3).getInt() != 0};
      },
      "SELECT host, guest, status, hostWon FROM battle WHERE id = ?", call.Part("game"));
  if (!battle || (battle->host != call.customerId && battle->guest != call.customerId))
    throw Refusal(404, "No such battle", {}, 404);
  return *battle;
}

Response Status(Call& call) {
  const Battle battle = Find(call);
  const bool isOver = battle.status == "COMPLETED";
  return Json{{"status", battle.status},
              {"host", call.host.customers.NicknameOf(battle.host)},
              {"guest", call.host.customers.NicknameOf(battle.guest)},
              {"hostId", battle.host},
              {"guestId", battle.guest},
              {"hostWon", isOver && battle.hostWon},
              {"guestWon", isOver && !battle.hostWon}};
}

// A match that was counted stays counted.
Response Abort(Call& call) {
  if (Find(call).status == "COMPLETED") throw Refusal(opponentHasWon, "The battle is over");
  call.host.store.Run("UPDATE battle SET status = 'VOID', reason = ? WHERE id = ?",
                      ValueOr(call.Body(), "reason", ""), call.Part("game"));
  return Json::object();
}

// What players did, for quests and achievements to count.
Response ReportTasks(Call& call) {
  const Json events = call.Body();
  if (!events.is_array()) throw BadRequest("Expected a list of events");
  for (const Json& event : events) {
    const std::string action = ValueOr(event, "action", "");
    if (action.empty()) throw BadRequest("An event needs an action");
    call.host.store.Run("INSERT INTO task_event VALUES (?, ?, ?, ?)", call.customerId, action,
                        JsonText(event), call.now);
  }
  return Json::array();  // the tasks that moved
}

}  // namespace

void AddBattles(Operator& host) {
  host.store.Define(
      "CREATE TABLE IF NOT EXISTS battle (id TEXT PRIMARY KEY, host TEXT NOT NULL, guest TEXT NOT NULL,"
      " status TEXT NOT NULL DEFAULT 'STARTED', hostWon INTEGER NOT NULL DEFAULT 0, reason TEXT);"
      "CREATE TABLE IF NOT EXISTS task_event (customer TEXT NOT NULL, action TEXT NOT NULL, event TEXT NOT "
      "NULL,"
      " time INTEGER NOT NULL)");
  host.router.Get("battle/status/{game}", Status);
  host.router.Post("battle/abort/{game}", Abort);
  host.router.Post("tasks/events", ReportTasks);
}
