#include "matches/GetBotDeckHelper.h"

#include "account/Customer.h"
#include "app/AppStaticData.h"
#include "app/RemoteConfigVariablesManager.h"
#include "battle/engine/records/GameStaticData.h"
#include "cards/db/DatabaseManager.h"
#include "cards/ownership/RWDeck.h"
#include "services/Services.h"

Answer<GetBotDeckHelper::Deck> GetBotDeckHelper::LoadBotDecks(const BotRequestResponse& bot,
                                                              const RWDeck& playersDeck) {
  const Answer<Deck> answer;
  const Customer* customer = Customer::Instance();
  const int played = customer && customer->gameWins > 0 ? customer->gamesPlayed : 0;
  GameStaticData::gameConfig->usingGhostDeck = false;
  if (played > RemoteConfigVariablesManager::GetIntVariable("fixedBotDeckGames")) {
    answer(GetBotDeck(bot, playersDeck));
    return answer;
  }
  const std::string node = played == 0 ? "tutorial_bot_deck" : fmt::format("easy_bot_deck_{}", played);
  Services::Current().database.Reference("tutorial_decks/" + node).Read([=](const DataSnapshot& snapshot) {
    Deck fixed;
    for (const Json& code : snapshot.value)
      if (code.is_string()) fixed.push_back(code);
    answer(fixed.empty() ? GetBotDeck(bot, playersDeck) : fixed);
  });
  return answer;
}

GetBotDeckHelper::Deck GetBotDeckHelper::GetBotDeck(const BotRequestResponse& bot,
                                                    const RWDeck& playersDeck) {
  const bool allowed =
      RemoteConfigVariablesManager::GetBoolVariable("useGhostDecks") && AppStaticData::Get().ghostBotDecks();
  if (!allowed || static_cast<int>(bot.deck.size()) != RWDeck::DeckSize())
    return GenerateBotDeck(playersDeck);
  if (GameStaticData::gameConfig) GameStaticData::gameConfig->usingGhostDeck = bot.ghost.has_value();
  return bot.deck;
}

GetBotDeckHelper::Deck GetBotDeckHelper::GenerateBotDeck(const RWDeck& playersDeck) {
  Deck deck;
  std::vector<int> taken;
  for (const auto& card : playersDeck.DeckCardModels()) {
    const CardModel match =
        card ? DatabaseManager::GetRandomCardModelWithStrengthValue(card->matchValue, taken) : nullptr;
    if (!match) continue;
    taken.push_back(match->id);
    deck.push_back(match->code);
  }
  return static_cast<int>(deck.size()) == RWDeck::DeckSize() ? deck : Deck();
}
