#pragma once
#include "battle/view/UIController.h"
#include "engine/data/Records.h"

class TeachingStep;

// What is fixed of a scripted game: an entry of the table "tutorial_decks/games".
struct TeachingMatch {
  std::vector<std::string> deck;  // in the order in which it is drawn; none: the player's own
  std::vector<std::string> opponentDeck;
  std::vector<std::string> arenas;  // by round; none: any
  std::vector<std::string> won;     // cards that the player has from now on
  // By step, which is the turn and three for each round before: places in the decks. Nothing leaves the
  // player free, and the opponent to the bot; "skip" lets the player play no card.
  std::vector<std::string> cardsToPlayForTurn, opponentCards;
  int numberOfRounds = 5;
  int startingEnergy = 7;

  template <class V>
  void Members(V&& v) {
    v("deck", deck);
    v("opponentDeck", opponentDeck);
    v("arenas", arenas);
    v("won", won);
    v("cardsToPlayForTurn", cardsToPlayForTurn);
    v("opponentCards", opponentCards);
    v("numberOfRounds", numberOfRounds);
    v("startingEnergy", startingEnergy);
  }
};

// A game that teaches: an ordinary battle in which each turn lets the player do one thing. Derived classes
// say which of the layout's steps is shown when.
class TeachingGame : public Component, public GameTutorialController {
 public:
  // --- For the steps ---
  // What the player is to touch now: a card, or the button that ends the turn. Null while there is nothing to
  // do.
  Object* NextTouch() const;
  bool MayTakeAt(Vec2 place) const;               // a card there, also before those that come first
  Object* SlotFor(const Object& card) const;      // where it can go; null for the button
  Object* PartOf(const std::string& path) const;  // by names, each somewhere below the one before
  Rect lit;  // by the last step, and when: the next one takes the light over
  double litAt = -1;
  std::string CurrentAlbum() const;

  void SetUpMatch(GameMaster& match) override;
  void StartOfTurn(int round, int turn) override;
  void CardsPlayed(int round, int turn, const GameCards& cardsInPlay) override;
  void CardsResolving(int round, int turn) override;
  void EndOfTurn(int round, int turn) override;
  void EndRecycleCards(int round, int turn) override;
  void GameWon() override;
  void GameLost() override;

  TeachingGame();
  void Bind(Binder& bind) override;
  void Awake() override;
  void Start() override;
  void Update() override;

 protected:
  static constexpr int turnsPerRound = 3;  // as steps are counted

  GameMaster* gameMaster = nullptr;  // of the battle below
  Ref<UIController> battle;
  int gameNumber = 1;

  void Show(size_t step);
  void Hide(size_t step);
  Routine WhenRead(double seconds, std::function<void()> call);  // after so long, or with a touch
  void HoldFor(double seconds);                                  // the match waits until then
  void EndTurnSoon(double seconds);
  void OpenHand(int round, int turn, bool hasRoom) const;  // for what the turn's script lets the player take
  void SetReadyToStart(bool ready);
  void SwitchOff(std::initializer_list<const char*> parts) const;
  void ShowOuterSlots(bool shown) const;  // else each side has one place
  GameCardManagerView* ViewOf(std::string_view code) const;
  virtual void SetUpTable() {}  // the battle is built, and no card dealt

 private:
  std::vector<Ref<Object>> tutorialPrefabs;  // the steps
  Ref<Object> hint, blueprints, rewardObject, wonCards, tutorialLostPopup, logoutButton, debugSkipButton,
      skipButton;
  TeachingMatch plan;
  double idleSince = 0;

  void LoadPlan();
  void BeginBattle();
  void Report(const std::string& event, Json details = Json::object()) const;
  Json StepOf(int round, int turn) const { return {{"step_number", turn + round * turnsPerRound}}; }
  std::vector<std::string> NamedCards(int round, int turn) const;
  void SetTouchable(const GameCard& card, bool touchable) const;
  bool CanTouch(const GameCard& card) const;
  std::vector<Object*> OpenCards() const;  // of the hand; the one under the finger first
  bool IsAnyStepShown() const;
  Routine DisableBlueprints();
  Routine WaitForBattle();
  void ShowWonCards() const;
  void GoToNextGame();
  void TutorialRetry();
  void TutorialSkip();
};
