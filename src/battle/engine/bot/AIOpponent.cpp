#include "battle/engine/bot/AIOpponent.h"

#include "battle/engine/match/GameMaster.h"
#include "engine/data/Log.h"
#include "engine/data/Unicode.h"

namespace {

int ToInt(std::string_view text) { return ToNumber(text).value_or(-1); }

}  // namespace

AIOpponent::AIOpponent(GameMaster& gameMaster)
    : handAnalyzer(gameMaster.opponentPlayerValues),
      gameMaster(gameMaster),
      side(gameMaster.opponentPlayerValues) {}

void AIOpponent::InitialiseOpponent(const std::vector<std::string>& deck) {
  if (deckCodes.empty()) deckCodes = gameMaster.automatedDeckProperties.opponentDeck.value_or(deck);
  SetDifficulty();
  std::vector<std::shared_ptr<const RWCardModel>> models;
  for (const std::string& code : deckCodes) {
    if (code.empty()) continue;
    auto model = gameMaster.catalogue->GetCardModelWithCode(code);
    if (!model && ToInt(code) >= 0) model = gameMaster.catalogue->GetCardModel(ToInt(code));
    if (model) {
      models.push_back(std::move(model));
    } else {
      if (ToInt(code) < 0) LogError("Invalid code: {}", code);
      LogError("CM in opponentDeck is null!");
    }
  }
  if (shuffle && cardsToPlayForTurn.empty()) gameMaster.random.Shuffle(models);
  for (auto& model : models)
    if (!side.FindCard(model->code)) side.CreateGameCard(std::move(model));
  handAnalyzer.LearnDeck();
}

// The first games are easier; then the bot is as strong as the player's results against it have made it.
void AIOpponent::SetDifficulty() {
  const BotDifficulty& settings = GameStaticData::multiplayerConfig.bot_difficulty;
  MatchServices& services = gameMaster.Services();
  const int games = std::max(services.Counts().gamesPlayed, 1);
  const bool isFixedDeck = games <= services.FixedBotDeckGames();
  const std::vector<float>& strengths = isFixedDeck ? settings.fixed_deck_difficulties : settings.game_number;
  if (GameStaticData::gameConfig->gameType == GameStaticData::GameType::TUTORIAL) {
    lowerBound = settings.tutorial;
  } else if (games <= static_cast<int>(strengths.size())) {
    lowerBound = strengths[games - 1];
  } else {
    lowerBound = services.BotDifficulty();
  }
  upperBound = std::min(lowerBound + settings.upper_diff, 1.0f);
}

AIOpponent::Plays AIOpponent::CardModelsToPlayForTurn() {
  const auto scripted = cardsToPlayForTurn.find(gameMaster.turnNumber + 3 * gameMaster.roundNumber);
  if (scripted != cardsToPlayForTurn.end() && !scripted->second.empty())
    return ScriptedPlays(scripted->second);

  handAnalyzer.CalculatePotentialPlays(gameMaster.random);
  const PotentialPlay* play = handAnalyzer.Choose(lowerBound, upperBound, gameMaster.random);
  Plays plays;
  for (size_t i = 0; play && i < play->cardsToPlay.size(); i++)
    plays.emplace_back(play->cardsToPlay[i], play->cardPositions[i]);
  return plays;
}

AIOpponent::Plays AIOpponent::ScriptedPlays(std::string_view indices) {
  Plays plays;
  int slot = 0;
  for (const auto part : std::views::split(indices, ',')) {
    const int index = ToInt(std::string_view(part.begin(), part.end()));
    const bool isKnown = index >= 0 && index < static_cast<int>(deckCodes.size()) && slot < 3;
    GameCard* card = isKnown ? side.FindCard(deckCodes[index]) : nullptr;
    if (card && card->position == CardPosition::IN_HAND) plays.emplace_back(card, slot);
    slot++;
  }
  return plays;
}
