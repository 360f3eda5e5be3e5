#include "battle/requests/BattleRequests.h"

#include "account/Customer.h"
#include "app/LocalisationManager.h"
#include "app/Localised.h"
#include "battle/engine/records/GameStaticData.h"
#include "services/Services.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

// Where the player keeps those of one kind of match.
struct Results {
  int Customer::*played;
  int Customer::*won;
  int64_t Customer::*rating;
  int64_t Customer::*score;
};

Results ResultsOf(RatingChannel channel) {
  if (channel == RatingChannel::League)
    return {&Customer::leagueGamesPlayed, &Customer::leagueGameWins, &Customer::leagueEloRating,
            &Customer::currentScore};
  if (channel == RatingChannel::Event)
    return {&Customer::eventGamesPlayed, &Customer::eventGameWins, &Customer::eventEloRating,
            &Customer::currentEventScore};
  return {&Customer::casualGamesPlayed, &Customer::casualGameWins, &Customer::casualEloRating, nullptr};
}

const char* SideOf(bool host) { return host ? "host" : "guest"; }

std::string CallerId() {
  const SignInAccount* account = Services::Current().signIn.Account();
  return account ? account->uid : "";
}

Json ShortBody(bool host, Json body = Json::object()) {
  body.update({{"friend", false},
               {"channel", RatingChannel::League},
               {"rules", 0},
               {"callerFirebaseId", CallerId()},
               {"pavix", SideOf(host)}});
  return body;
}

Json BodyOf(const BattleStartRequest::Match& match) {
  const Services& services = Services::Current();
  Json body = {{"ai_opponent", match.ai},
               {"ratingEloOpponentId", match.oppCustId},
               {"friend", match.friendGame},
               {"channel", match.channel},
               {"callerFirebaseId", CallerId()},
               {"pavix", SideOf(match.host)},
               {"tutorial", match.tutorial},
               {"photon_version", services.rooms->Me().version},
               {"app_version", services.device.version},
               {"deck", match.deckUsed}};
  if (match.ai) {
    const bool usesGhost = GameStaticData::gameConfig && GameStaticData::gameConfig->usingGhostDeck;
    body["ghost_deck"] = usesGhost;
    if (usesGhost && match.botResponseData) body["ghost"] = ToJson(match.botResponseData->ghost);
  }
  return body;
}

}  // namespace

BattleStartRequest::BattleStartRequest(const std::string& gameID, const Json& body)
    : BackendRequest(WebRequest::Post("battle/start/{}", gameID).Body(body)), gameID(gameID) {
  isQuiet = true;  // the search says what comes of it, and the next match may have begun
}

BattleStartRequest::BattleStartRequest(const Match& match)
    : BattleStartRequest(match.gameID, BodyOf(match)) {}

MultiplayerBattleStartRequest::MultiplayerBattleStartRequest(const std::string& gameID, bool host)
    : BattleStartRequest(gameID, ShortBody(host)) {}

BotBattleStartRequest::BotBattleStartRequest(const std::string& gameID, int64_t botCustId)
    : BattleStartRequest(gameID,
                         ShortBody(true, {{"ai_opponent", true}, {"ratingEloOpponentId", botCustId}})) {}

bool BattleStartRequest::StillWanted() const {
  return GameStaticData::gameConfig && GameStaticData::gameConfig->gameID == gameID;
}

BattleBotRequest::BattleBotRequest(int64_t eloRating, int64_t ratingChannelId, int deckStrength,
                                   int deckThreshold)
    : BackendRequest(WebRequest::Get("battle/multiplayer/bot/rating/{}/{}/{}/{}", ratingChannelId, eloRating,
                                     deckStrength, deckThreshold)),
      match(GameStaticData::gameConfig) {
  isQuiet = true;  // as above
}

bool BattleBotRequest::StillWanted() const { return match == GameStaticData::gameConfig; }

BattleQuestion::BattleQuestion(const std::string& gameID)
    : BackendRequest([&] {
        WebRequest question = WebRequest::Get("battle/status/{}", gameID);
        question.timeout = 5;
        return question;
      }()) {
  isQuiet = true;
}

Json BattleEndRequest::BodyOf(const Report& report, const GameOutcome& outcome) {
  return {{"won", report.won},
          {"pavix", SideOf(report.host)},
          {"conceded", report.conceded},
          {"opponentConceded", report.opponentConceded},
          {"opponentDisconnected", report.opponentDisconnected},
          {"deck", report.deckUsed},
          {"rounds", ToJson(outcome.rounds)},
          {"roundScores", ToJson(outcome.roundPlayerScores)},
          {"turnScores", ToJson(outcome.turnPlayerScores)}};
}

BattleEndRequest::BattleEndRequest(const std::string& gameID, const Json& body)
    : BackendRequest(WebRequest::Post("battle/end/{}", gameID).ChangesNothing().Body(body)) {
  isQuiet = true;  // the end screen says that the result waits; refusals are shown below
}

void BattleEndRequest::Succeeded() {
  Customer* player = Customer::Instance();
  if (!player || !answer.channel) return;
  const Results results = ResultsOf(static_cast<RatingChannel>(*answer.channel));
  if (answer.ratingElo) player->*results.rating = answer.ratingElo->newValue;
  if (answer.score && results.score) player->*results.score = answer.score->newValue;
}

void BattleEndRequest::HandleRequestError(const WebRequest& request) {
  // Who has won is told by the end screen.
  if (request.status != 400 || error.code == youLost || error.code == youWon) return;
  std::string text = GetErrorMessage(error);
  if (error.code == youDisconnected) text = Localised::Of("You disconnected!", youDisconnected);
  CanvasOverlay::ShowErrorMessage(text);
}

void MultiplayerSummaryRequest::Succeeded() {
  Customer* player = Customer::Instance();
  if (!player) return;
  const Results results = ResultsOf(channel);
  const MultiplayerSummaryPlayer& now = answer.player;
  // Matches of which the backend hasn't heard yet stay counted.
  const auto rise = [](int& known, int total, int& ofAll) {
    ofAll += std::max(total - known, 0);
    known = std::max(total, known);
  };
  rise(player->*results.played, now.total, player->gamesPlayed);
  rise(player->*results.won, now.wins, player->gameWins);
  player->*results.rating = now.ratingElo;
  if (results.score) player->*results.score = now.currentScore;
}

void BattleBotRequest::Succeeded() {
  if (answer.ghost && !answer.ghost->deck.empty()) answer.deck = answer.ghost->deck;
}
