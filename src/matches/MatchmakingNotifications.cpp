// While the player is on the menu screens: an open league room whose host would be a fair opponent.
#include "account/Customer.h"
#include "app/AnalyticsManager.h"
#include "app/RemoteConfigVariablesManager.h"
#include "engine/core/World.h"
#include "matches/LeagueGameNotification.h"
#include "matches/MatchmakingManager.h"
#include "services/Services.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

constexpr const char* nextNotification = "_send_notification__timestamp";
constexpr const char* nextClearing = "_users_list_update_timestamp";

std::string KeyOf(const char* suffix) { return Customer::Instance()->custId + suffix; }

// In seconds since 1970, as the preferences keep it.
// Nothing waits for longer than a day, unless the phone's clock was wrong.
bool IsPast(const char* suffix) {
  constexpr int64_t day = 24 * 3600;
  const int64_t left =
      Services::Current().preferences.GetTime(KeyOf(suffix)) - World::Current().clock.UtcSeconds();
  return left < 0 || left > day;
}
void SetIn(const char* suffix, int seconds) {
  Services::Current().preferences.SetTime(KeyOf(suffix), World::Current().clock.UtcSeconds() + seconds);
}

// Where an invitation would disturb.
bool IsBusyScene(const std::string& scene) {
  return IsOneOf(scene, "GameSearchScene", "DecksScene", "AlertsScene", "GameScene", "AppLaunchScene",
                 "FriendChallengeDecksScene") ||
         scene == GameStaticData::multiplayerConfig.gameSceneName || scene.find("Trade") != scene.npos;
}

}  // namespace

bool MatchmakingManager::CheckNotificationTime() const {
  const Customer* me = Customer::Instance();
  // A new player's first deck is made after the others were looked at.
  return me && me->deck && (me->deck->DeckIsComplete() || !noViableDecks) && !me->leagueRewardToClaim &&
         !Services::Current().rooms->Room() && me->custProfile.onlineV2 == OnlineStatus::Online &&
         me->leagueGamesPlayed >= RemoteConfigVariablesManager::GetIntVariable("leagueBotGames") &&
         CanvasOverlay::Instance()->CanShowLeagueNotifications() && !IsBusyScene(world().scenes.Active()) &&
         IsPast(nextNotification);
}

// Each host is offered once, until the list is cleared.
void MatchmakingManager::CheckAndClearCachedUsersList() {
  if (!IsPast(nextClearing)) return;
  cachedUsersList.clear();
  SetIn(nextClearing, GameStaticData::multiplayerConfig.league_notification_clear_users_list_time);
}

void MatchmakingManager::CheckRoomsForNotification(const std::vector<RoomInfo>& rooms) {
  CheckAndClearCachedUsersList();
  const RoomInfo* best = nullptr;
  const auto distance = [](const RoomInfo& room) {
    return std::abs(EloFor(GameType::LEAGUE) - ValueOr(room.properties, "C0", int64_t{0}));
  };
  for (const RoomInfo& room : rooms) {
    if (room.removed || !Suits(room, GameType::LEAGUE)) continue;
    if (cachedUsersList.contains(ValueOr(room.properties, "custId", ""))) continue;
    if (!best || distance(room) < distance(*best)) best = &room;
  }
  if (!best) return;
  AnalyticsManager::SendGenericAnalyticsEvent("matchmaking_notification_shown");
  const std::string host = ValueOr(best->properties, "custId", "");
  CanvasOverlay& overlay = *CanvasOverlay::Instance();
  auto& invitation = overlay.Open<LeagueGameNotification>("Notifications/LeagueGameNotification");
  overlay.InsertViewOntoCanvas(invitation.object());
  invitation.Offer(best->name, host, ValueOr(best->properties, "nickname", ""));
  cachedUsersList.insert(host);
  SetIn(nextNotification, GameStaticData::multiplayerConfig.league_notification_delay_timer);
}

Answer<std::string> MatchmakingManager::JoinLeagueRoom(const std::string& name) {
  Services::Current().preferences.Delete(KeyOf(nextNotification));
  return EnterRoomWith(GameType::LEAGUE, {}, [name](MatchRooms& rooms) { rooms.JoinRoom(name); });
}
