#include "benchmarks/Matches.h"

#include <cstdio>
#include <ctime>
#include <numeric>
#include <set>

#include "battle/engine/match/GameMaster.h"
#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "tests/battle/engine/TestCatalogue.h"

namespace {

struct Options {
  int games = 1000;
  uint64_t seed = 1;
  float difficulty = 0.9f;
  float opponent = 0.9f;
  bool verbose = false;
  bool idle = false;
  bool cards = false;
  bool starters = false;

  // Returns whether all arguments were understood.
  bool Read(const std::vector<std::string>& arguments) {
    for (size_t i = 0; i < arguments.size(); i++) {
      const std::string& name = arguments[i];
      const std::map<std::string, bool*> switches = {
          {"--verbose", &verbose}, {"--idle", &idle}, {"--cards", &cards}, {"--starters", &starters}};
      if (const auto found = switches.find(name); found != switches.end()) {
        *found->second = true;
        continue;
      }
      if (i + 1 == arguments.size()) return false;
      const std::string& value = arguments[++i];
      if (name == "--games")
        games = std::stoi(value);
      else if (name == "--seed")
        seed = std::stoull(value);
      else if (name == "--difficulty")
        difficulty = std::stof(value);
      else if (name == "--opponent")
        opponent = std::stof(value);
      else
        return false;
    }
    return true;
  }
};

struct Totals {
  int wins = 0, rounds = 0, turns = 0, suddenDeaths = 0, unfinished = 0;
  double slowestChoice = 0;  // milliseconds
  uint64_t checksum = 14695981039346656037u;

  void Add(int64_t value) { checksum = (checksum ^ static_cast<uint64_t>(value)) * 1099511628211u; }
  void Add(const PlayerValues& side) {
    for (const int value :
         {side.energyStartOfTurn, side.turnScore, side.bigshot, side.roundsWon, side.turnsWon})
      Add(value);
    for (const GameCard& card : side.playerCards) {
      Add(card.cardModel->id);
      Add(card.GetCurrentPower());
      Add(card.GetCurrentEnergy());
    }
  }
};

// Notes which abilities of which cards have acted on anything.
class AbilityWatch : public BattleView {
 public:
  void PrintIdle(const TestCatalogue& catalogue) const {
    int all = 0, idle = 0;
    for (const auto& card : catalogue.cards) {
      for (size_t i = 0; i < card->abilities.size(); i++, all++) {
        if (active.contains({card->code, i})) continue;
        idle++;
        fmt::print("never acts: ability {} of {}\n", i + 1, card->code);
      }
    }
    fmt::print("{} of {} abilities never acted\n", idle, all);
  }

 private:
  void ShowEffect(AbilityEffect& effect, BaseTargetable&) override {
    const GameAgent& agent = *effect.agentResponsible;
    if (agent.Card()) active.emplace(agent.Card()->cardModel->code, effect.ability - agent.abilities.data());
  }

  std::set<std::pair<std::string, size_t>> active;
};

// How often decks with a card win. A card that both sides have says nothing.
class CardBalance {
 public:
  void Add(const std::vector<std::string>& winners, const std::vector<std::string>& losers) {
    Add(winners, losers, true);
    Add(losers, winners, false);
  }

  // From the weakest to the strongest. Returns how many decide matches by themselves.
  int Print() const {
    constexpr double least = 42, most = 60;
    std::vector<std::pair<double, std::string>> rates;
    for (const auto& [code, record] : records) rates.emplace_back(100.0 * record.wins / record.games, code);
    std::ranges::sort(rates);
    for (const auto& [rate, code] : rates)
      fmt::print("{:5.1f}% of {:5} {}{}\n", rate, records.at(code).games, code,
                 rate < least  ? "  too weak"
                 : rate > most ? "  too strong"
                               : "");
    return static_cast<int>(std::ranges::count_if(
        rates, [](const auto& entry) { return entry.first < least || entry.first > most; }));
  }

 private:
  struct Record {
    int games = 0, wins = 0;
  };

  void Add(const std::vector<std::string>& deck, const std::vector<std::string>& other, bool won) {
    for (const std::string& code : deck) {
      if (std::ranges::find(other, code) != other.end()) continue;
      records[code].games++;
      records[code].wins += won;
    }
  }

  std::map<std::string, Record> records;
};

class MatchRunner {
 public:
  explicit MatchRunner(const Options& options) : options(options), random(options.seed) {
    clock.DriveByHand(0);
    for (const auto& card : catalogue.cards) codes.push_back(card->code);
  }

  void PlayGame(int number) {
    const auto deck = random.Pick(codes, 18);
    PlayGame(number, deck, random.Pick(codes, 18));
  }

  // The decks that new players choose from, each against each. Returns how many are too weak or too strong.
  int CompareStarters() {
    constexpr double least = 43, most = 57;
    const Json packs = ParseJson(ReadFile(ProjectRoot() / "operator/nodes/starter_packs.json")).at("packs");
    const size_t count = packs.size();
    std::vector<std::vector<double>> wins(count, std::vector<double>(count));
    int number = 0;
    for (size_t a = 0; a < count; a++)
      for (size_t b = 0; b < count; b++)
        for (int game = 0; a != b && game < options.games; game++) {
          const bool won = PlayGame(++number, packs[a].at("cards"), packs[b].at("cards"));
          (won ? wins[a][b] : wins[b][a]) += 50.0 / options.games;
        }
    int unfair = 0;
    for (size_t a = 0; a < count; a++) {
      const double average =
          std::accumulate(wins[a].begin(), wins[a].end(), 0.0) / static_cast<double>(count - 1);
      fmt::print("{:10}", packs[a].at("name").get<std::string>());
      for (size_t b = 0; b < count; b++) fmt::print("{:>5}", a == b ? "" : fmt::format("{:.0f}", wins[a][b]));
      fmt::print("  wins {:.1f}%\n", average);
      unfair += average < least || average > most;
    }
    return unfair;
  }

  bool PlayGame(int number, const std::vector<std::string>& deck, const std::vector<std::string>& other) {
    GameStaticData::gameConfig = std::make_shared<GameConfig>();
    GameStaticData::gameConfig->isBotGame = true;
    GameStaticData::gameConfig->gameID = std::to_string(number);
    GameStaticData::playerData = std::make_shared<PlayerData>();
    GameStaticData::playerData->deck = deck;
    GameStaticData::opponentData = std::make_shared<PlayerData>();
    GameStaticData::opponentData->custId = "bot";
    GameStaticData::opponentData->deck = other;
    GameMaster match(view, catalogue, services, clock, Random(random.Index(SIZE_MAX)));
    match.SetupGame();
    match.aiOpponent.lowerBound = match.aiOpponent.upperBound = options.opponent;
    HandAnalyzer player(match.myPlayerValues);
    player.LearnDeck();

    constexpr int mostTurns = 200;
    int turns = 0;
    while (!match.gameOver && turns < mostTurns) {
      clock.Advance(1.0 / 60);
      match.Update();
      if (!match.DragEnabled()) continue;
      turns++;
      totals.suddenDeaths += match.turnNumber == match.numberOfTurns;
      PlayTurn(match, player);
    }
    Count(match, number, turns);
    return GameStaticData::gameOutcome->gameWon;
  }

  void PrintIdleAbilities() const { view.PrintIdle(catalogue); }

  Totals totals;
  CardBalance balance;

 private:
  void PlayTurn(GameMaster& match, HandAnalyzer& player) {
    const std::clock_t start = std::clock();  // not the time that other programs take
    player.CalculatePotentialPlays(match.random);
    const PotentialPlay* play = player.Choose(options.difficulty, options.difficulty, match.random);
    totals.slowestChoice =
        std::max(totals.slowestChoice, 1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC);
    for (size_t i = 0; play && i < play->cardsToPlay.size(); i++)
      match.PlaceCard(*play->cardsToPlay[i], static_cast<CardInPlaySlot>(play->cardPositions[i]));
    match.PlayCards();
  }

  void Count(const GameMaster& match, int number, int turns) {
    const GameOutcome& outcome = *GameStaticData::gameOutcome;
    totals.wins += outcome.gameWon;
    const auto& [mine, theirs] =
        std::tie(GameStaticData::playerData->deck, GameStaticData::opponentData->deck);
    outcome.gameWon ? balance.Add(mine, theirs) : balance.Add(theirs, mine);
    totals.rounds += static_cast<int>(outcome.rounds.size());
    totals.turns += turns;
    totals.unfinished += !match.gameOver;
    totals.Add(match.myPlayerValues);
    totals.Add(match.opponentPlayerValues);
    if (!options.verbose) return;
    fmt::print("{:6} {} {}:{} in {} turns\n", number, outcome.gameWon ? "won " : "lost",
               match.myPlayerValues.roundsWon, match.opponentPlayerValues.roundsWon, turns);
  }

  const Options& options;
  const TestCatalogue catalogue = TestCatalogue::FromContent();
  std::vector<std::string> codes;
  AbilityWatch view;
  MatchServices services;
  Clock clock;
  Random random;
};

}  // namespace

int PlayMatches(const std::vector<std::string>& arguments) {
  Options options;
  if (!options.Read(arguments)) {
    fmt::print(
        "matches [--games N] [--seed S] [--difficulty 0..1] [--opponent 0..1] [--verbose] [--idle] "
        "[--cards] [--starters]\n");
    return 2;
  }
  // The log of thousands of matches is of no use, but for its errors.
  const LogListener showErrors([](LogLevel level, const std::string& text) {
    if (level == LogLevel::Error) fmt::print("{}\n", text);
  });
  if (!std::freopen("/dev/null", "w", stderr)) return 1;
  MatchRunner runner(options);
  if (options.starters) return runner.CompareStarters();
  const double start = Clock::RealSeconds();
  for (int game = 1; game <= options.games; game++) runner.PlayGame(game);
  const double seconds = Clock::RealSeconds() - start;

  if (options.idle) runner.PrintIdleAbilities();
  const Totals& totals = runner.totals;
  const int errors = LoggedErrors() + totals.unfinished;
  const int unbalanced = options.cards ? runner.balance.Print() : 0;
  if (options.cards) fmt::print("{} cards decide too much\n", unbalanced);
  fmt::print("{} games, {} won ({:.1f}%), {} rounds, {} turns, {} sudden deaths, {} errors\n", options.games,
             totals.wins, 100.0 * totals.wins / std::max(options.games, 1), totals.rounds, totals.turns,
             totals.suddenDeaths, errors);
  fmt::print("{:.0f} games a second, slowest choice {:.2f} ms, checksum {:016x}\n", options.games / seconds,
             totals.slowestChoice, totals.checksum);
  return errors + unbalanced == 0 ? 0 : 1;
}
