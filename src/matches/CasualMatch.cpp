#include "matches/CasualMatch.h"

#include "account/Customer.h"
#include "battle/engine/records/GameStaticData.h"
#include "cards/db/DatabaseManager.h"
#include "collection/decks/RWDeck.h"
#include "matches/BattleRequests.h"
#include "matches/GetBotDeckHelper.h"
#include "matches/PracticeBattle.h"

Routine CasualMatch::FindBot(bool& found, std::shared_ptr<GameConfig> league) {
  constexpr int64_t casualBots = 200;  // the rating channel that their strength is chosen by
  PracticeBattle::Prepare();
  const std::shared_ptr<GameConfig> config = GameStaticData::gameConfig;
  config->gameType = league ? GameStaticData::GameType::LEAGUE : GameStaticData::GameType::CASUAL;
  if (league) config->gameRules = league->gameRules;
  config->isPracticeGame = false;
  config->host = true;

  std::vector<int> cards;
  for (const std::string& code : GameStaticData::playerData->deck)
    cards.push_back(DatabaseManager::GetCardModelWithCode(code)->id);
  const RWDeck deck = RWDeck::CopyOf("", cards);
  const auto bot = co_await Send<BattleBotRequest>(
      league ? Customer::Instance()->leagueEloRating : Customer::Instance()->casualEloRating,
      league ? league->gameRules.rating_channel_id : casualBots, static_cast<int>(deck.GetStrength() * 10),
      0);
  if (!bot->succeeded) co_return;
  const GetBotDeckHelper::Deck botsDeck = co_await GetBotDeckHelper::LoadBotDecks(bot->answer, deck);
  if (botsDeck.empty()) co_return;

  PlayerData& opponent = *GameStaticData::opponentData;
  opponent.custId = std::to_string(bot->answer.customerId);
  opponent.nickname = bot->answer.nickname.empty() ? "YOLBOT" : bot->answer.nickname;
  opponent.rank = bot->answer.rank;
  opponent.isGhostBot = bot->answer.ghost.has_value();
  opponent.botResponseData = bot->answer;
  opponent.deck = botsDeck;
  const auto start = co_await Send<BattleStartRequest>(
      BattleStartRequest::Match{.gameID = config->gameID,
                                .host = true,
                                .ai = true,
                                .channel = league ? RatingChannel::League : RatingChannel::Casual,
                                .oppCustId = bot->answer.customerId,
                                .deckUsed = cards,
                                .botResponseData = bot->answer});
  found = start->succeeded;
}
