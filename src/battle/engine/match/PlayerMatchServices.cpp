#include "battle/engine/match/PlayerMatchServices.h"

#include <fstream>

#include "account/Customer.h"
#include "account/CustomerManager.h"
#include "account/PrefsHelper.h"
#include "app/AnalyticsManager.h"
#include "app/RemoteConfigVariablesManager.h"
#include "battle/requests/BattleRequests.h"
#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "progression/tasks/TasksManager.h"
#include "services/Services.h"

namespace {

constexpr const char* tutorialTask = "game_tutorial";

std::filesystem::path MatchFile() { return Services::Current().data / "live-match.json"; }

// The player may sign out, or be signed out, while a battle runs.
template <class T>
T OfPlayer(T (*value)(const Customer&)) {
  const Customer* customer = Customer::Instance();
  return customer ? value(*customer) : T{};
}

// The same counters on both sides.
void CopyCounts(auto& to, const auto& from) {
  to.gamesPlayed = from.gamesPlayed;
  to.casualGamesPlayed = from.casualGamesPlayed;
  to.leagueGamesPlayed = from.leagueGamesPlayed;
  to.eventGamesPlayed = from.eventGamesPlayed;
  to.gameWins = from.gameWins;
  to.casualGameWins = from.casualGameWins;
  to.leagueGameWins = from.leagueGameWins;
  to.eventGameWins = from.eventGameWins;
}

}  // namespace

// Results of earlier matches may arrive during the battle.
MatchServices::GameCounts& PlayerMatchServices::Counts() {
  GameCounts& counts = MatchServices::Counts();
  if (const Customer* customer = Customer::Instance()) CopyCounts(counts, *customer);
  return counts;
}

void PlayerMatchServices::CountsChanged() {
  if (Customer* customer = Customer::Instance()) CopyCounts(*customer, MatchServices::Counts());
}

std::string PlayerMatchServices::CustomerId() const {
  return OfPlayer<std::string>([](const Customer& customer) { return customer.custId; });
}

std::string PlayerMatchServices::Nickname() const {
  return OfPlayer<std::string>([](const Customer& customer) { return customer.nickname(); });
}

float PlayerMatchServices::BotDifficulty() const {
  return OfPlayer<float>([](const Customer& customer) { return customer.custProfile.botDifficulty; });
}

int PlayerMatchServices::FixedBotDeckGames() const {
  return RemoteConfigVariablesManager::GetIntVariable("fixedBotDeckGames");
}

std::string PlayerMatchServices::ActiveGame() const {
  return OfPlayer<std::string>([](const Customer& customer) { return customer.custProfile.activeGame; });
}

void PlayerMatchServices::SetGameActive(const std::string& gameID) {
  CustomerManager::Instance()->SetGameActive(gameID);
}

void PlayerMatchServices::SendTaskUpdates(const Json& events) {
  if (Customer* customer = Customer::Instance())
    customer->Get<TasksManager>().SendTaskUpdates(events.get_ref<const Json::array_t&>());
}

void PlayerMatchServices::AbortBattle(const std::string& gameID, const Json& data,
                                      std::function<void(bool, int)> done) {
  Send<BattleAbortRequest>(gameID, data).Then(this, [done](const auto& request) {
    const int code = request->error.code;
    if (!request->succeeded && code != BattleAbortRequest::isDecided) request->ShowErrorMessage(code);
    done(request->succeeded, code);
  });
}

void PlayerMatchServices::CheckBattleStatus(const std::string& gameID,
                                            std::function<void(const BattleStatusResponse*)> done) {
  Send<BattleStatusRequest>(gameID).Then(
      this, [done](const auto& request) { done(request->succeeded ? &request->answer : nullptr); });
}

void PlayerMatchServices::AskHowItStands(const std::string& gameID,
                                         std::function<void(const BattleStatusResponse*)> done) {
  Send<BattleQuestion>(gameID).Then(
      this, [done](const auto& request) { done(request->succeeded ? &request->answer : nullptr); });
}

std::optional<LiveMatchRecord> PlayerMatchServices::LostMatch() {
  const std::filesystem::path file = MatchFile();
  if (!std::filesystem::exists(file)) return std::nullopt;
  try {
    const auto record = FromJson<LiveMatchRecord>(ParseJson(ReadFile(file)));
    const Customer* customer = Customer::Instance();
    if (customer && record.playerData.custId == customer->custId) return record;
  } catch (const DataError& error) {
    LogWarning("The match that was lost can't be read: {}", error.what());
  }
  return std::nullopt;
}

// Without waiting for the disk, in the middle of a match: this is for a game that is killed, not for a power
// cut.
void PlayerMatchServices::KeepMatch(const Json& record) {
  const std::filesystem::path file = MatchFile();
  const std::filesystem::path written = file.string() + ".new";
  std::error_code error;
  if (record.is_null()) {
    std::filesystem::remove(file, error);
    return;
  }
  if (std::ofstream(written) << JsonText(record) << std::flush) std::filesystem::rename(written, file, error);
}

void PlayerMatchServices::WriteDiagnostics(const std::string& path, const Json& value) {
  Services& services = Services::Current();
  if (services.network->Reachable()) services.database.Reference(path).Set(value);
}

void PlayerMatchServices::CountDiagnostics(const std::string& path) {
  Services& services = Services::Current();
  if (services.network->Reachable()) services.database.Reference(path).Increment();
}

bool PlayerMatchServices::IsGameTutorialDone() const { return PrefsHelper::CheckTutorial(tutorialTask); }

int PlayerMatchServices::GamesNeededForTutorial() const {
  return OfPlayer<int>([](const Customer& customer) { return customer.prefs.gamesNeededForVantor; });
}

void PlayerMatchServices::SetGameTutorialDone() { PrefsHelper::SetGetStartedTaskComplete(tutorialTask); }

void PlayerMatchServices::TutorialGameCompleted(bool won, int winCondition) {
  AnalyticsManager::SendGenericAnalyticsEvent("tutorial_game_complete",
                                              {{"won", won}, {"conceded", winCondition}});
  PrefsHelper::SetTutorialGameComplete();
}
