#pragma once
#include "app/BackendRequest.h"
#include "engine/platform/Audio.h"
#include "matches/LoadingScreenVSAnimation.h"
#include "matches/MatchmakingManager.h"
#include "ui/navigation/BackHandler.h"

class GameTipsView;
class JumpingLetters;
class SearchRankView;
class Text;
struct BattleAbortRequest;
struct BattleStartResponse;

// The screen between the choice of a deck and a battle that counts. For the mode of the match's configuration
// it finds another player or, after a while, a bot; then it shows both face to face and goes to the battle.
// Two who are in a room already, friends or guests of a league match, only begin here. One routine does it
// all, so there is never a second opponent.
class LoadingScreenControllerV2 : public BackHandler {
 public:
  LoadingScreenControllerV2() : BackHandler(Rank::Screen) {}

  void Bind(Binder& bind) override;
  void Opened() override;
  void Update() override;
  void BackPressed() override;

 protected:
  using GameType = GameStaticData::GameType;

  Ref<Text> title;
  Ref<JumpingLetters> statusLabel;

  // --- What an earlier form of the screen did otherwise ---
  virtual const char* TitleOf(GameType type) const;
  virtual bool IsNewPlayer(GameType gameType) const;                 // who only meets bots
  virtual std::optional<int> SecondsToBot(GameType gameType) const;  // nothing: only other players will do
  virtual bool Accepts(const PlayerData& bot) const;
  virtual const char* StatusWithoutDeck(GameType gameType) const;  // the other player is still choosing
  virtual void ShowStatus(const std::string& text);
  virtual void SetupPlayerVisualAssets();
  virtual Routine MeetFaceToFace();  // before the battle's scene loads

 private:
  static constexpr double longestAnswer = 5;   // of the lobby, in seconds
  static constexpr double longestReturn = 12;  // to a room, which keeps the place for ten
  static constexpr double longestStep = 15;    // of the other player
  static constexpr double longestOutage = 30;  // of the connection
  static constexpr double longestHold = 8;     // without a way back
  static constexpr double never = std::numeric_limits<double>::infinity();

  // --- Finding: mostly in LoadingScreenOpponents.cpp ---
  Routine Search();
  Routine WaitForOtherMatch();
  Routine FindOpponent();
  Routine FindLiveOpponent();
  Routine MeetInvited();
  Routine ReturnToRoom();
  Routine EnterRoom();
  void TakeSeat();
  Routine MeetInRoom(double end);
  Routine WaitForOpponent(std::function<bool(const RoomPlayer&)> isReady, double patience, bool& isThere);
  Routine FindBot();
  static const RoomPlayer* Opponent();
  static const char* WhoIsGone();  // of the two who had met

  // --- Practising meanwhile ---
  void OfferPractice();
  void WithdrawPracticeOffer();
  void PracticeModeButtonPressed();
  Routine Practise();

  // --- Beginning ---
  Routine StartLiveBattle();
  Routine StartBattle(bool& started);
  Routine ShowEnd(const GameConfig& config);
  void KeepPlace();
  void TakeDraw(const BattleStartResponse& answer);
  Routine AbortBattle(GameConfig& config);
  static Sent<BattleAbortRequest> SendAbort(const GameConfig& config);
  Routine DeliverResults();
  Routine GoToGame();
  Routine GoBack();
  void GiveUp();
  void EndWith(const char* reason);

  void ShowSearching();
  void ShowOpponentFound();
  void StartSearchSound();
  void FadeSearchSound(float volume, double seconds);

  MatchmakingManager* manager = nullptr;
  Ref<LoadingScreenVSAnimation> loadingAnimation;
  Ref<GameTipsView> gameTips;
  Ref<SearchRankView> rankContainer;
  Ref<Object> backButton, practiceModePopup;
  Ref<Text> reasonLabel;
  SoundSourcePtr matchSearchLoop;
  Timer practiceOffer;
  RoutineHandle goingBack;

  double begun = 0;       // the search, in game time: the device's clock may be set meanwhile
  double botTime = 0;     // when a bot will do, however many players were met in vain
  double reachedAt = 0;   // the last time that there was a connection
  double freeAt = 0;      // the last time that the player could go back
  bool found = false;     // the battle has begun
  bool hasPlace = false;  // in a room in which somebody is, or may be
  bool joinFailed = false;
  bool botsRefused = false;  // events may take none but those with a player's deck
  bool mayRestart = true;
  bool eventIsOver = false;
  std::string problem;  // why there is no opponent; empty while the search goes on
};
