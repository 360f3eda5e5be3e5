#pragma once
#include "app/BackendRequest.h"
#include "battle/engine/records/BattleStatusResponse.h"
#include "battle/engine/records/BotRequestResponse.h"
#include "battle/requests/BattleResponses.h"

struct GameConfig;
struct GameOutcome;

// What the backend is told and asked about matches.

// How matches are counted.
enum class RatingChannel : int { League = 0, Casual = 1, Event = 2 };

// Begins a match that counts. Each player sends it, the host first:
//
//   Send<BattleStartRequest>(BattleStartRequest::Match{.gameID = id, .host = true, .oppCustId = 100002, ...})
struct BattleStartRequest : BackendRequest<BattleStartResponse> {
  struct Match {
    std::string gameID;
    bool host = false;
    bool ai = false;  // the opponent is a bot
    bool friendGame = false;
    RatingChannel channel = RatingChannel::League;
    bool tutorial = false;
    int64_t oppCustId = 0;
    std::vector<int> deckUsed;                          // card model ids
    std::optional<BotRequestResponse> botResponseData;  // the bot, as the backend chose it
  };
  explicit BattleStartRequest(const Match& match);

 protected:
  BattleStartRequest(const std::string& gameID, const Json& body);
  bool StillWanted() const override;  // not when the player has gone meanwhile

 private:
  const std::string gameID;
};

// The same in few words, for matches of the league: between two players, and against a bot.
struct MultiplayerBattleStartRequest : BattleStartRequest {
  MultiplayerBattleStartRequest(const std::string& gameID, bool host);
};
struct BotBattleStartRequest : BattleStartRequest {
  BotBattleStartRequest(const std::string& gameID, int64_t botCustId);
};

// Reports how a match ended. Repeating it is safe: the backend pays once, and then answers the same.
struct BattleEndRequest : BackendRequest<BattleEndResponse> {
  // The backend counts the match the other way round; the report is sent again with the other result.
  static constexpr int youLost = 345, youWon = 346;
  static constexpr int youDisconnected = 349;

  struct Report {
    std::string gameID;
    bool conceded = false, opponentConceded = false, opponentDisconnected = false;
    bool host = false;
    bool won = false;
    std::vector<int> deckUsed;
  };
  static Json BodyOf(const Report& report, const GameOutcome& outcome);
  BattleEndRequest(const std::string& gameID, const Json& body);
  BattleEndRequest(const Report& report, const GameOutcome& outcome)
      : BattleEndRequest(report.gameID, BodyOf(report, outcome)) {}

  void Succeeded() override;  // the player's ratings follow, whenever the result was delivered

 protected:
  void HandleRequestError(const WebRequest& request) override;
};

// Whether a match was counted, and who won it. Who asks can do without the answer.
struct BattleStatusRequest : BackendRequest<BattleStatusResponse> {
  explicit BattleStatusRequest(const std::string& gameID)
      : BackendRequest(WebRequest::Get("battle/status/{}", gameID)) {
    isQuiet = true;
  }
};

// The same while the match goes on: it is soon asked again, and no word may cover the table.
struct BattleQuestion : BackendRequest<BattleStatusResponse> {
  explicit BattleQuestion(const std::string& gameID);

 protected:
  bool StillWanted() const override { return false; }
};

// Ends a match that can't go on. Who asks tells the player.
struct BattleAbortRequest : BackendRequest<> {
  static constexpr int isDecided = 335;  // the backend knows who has won

  explicit BattleAbortRequest(const std::string& gameID, const Json& gameData = Json::object())
      : BackendRequest(WebRequest::Post("battle/abort/{}", gameID).Body(gameData)) {
    isQuiet = true;
  }
};

// A bot about as strong as the player. Both strengths are times ten.
struct BattleBotRequest : BackendRequest<BotRequestResponse> {
  BattleBotRequest(int64_t eloRating, int64_t ratingChannelId, int deckStrength, int deckThreshold);
  void Succeeded() override;

 protected:
  bool StillWanted() const override;

 private:
  const std::shared_ptr<const GameConfig> match;  // that it is for
};

// The player's matches on one channel.
struct MultiplayerSummaryRequest : BackendRequest<MultiplayerSummaryResponse> {
  explicit MultiplayerSummaryRequest(RatingChannel channel)
      : BackendRequest(WebRequest::Get("battle/multiplayer/summary/me/{}", static_cast<int>(channel))),
        channel(channel) {}
  void Succeeded() override;  // the player's counts and ratings follow

 private:
  const RatingChannel channel;
};
