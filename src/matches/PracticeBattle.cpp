#include "matches/PracticeBattle.h"

#include "account/Customer.h"
#include "battle/engine/records/GameStaticData.h"
#include "cards/ownership/CardSummaryManager.h"
#include "engine/core/World.h"
#include "engine/data/Random.h"
#include "services/UniqueId.h"

namespace {

constexpr size_t deckSize = 18;

std::vector<std::string> DeckFrom(const CardList& cards, Random& random) {
  std::vector<std::string> codes;
  for (const CardModel& card : random.Pick(cards, deckSize)) codes.push_back(card->code);
  return codes;
}

}  // namespace

void PracticeBattle::Prepare() {
  Random random;
  const auto owned = CardSummaryManager::Instance();
  const CardList all = DatabaseManager::GetAllCards();
  const CardList mine = owned ? owned->GetOwnedCardModels() : CardList();

  GameStaticData::ClearData();
  GameStaticData::gameConfig = std::make_shared<GameConfig>();
  GameConfig& config = *GameStaticData::gameConfig;
  config.gameID = UniqueId();
  config.gameType = GameStaticData::GameType::PRACTICE;
  config.isBotGame = config.isPracticeGame = true;
  GameStaticData::playerData = std::make_shared<PlayerData>();
  const Customer* player = Customer::Instance();
  GameStaticData::playerData->deck = player && player->deck && player->deck->DeckIsComplete()
                                         ? player->deck->DeckCodes()
                                         : DeckFrom(mine.size() >= deckSize ? mine : all, random);
  if (player) {
    GameStaticData::playerData->cardBack = player->cardBack;
    GameStaticData::playerData->gameCardBack = player->gameCardBack;
    GameStaticData::playerData->deckSleeve = player->deckImage;
  }
  GameStaticData::opponentData = std::make_shared<PlayerData>();
  PlayerData& bot = *GameStaticData::opponentData;
  bot.isBot = true;
  bot.custId = "bot";
  bot.nickname = "Bot";
  bot.botAvatar = "classic_avatar_robot";
  bot.deck = DeckFrom(all, random);
}

void PracticeBattle::Begin() {
  Prepare();
  World::Current().scenes.Load(GameStaticData::multiplayerConfig.gameSceneName);
}
