#include "gallery/EndScreensPage.h"

#include "battle/requests/BattleRequests.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "matches/PracticeBattle.h"

namespace {

Registered<EndScreensPage> registered;

using GameType = GameStaticData::GameType;
using EndState = GameStaticData::GameEndState;
using WinCondition = GameOutcome::WinCondition;

RatingChannel ChannelOf(GameType type) {
  if (type == GameType::EVENT) return RatingChannel::Event;
  return type == GameType::LEAGUE || type == GameType::FRIEND ? RatingChannel::League : RatingChannel::Casual;
}

}  // namespace

const std::vector<EndScreensPage::Match>& EndScreensPage::Matches() {
  static const std::vector<Match> matches = {
      {"casual won", GameType::CASUAL, true, WinCondition::STANDARD, EndState::DEFAULT, {40, -12, 31, 8}},
      {"casual lost",
       GameType::CASUAL,
       false,
       WinCondition::STANDARD,
       EndState::DEFAULT,
       {-4, 9, -31, 8, -2}},
      {"league won", GameType::LEAGUE, true, WinCondition::STANDARD, EndState::DEFAULT, {12, 30, 7}},
      {"league lost", GameType::LEAGUE, false, WinCondition::STANDARD, EndState::DEFAULT, {-12, -3, 5, -7}},
      {"event won", GameType::EVENT, true, WinCondition::STANDARD, EndState::DEFAULT, {12, -30, 7, 1}},
      {"event lost", GameType::EVENT, false, WinCondition::STANDARD, EndState::DEFAULT, {-12, 30, -7, -1}},
      {"friend won", GameType::FRIEND, true, WinCondition::STANDARD, EndState::DEFAULT, {12, -30, 7, 1}},
      {"friend lost", GameType::FRIEND, false, WinCondition::STANDARD, EndState::DEFAULT, {-12, -30, -7}},
      {"conceded", GameType::CASUAL, false, WinCondition::CONCEDE, EndState::CONCEDED, {-12}},
      {"opponent left", GameType::LEAGUE, true, WinCondition::TIMEOUT, EndState::OPPONENT_DISCONNECTED, {5}},
      {"disconnected", GameType::CASUAL, false, WinCondition::TIMEOUT, EndState::DISCONNECTED, {5, -3}},
      {"practice", GameType::PRACTICE, true, WinCondition::STANDARD, EndState::DEFAULT, {5, 7, 30}},
  };
  return matches;
}

void EndScreensPage::Bind(Binder& bind) { bind("names", names); }

void EndScreensPage::Start() {
  for (const Match& match : Matches()) {
    Object& button = Templates::Create("Battle/CheatButton", *names);
    button.Child("label")->Get<Text>()->SetText(match.name);
    button.Get<Button>()->clicked.Add(this, [this, &match] { StartRoutine(End(match)); });
  }
}

Routine EndScreensPage::End(const Match& match) {
  PracticeBattle::Prepare();
  GameConfig& config = *GameStaticData::gameConfig;
  config.gameType = match.type;
  config.gameEndState = match.endState;
  config.isPracticeGame = match.type == GameType::PRACTICE;
  config.host = true;
  if (!config.isPracticeGame) {
    const auto bot = co_await Send<BattleBotRequest>(int64_t{1000}, int64_t{200}, 3000, 0);
    GameStaticData::opponentData->nickname = bot->answer.nickname;
    GameStaticData::opponentData->custId = std::to_string(bot->answer.customerId);
    co_await Send<BattleStartRequest>(BattleStartRequest::Match{.gameID = config.gameID,
                                                                .host = true,
                                                                .ai = true,
                                                                .friendGame = match.type == GameType::FRIEND,
                                                                .channel = ChannelOf(match.type),
                                                                .oppCustId = bot->answer.customerId});
  }
  GameStaticData::gameOutcome = std::make_shared<GameOutcome>();
  GameOutcome& outcome = *GameStaticData::gameOutcome;
  outcome.gameWon = match.won;
  outcome.winCondition = match.condition;
  for (size_t round = 0; round < match.leads.size(); round++)
    outcome.rounds[std::to_string(round)] = match.leads[round];
  Templates::Create("GameOutroAnimationViewV3", object());
}
