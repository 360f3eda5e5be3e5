#pragma once
#include "battle/engine/match/GameMaster.h"
#include "tests/battle/engine/TestCatalogue.h"

// A battle without a screen, between two small casts whose hands are known:
//
//   the player    A B C D E in the hand, F in the deck
//   the opponent  Z Y X W V in the hand, U in the deck; plays Z Y X every turn
//
// Played left to right, A faces Z, B faces Y and C faces X. Cards cost 1 energy and have 10 power, except:
// D and W cost 3 and have 30. A D Z are of album SEA, B E Y of SPA, C F X of LOL; A and Z are tagged "Fish",
// B is RARE. Everything else can be set before the battle begins.
class TestBattle : private BattleView {
 public:
  TestCatalogue catalogue;
  LeagueRules rules;
  MatchServices services;
  Clock clock;
  int targetingLines = 0;
  std::vector<int> counted;                 // changes of the sides' counters, as they were shown
  std::string scored;                       // what abilities had changed when the last turn was scored
  std::function<void()> cardActed = [] {};  // each time, once both sides have placed theirs
  std::unique_ptr<GameMaster> match;

  TestBattle() {
    clock.DriveByHand(0);
    for (const char code : std::string("ABCDEFUVWXYZ")) {
      RWCardModel card;
      card.code = code;
      card.id = code;
      const bool isDear = card.code == "D" || card.code == "W";
      card.power = isDear ? 30 : 10;
      card.energy = isDear ? 3 : 1;
      card.albumKey = AlbumOf(code);
      card.collectionKey = card.albumKey + "1";
      if (code == 'A' || code == 'Z') card.tags = {"Fish"};
      if (code == 'B') card.rarity = 1;
      models[card.code] = std::move(card);
    }
    rules.collectionBoost = 0;
  }
  BattleView& View() { return *this; }

  RWCardModel& Card(const std::string& code) { return models.at(code); }
  // Members of a content file's effect, without the braces.
  TestBattle& Ability(const std::string& code, const std::string& effect) {
    Card(code).SetAbilityString(TestCatalogue::AbilityText(ParseJson("[{" + effect + "}]")));
    return *this;
  }

  // To the first moment in which cards can be placed.
  void Begin() {
    catalogue = {};
    for (auto& [code, card] : models) catalogue.Add(card);
    GameStaticData::gameConfig = std::make_shared<GameConfig>();
    GameStaticData::gameConfig->isBotGame = true;
    GameStaticData::gameConfig->gameID = "match";
    GameStaticData::gameConfig->gameRules = rules;
    GameStaticData::playerData = std::make_shared<PlayerData>();
    GameStaticData::playerData->deck = {"A", "B", "C", "D", "E", "F"};
    GameStaticData::opponentData = std::make_shared<PlayerData>();
    GameStaticData::opponentData->custId = "bot";
    GameStaticData::opponentData->deck = {"Z", "Y", "X", "W", "V", "U"};
    match = std::make_unique<GameMaster>(View(), catalogue, services, clock, Random(1));
    match->automatedDeckProperties.wontShufflePlayerDeck = true;
    match->automatedDeckProperties.arenaAlbumKeys = {"GEO", "GEO", "GEO", "GEO", "GEO"};
    for (int turn = 0; turn < 99; turn++) match->aiOpponent.cardsToPlayForTurn[turn] = opponentPlays;
    match->SetupGame();
    NextTurn();
  }

  std::string opponentPlays = "0,1,2";  // places in its deck, from left to right

  // Places cards from left to right and ends the turn; a "-" leaves a slot empty. Returns what abilities
  // changed.
  std::string Play(const std::string& codes) {
    if (!match) Begin();
    for (size_t slot = 0; slot < codes.size(); slot++)
      if (codes[slot] != '-') Place(codes.substr(slot, 1), static_cast<int>(slot));
    match->PlayCards();
    const std::string result = scored;
    NextTurn();
    return result;
  }
  bool Place(const std::string& code, int slot) {
    return match->PlaceCard(Mine(code), static_cast<CardInPlaySlot>(slot));
  }
  void TakeBack(const std::string& code) { match->TakeBackCard(Mine(code)); }
  GameCard& Mine(const std::string& code) { return *match->myPlayerValues.FindCard(code); }
  GameCard& Theirs(const std::string& code) { return *match->opponentPlayerValues.FindCard(code); }

  // "A+5 D$-1 Z:lock me:ppt+3 they:energy-2": everything that differs from what is printed on the cards.
  std::string Changes() {
    std::string text;
    for (PlayerValues* side : {&match->myPlayerValues, &match->opponentPlayerValues}) {
      for (GameCard& card : side->playerCards) {
        const std::string& code = card.cardModel->code;
        Add(text, code, card.GetCurrentPower() - card.cardModel->power);
        Add(text, code + "$", card.GetCurrentEnergy() - card.cardModel->energy);
        if (card.IsLocked()) text += code + ":lock ";
        if (card.IsBurning()) text += code + ":burn ";
      }
      const std::string name = side->IsOpponents() ? "they:" : "me:";
      Add(text, name + "ppt", side->DeltaPowerPerTurn());
      Add(text, name + "ept", side->DeltaEnergyPerTurn() - rules.energyPerTurn);
    }
    if (text.ends_with(' ')) text.pop_back();
    return text;
  }

 private:
  static std::string AlbumOf(char code) {
    for (const std::string_view album : {"SEA ADZ", "SPA BEY", "LOL CFX"})
      if (album.find(code, 4) != album.npos) return std::string(album.substr(0, 3));
    return "EXP";
  }

  static void Add(std::string& text, const std::string& name, int difference) {
    if (difference != 0) text += fmt::format("{}{:+} ", name, difference);
  }

  void NextTurn() {
    for (int frame = 0; frame < 5 && !match->gameOver && !match->IsPlacingCards(); frame++) {
      clock.Advance(0.1);
      match->Update();
    }
  }

  void ShowTargetingLine(const AbilityEffect&, BaseTargetable&) override { targetingLines++; }
  void PlayScoreAnimations(PlayerValues&, AbilityEffectEnum, int value) override { counted.push_back(value); }
  void UpdateTurnScores() override {
    if (match && match->gameState == MatchState::GameState::RESOLVING_CARDS) cardActed();
  }
  Routine ShowTurnScore(PlayerValues& side) override {
    if (side.IsOpponents()) scored = Changes();
    return {};
  }

  std::map<std::string, RWCardModel> models;
};
