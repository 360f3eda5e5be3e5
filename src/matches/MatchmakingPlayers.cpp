// What two opponents tell each other before a match, and the opponents that the operator plays itself.
#include <set>

#include "account/Customer.h"
#include "app/ShownName.h"
#include "battle/requests/BattleRequests.h"
#include "cards/db/DatabaseManager.h"
#include "cards/ownership/RWDeck.h"
#include "engine/data/Log.h"
#include "engine/data/Random.h"
#include "matches/GetBotDeckHelper.h"
#include "matches/MatchmakingManager.h"
#include "services/Services.h"

namespace {

// They become part of the addresses of pictures.
bool IsKey(const std::string& text) {
  return text.size() < 100 && std::ranges::all_of(text, [](char letter) {
           return (letter >= '0' && letter <= '9') || (letter >= 'A' && letter <= 'Z') ||
                  (letter >= 'a' && letter <= 'z') || letter == '_' || letter == '-';
         });
}

}  // namespace

void MatchmakingManager::SetCustomProperties(const Json& table) {
  if (!GameStaticData::playerData) GameStaticData::playerData = std::make_shared<PlayerData>();
  Populate(*GameStaticData::playerData, table);
  Services::Current().rooms->SetProperties(table);
}

void MatchmakingManager::CreatePlayerData() {
  const Customer& me = *Customer::Instance();
  const GameConfig& config = *GameStaticData::gameConfig;
  Json table = {{"nickname", me.nickname()},
                {"deck", me.deck->DeckCodes()},
                {"custId", me.custId},
                {"rank", me.custProfile.rank},
                {"xp", me.custProfile.xp}};
  if (config.host) table["rules"] = JsonText(ToJson(config.gameRules));
  table["cardBack"] = me.deck->CardBack();
  table["gameCardBack"] = me.deck->GameCardBack();
  table["deckSleeve"] = me.deck->Sleeve();
  table["homeBackgroundKey"] = Services::Current().preferences.GetText(me.custId + "_homeBackgroundKey");
  SetCustomProperties(table);
}

bool MatchmakingManager::ReadOpponent(const RoomPlayer& player, PlayerData& opponent) {
  Json known = Json::object();
  for (const char* name :
       {"nickname", "deck", "rank", "cardBack", "gameCardBack", "deckSleeve", "homeBackgroundKey", "rules"})
    if (const Json* value = FindMember(player.properties, name)) known[name] = *value;
  try {
    opponent = FromJson<PlayerData>(known);
  } catch (const DataError& error) {
    LogWarning("Opponent's properties: {}", error.what());
    return false;
  }
  opponent.custId = player.userId;  // the operator vouches for it
  opponent.nickname = ShownNameOfPeer(opponent.nickname);
  for (std::string* key :
       {&opponent.cardBack, &opponent.gameCardBack, &opponent.deckSleeve, &opponent.homeBackgroundKey})
    if (!IsKey(*key)) key->clear();
  const std::set<std::string> cards(opponent.deck.begin(), opponent.deck.end());
  return KeepsToInvitation(opponent.rules) && static_cast<int>(opponent.deck.size()) == RWDeck::DeckSize() &&
         cards.size() == opponent.deck.size() && std::ranges::all_of(cards, [](const std::string& code) {
           return DatabaseManager::GetCardModelWithCode(code) != nullptr;
         });
}

// --- Opponents that the operator plays ---

namespace {

// Strengths go to the backend times ten.
Sent<BattleBotRequest> AskForBot(const GameConfig& config, const Customer& me) {
  constexpr int64_t casualBots = 200;
  const bool isCasual = config.gameType == GameStaticData::GameType::CASUAL;
  const MatchmakingThresholds& curve = *GameStaticData::GetThreshold(config.gameType, "deck");
  return Send<BattleBotRequest>(
      MatchmakingManager::EloFor(config.gameType), isCasual ? casualBots : config.gameRules.rating_channel_id,
      static_cast<int>(me.deck->GetStrength() * 10), curve.ValueFor(me.custProfile.level) * 10);
}

std::shared_ptr<PlayerData> BotFrom(const BotRequestResponse& answer, const Customer& me) {
  Random random;
  auto bot = std::make_shared<PlayerData>();
  bot->isBot = true;
  bot->isGhostBot = answer.ghost && !answer.ghost->deck.empty();
  bot->botAvatar = fmt::format("av_{:02}", random.Int(1, 56));
  bot->custId = std::to_string(answer.customerId);
  bot->nickname = answer.nickname.empty() ? "YOLBOT" : answer.nickname;
  bot->rank = me.custProfile.rank;
  bot->botResponseData = answer;
  const int sleeve = random.Int(0, 34);
  bot->deckSleeve = sleeve == 0 ? DeckCosmetics::standardSleeve : fmt::format("newDeckImage{}", sleeve);
  return bot;
}

}  // namespace

Answer<std::shared_ptr<PlayerData>> MatchmakingManager::LoadBot() {
  const Answer<std::shared_ptr<PlayerData>> answer;
  StartRoutine(LoadBot(answer));
  return answer;
}

Routine MatchmakingManager::LoadBot(Answer<std::shared_ptr<PlayerData>> answer) {
  const Ref<Customer> me = Customer::Instance();
  const std::shared_ptr<GameConfig> config = GameStaticData::gameConfig;
  const auto isWanted = [&] { return me && config == GameStaticData::gameConfig; };
  config->isBotGame = true;
  const auto request = co_await AskForBot(*config, *me);
  if (!request->succeeded || !isWanted()) co_return answer(nullptr);
  CreatePlayerData();
  const auto bot = BotFrom(request->answer, *me);
  const DataSnapshot worn =
      co_await Services::Current().database.Reference("cust_profiles/" + bot->custId + "/avatar").Read();
  if (worn.value.is_string()) bot->botAvatar = worn.value.get<std::string>();  // as friends know it
  if (!isWanted()) co_return answer(nullptr);
  const GetBotDeckHelper::Deck deck = co_await GetBotDeckHelper::LoadBotDecks(request->answer, *me->deck);
  if (deck.empty() || !isWanted()) co_return answer(nullptr);
  bot->deck = deck;
  answer(bot);
}
