#include "engine/data/Records.h"
#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

namespace {

Response Status(Call& call) {
  const MatchBook::Match match =
      call.host.matches.Ask(call.customerId, call.Part("game"), call.slow, call.now);
  const bool isOver = match.status == "COMPLETED";
  return Json{{"status", match.status},
              {"host", call.host.customers.NicknameOf(match.host)},
              {"guest", call.host.customers.NicknameOf(match.guest)},
              {"hostId", match.host},
              {"guestId", match.guest},
              {"hostWon", isOver && match.hostWon},
              {"guestWon", isOver && !match.hostWon}};
}

Response Summary(Call& call) {
  const int64_t number = call.Number("channel");
  if (number < 0 || number > 2) throw BadRequest("No such channel");
  const auto channel = static_cast<Channel>(number);
  const Season season = call.host.seasons.At(channel, call.now);
  const Standings::Rating rating = call.host.standings.RatingOf(call.customerId, channel);
  return Json{{"channel",
               {{"name", call.host.seasons.Title(channel, season.number, call.locale)},
                {"cost", Json::object()},
                {"attributes", call.host.seasons.Rules(channel, season.number, call.locale)}}},
              {"player",
               {{"total", rating.Played()},
                {"wins", rating.won},
                {"ratingElo", rating.elo},
                {"currentScore", call.host.standings.StandingOf(call.customerId, channel, call.now).score}}}};
}

}  // namespace

void AddBattles(Operator& host) {
  host.router.Post("battle/start/{game}", [](Call& call) -> Response {
    return call.host.matches.Start(call.customerId, call.Part("game"), call.Body(), call.locale, call.now);
  });
  host.router.Post("battle/end/{game}", [](Call& call) -> Response {
    Response answer =
        call.host.matches.End(call.customerId, call.Part("game"), call.Body(), call.slow, call.now);
    call.host.achievements.Look(call.customerId, call.locale, call.now);
    CountAsBrought(call.host, call.customerId, call.now);
    return answer;
  });
  host.router.Get("battle/status/{game}", Status);
  host.router.Post("battle/abort/{game}", [](Call& call) {
    return call.host.matches.Abort(call.customerId, call.Part("game"), ValueOr(call.Body(), "reason", ""),
                                   call.slow, call.now);
  });
  host.router.Get("battle/multiplayer/summary/me/{channel}", Summary);
}
