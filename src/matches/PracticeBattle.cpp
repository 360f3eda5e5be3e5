#include "matches/PracticeBattle.h"

#include "account/Customer.h"
#include "app/AnalyticsManager.h"
#include "battle/engine/records/GameStaticData.h"
#include "cards/ownership/CardSummaryManager.h"
#include "engine/core/World.h"
#include "engine/data/Random.h"
#include "matches/MatchmakingManager.h"
#include "services/Services.h"
#include "services/UniqueId.h"
#include "ui/overlay/LoadingView.h"

namespace {

std::vector<std::string> AnyDeck(Random& random) {
  std::vector<std::string> codes;
  for (const CardModel& card : random.Pick(DatabaseManager::GetAllCards(), RWDeck::DeckSize()))
    codes.push_back(card->code);
  return codes;
}

std::shared_ptr<PlayerData> OwnBot() {
  Random random;
  const auto bot = std::make_shared<PlayerData>();
  bot->isBot = true;
  bot->custId = "bot";
  bot->nickname = "Bot";
  bot->botAvatar = "classic_avatar_robot";
  bot->deck = AnyDeck(random);
  return bot;
}

}  // namespace

void PracticeBattle::ChooseDeck(Customer& player) {
  if (player.deck && player.deck->DeckIsComplete()) return;
  const auto owned = CardSummaryManager::Instance();
  CardList cards = owned ? owned->GetOwnedCardModels() : CardList();
  const auto size = static_cast<size_t>(RWDeck::DeckSize());
  if (cards.size() < size) cards = DatabaseManager::GetAllCards();
  std::vector<int> ids;
  for (const CardModel& card : Random().Pick(cards, size)) ids.push_back(card->id);
  player.deck = RWDeck::CopyOf("", ids);
}

void PracticeBattle::Prepare() {
  GameStaticData::ClearData();
  GameStaticData::gameConfig = std::make_shared<GameConfig>();
  GameConfig& config = *GameStaticData::gameConfig;
  config.gameID = UniqueId();
  config.gameType = GameStaticData::GameType::PRACTICE;
  config.isBotGame = config.isPracticeGame = true;
  GameStaticData::playerData = std::make_shared<PlayerData>();
  if (Customer* player = Customer::Instance()) {
    ChooseDeck(*player);
    PlayerData& me = *GameStaticData::playerData;
    me.deck = player->deck->DeckCodes();
    me.Wear(*player->deck);
  }
  GameStaticData::opponentData = OwnBot();
}

Answer<std::shared_ptr<PlayerData>> PracticeBattle::FindBot() {
  constexpr double patience = 5;
  MatchmakingManager* manager = MatchmakingManager::Instance();
  const Answer<std::shared_ptr<PlayerData>> found;
  const auto takeOwn = [found, match = GameStaticData::gameConfig] {
    if (found.Ready()) return;
    if (match != GameStaticData::gameConfig) return found(nullptr);
    GameStaticData::gameConfig = std::make_shared<GameConfig>(*match);  // the other bot comes too late for it
    if (!GameStaticData::playerData) MatchmakingManager::CreatePlayerData();
    found(OwnBot());
  };
  manager->LoadBot().Then(manager, [=](const auto& bot) { bot ? found(bot) : takeOwn(); });
  manager->After(Services::Current().network->Reachable() ? patience : 0, takeOwn);
  return found;
}

void PracticeBattle::Begin() {
  const LeagueRules rules =
      GameStaticData::gameConfig ? GameStaticData::gameConfig->gameRules : LeagueRules();
  Prepare();
  GameStaticData::gameConfig->gameRules = rules;
  FindBot().Then(MatchmakingManager::Instance(), [loading = LoadingView()](const auto& bot) {
    if (!bot) return;
    GameStaticData::opponentData = bot;
    AnalyticsManager::GameStarted("practice", true, 0);
    World::Current().scenes.Load(GameStaticData::multiplayerConfig.gameSceneName);
  });
}
