#include "account/AccountMails.h"
#include "account/CustomerManager.h"
#include "app/AnalyticsManager.h"
#include "app/Localised.h"
#include "app/RemoteConfigVariablesManager.h"
#include "battle/engine/records/GameStaticData.h"
#include "links/PushNotificationHandler.h"
#include "services/Services.h"

// What others see of the player: the profile in the live database, and presence.

namespace {

constexpr int64_t day = 24 * 3600 * 1000;
constexpr const char* reminder = "reminder";
constexpr const char* weekReminder = "reminder_week";
constexpr const char* reminderState = "reminder_state";  // 1: the last reminder brought nobody back in time

void Remind(const char* id, int64_t time) {
  PushNotificationHandler::ScheduleNotificationWithEpoch(
      time, id, Localised::Of("Come back and play"), Localised::Of("New rewards are waiting for you."),
      Localised::Of("Your cards miss you"), NotificationChannel::REMINDER);
}

}  // namespace

void CustomerManager::ListenToProfile() {
  profileListener = custProfileRef.On(DataEvent::Value, this,
                                      [this](const DataSnapshot& snapshot) { ProfileChanged(snapshot); });
}

void CustomerManager::ProfileChanged(const DataSnapshot& snapshot) {
  if (!customer) return;
  const bool emailWaited = customer->custProfile.changed_email;
  try {
    customer->custProfile = FromJson<CustProfile>(snapshot.value);
  } catch (const DataError& error) {
    LogError("The player's profile can't be read: {}", error.what());
    return;
  }
  if (emailWaited && !customer->custProfile.changed_email) AccountMails::Answered();
  const std::string& nickname = customer->custProfile.nickname;
  if (!nickname.empty() && nickname != customer->nickname()) customer->SetNickname(nickname);
  // A lost connection, or the same player's other device, has left "offline" behind; or that one is free
  // while there is a match here.
  const OnlineStatus left = customer->custProfile.onlineV2;
  const bool seemsFree =
      left == OnlineStatus::Online && presence == OnlineStatus::Busy && GameStaticData::gameConfig;
  if (snapshot.Exists() && presence != OnlineStatus::Offline && (left == OnlineStatus::Offline || seemsFree))
    WritePresence();
  CustomerUpdatedDelegate();
}

void CustomerManager::SetOnlineStatus(OnlineStatus status) {
  if (!custProfileRef) return;
  const int chosen = Services::Current().preferences.GetInt(customer->custId + "_online_status");
  if (status == OnlineStatus::Online && chosen == static_cast<int>(OnlineStatus::DoNotDisturb))
    status = OnlineStatus::DoNotDisturb;
  if (!customer->custProfile.activeGame.empty()) status = OnlineStatus::Busy;
  presence = status;
  WritePresence();
  presenceChanged(status);
}

void CustomerManager::WritePresence() {
  const DataReference online = custProfileRef.Child("onlineV2");
  online.SetOnDisconnect(static_cast<int>(OnlineStatus::Offline));
  online.Set(static_cast<int>(isAway && presence != OnlineStatus::Offline ? OnlineStatus::Busy : presence));
}

void CustomerManager::SetGameActive(const std::string& gameID) {
  if (!custProfileRef) return;
  const DataReference game = custProfileRef.Child("activeGame");
  game.RemoveOnDisconnect();
  game.Set(gameID);
}

void CustomerManager::SetGameInactive() {
  if (!custProfileRef) return;
  const DataReference game = custProfileRef.Child("activeGame");
  game.CancelOnDisconnect();
  game.Remove();
  customer->custProfile.activeGame.clear();
}

void CustomerManager::UpdateBotDifficulty(bool increase) {
  if (!custProfileRef) return;
  const BotDifficulty& rules = GameStaticData::multiplayerConfig.bot_difficulty;
  float& difficulty = customer->custProfile.botDifficulty;
  difficulty += increase ? rules.result_change : -rules.result_change;
  difficulty = std::max(rules.min_floor, std::min(difficulty, rules.max_floor));
  custProfileRef.Child("botDifficulty").Set(difficulty);
}

// The player may come back from the mail with the link.
void CustomerManager::AskWhetherConfirmed() { AccountMails::Check(); }

// Also after a game that ended while it was away.
void CustomerManager::ForgetReminders() {
  Preferences& preferences = Services::Current().preferences;
  if (!preferences.Has(reminder)) return;
  preferences.SetInt(reminderState, world().clock.UtcNow() >= preferences.GetTime(reminder));
  preferences.Delete(reminder);
  PushNotificationHandler::CancelNotification(reminder);
  PushNotificationHandler::CancelNotification(weekReminder);
}

void CustomerManager::ApplicationPause(bool paused) {
  isAway = paused;
  if (!paused) {
    AnalyticsManager::SendGenericAnalyticsEvent("app_open");
    ForgetReminders();
    // One who is still loading is greeted later.
    if (customer && presence != OnlineStatus::Offline) SetOnlineStatus(presence);
    AskWhetherConfirmed();
    return;
  }
  if (!customer) return;
  if (custProfileRef) WritePresence();
  Preferences& preferences = Services::Current().preferences;
  const int64_t now = world().clock.UtcNow(),
                time = now + (preferences.GetInt(reminderState) == 1 ? 3 * day : day);
  preferences.SetTime(reminder, time);
  Remind(reminder, time);
  if (RemoteConfigVariablesManager::GetBoolVariable("enableReminderNotification"))
    Remind(weekReminder, now + 7 * day);
}

void CustomerManager::ApplicationQuit() {
  if (!custProfileRef) return;
  custProfileRef.Off(profileListener);
  SetGameInactive();
  SetOnlineStatus(OnlineStatus::Offline);
}
