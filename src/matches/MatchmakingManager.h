#pragma once
#include <set>

#include "battle/engine/records/GameStaticData.h"
#include "engine/core/Answer.h"
#include "engine/core/Singleton.h"
#include "services/LiveDatabase.h"
#include "services/MatchRooms.h"

enum class OnlineStatus;

// The player's way to other players. While the player is online on the menu screens it keeps a place in the
// lobby and knows its open rooms. Disabled, it hears nothing: a search screen or a battle does so itself.
class MatchmakingManager : public Singleton<MatchmakingManager> {
 public:
  using GameType = GameStaticData::GameType;

  bool noViableDecks = false;  // none of the player's decks can be played

  // --- The way there ---
  void LoadDecks();
  // The operator's tuning, followed from now on; nobody waits long for the first answer.
  Routine FetchMultiplayerConfig();
  // Call it whenever a search needs the lobby; then HasRoomList tells when it is there.
  void ConnectAndJoinLobby();
  bool HasRoomList() const { return hasRoomList; }

  // --- Friend battles: a room that only those find who know its name ---
  // Answers once: with nothing when the player is inside, else with the problem to show. The match's
  // configuration is new then, and knows the room and who leads it. Listen to the room for the friend; both
  // go on to choose a deck, and then to the search screen, which starts the match.
  Answer<std::string> CreateFriendRoom(const std::string& name, const LeagueRules& rules);
  Answer<std::string> JoinFriendRoom(const std::string& name, const LeagueRules& agreed);
  static bool IsFriendGame();
  // The same with the host of a league match who waits in the lobby.
  Answer<std::string> JoinLeagueRoom(const std::string& name);
  // To the choice of a deck, over whatever is open. The player comes back to it without a match.
  void GoToDecks();

  // --- Giving up ---
  void CancelMatchmaking();  // leaves the room
  // Also forgets the match; a deck choice for a match with a friend closes, and tells the reason, by its key.
  void AbandonGame(const std::string& reason = {});
  static void TellWhyThereIsNone(const std::string& reason);

  // --- Searching, for the mode of the match's configuration ---
  // The fitting room whose host is closest in strength, taken off the list; empty when there is none.
  std::string TakeBestRoom();
  void CreateRoom(const std::string& name);
  static int64_t EloFor(GameType gameType);
  static int64_t LeagueTier();                       // 1 is the top; 0: none yet
  static std::string RoomTypeOf(GameType gameType);  // what rooms of a mode call it: "CASUALHIGH"
  static void CloseRoomToOthers();
  // An opponent that the operator plays, about as strong as the player; null when there is none.
  Answer<std::shared_ptr<PlayerData>> LoadBot();

  // --- What the players tell each other ---
  // Into the player's record of the match, and to the room.
  static void SetCustomProperties(const Json& table);
  static void CreatePlayerData();
  // False when no match can be played with what the other player has published.
  static bool ReadOpponent(const RoomPlayer& player, PlayerData& opponent);

  // --- Whether a room's host is near enough to the player: MatchmakingRanges.cpp ---
  // In leagues each counts only in some tiers.
  static bool Suits(const RoomInfo& room, GameType gameType);
  static bool MyEloIsWithinRange(int opponentElo, int myElo, bool league);
  static bool MyLevelIsWithinRange(int level, bool league);
  static bool MyDeckStrengthIsWithinRange(int deckStrength, int opponentLevel, bool league);
  static bool MyRankMatches(int tier, bool league);
  // Opponents of leagues and events don't meet again for a while.
  static bool CheckCachedOpponentData(const std::string& custId, GameType gameType);
  static void UpdateCachedOpponentData(const std::string& custId, GameType gameType);

  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;

  static constexpr const char* opponentLeft = "Opponent left the game.";
  static constexpr int playerTtl = 10'000;  // of rooms, until the match begins; in milliseconds

 private:
  Answer<std::string> EnterRoomWith(GameType gameType, const LeagueRules& rules,
                                    std::function<void(MatchRooms&)> enter);
  Routine EnterRoom(std::function<void(MatchRooms&)> enter, Answer<std::string> answer);
  void StopEntering();
  Routine OpenDecks();

  // --- Invitations to league matches: MatchmakingNotifications.cpp ---
  bool CheckNotificationTime() const;
  void CheckAndClearCachedUsersList();
  void CheckRoomsForNotification(const std::vector<RoomInfo>& rooms);
  std::set<std::string> cachedUsersList;  // customer ids of hosts that were offered
  static void TakeRules(const RoomPlayer& player, const Json& changes);
  static bool KeepsToInvitation(const std::string& hostsRules);
  Routine LoadBot(Answer<std::shared_ptr<PlayerData>> answer);
  void TakeConfig(const Json& node);
  static void FetchTips(int timestamp);

  void PresenceChanged(OnlineStatus status);
  void Connected();
  void RoomListChanged(const std::vector<RoomInfo>& changes);
  void Disconnected(DisconnectCause cause);
  void Pause(bool paused);
  void SceneChanged(std::string from, std::string to);
  void Reconnect();

  struct Listener : Referable {
  } whileEnabled;
  OrderedMap<std::string, RoomInfo> cachedRoomList;
  bool hasRoomList = false;
  std::string version = "1";  // only players of one version meet
  DataListenerId configListener = 0;
  RoutineHandle entering;
  Answer<std::string> entered;
  std::string problem;  // of that entry
  bool pauseReconnect = false;
  int retryCount = 0;
  Timer reconnect;
};
