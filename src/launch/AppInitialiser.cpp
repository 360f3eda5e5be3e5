#include "launch/AppInitialiser.h"

#include <algorithm>

#include "account/CustomerManager.h"
#include "account/DeviceOptions.h"
#include "app/AnalyticsManager.h"
#include "app/AppStaticData.h"
#include "app/LoadingBar.h"
#include "app/LocalisationManager.h"
#include "app/Localised.h"
#include "cards/db/DatabaseManager.h"
#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "launch/PlayerLoading.h"
#include "links/DynamicLinkHandler.h"
#include "links/PushNotificationHandler.h"
#include "links/ShareNotice.h"
#include "matches/MatchmakingManager.h"
#include "services/Services.h"

namespace {

constexpr int64_t settingsAge = 12 * 3600 * 1000;

Routine RunAtOnce(std::function<void()> work) {
  work();
  co_return;
}
// A step that needs no waiting.
std::function<Routine()> AtOnce(std::function<void()> work) {
  return [work = std::move(work)] { return RunAtOnce(work); };
}

}  // namespace

void AppInitialiser::Awake() {
  CustomerManager::Instance()->loadPlayer = &PlayerLoading::Run;
  MatchmakingManager::Instance();  // follows the player's presence from now on
  // No screen but the first is for a signed-out player.
  world().scenes.inPlaceOf = [](const std::string& name) {
    return Customer::Instance() ? name : "AppLaunchScene";
  };
  world().scenes.activeChanged.Add(
      this, [](const std::string&, const std::string& to) { AnalyticsManager::ScreenView(to); });
  steps = {
      {"set_environment", 0.02f, "Waking the Librarians", AtOnce([this] { ChooseEnvironment(); })},
      {"init_database", 0.04f, "", AtOnce([] { DatabaseManager::CreateDBManager(); })},
      {"set_deep_link_listener", 0.06f, "", AtOnce([] {
         DynamicLinkHandler::Get().Listen();
         PushNotificationHandler::Listen();
         ShareNotice::Listen();
       })},
      {"load_public_data", 0.08f, "", [this] { return FetchPublicData(); }},
      {"load_device_account", 0.12f, "", [this] { return ReadDeviceAccount(); }},
      {"load_remote_config", 0.15f, "Accreting Solar Nebula", [this] { return FetchRemoteSettings(); }},
      {"load_localisation", 0.18f, "Clustering Galaxies", [this] { return LoadTexts(); }},
      {"apply_device_options", 0.22f, "", AtOnce([this] { ApplyDeviceOptions(); })},
  };
}

void AppInitialiser::Insert(const std::string& before, Step step) {
  const auto place =
      std::find_if(steps.begin(), steps.end(), [&](const Step& other) { return other.name == before; });
  steps.insert(place, std::move(step));
}

Routine AppInitialiser::Run(LoadingBar* loadingBar) {
  const Ref<LoadingBar> bar = loadingBar;
  outcome = PublicDataRequest::Outcome::Ready;
  message.clear();
  LocalisationManager::Get().UseKeptSheets();
  try {
    for (size_t i = 0; i < steps.size() && outcome == PublicDataRequest::Outcome::Ready; ++i) {
      const Step& step = steps[i];
      AnalyticsManager::GameLoadingStep(step.name);
      if (bar) bar->UpdateLoadingBar(step.progress, Localised::Of(step.text));
      co_await step.run();
    }
  } catch (const std::exception& error) {
    const bool isFull = !HasRoom(Services::Current().data);
    isFull ? LogWarning("There is no room: {}", error.what())
           : LogError("The start failed: {}", error.what());
    outcome = isFull ? PublicDataRequest::Outcome::NoRoom : PublicDataRequest::Outcome::Failed;
    message = Localised::Of(isFull ? "This device has no room left. Make some, and try again."
                                   : "Something went wrong.");
  }
}

void AppInitialiser::ChooseEnvironment() {
  AppStaticData& app = AppStaticData::Get();
  Services& services = Services::Current();
  app.environment = Configuration::EnvironmentOf(services.device.applicationId);
  app.configuration = Configuration::Load(ProjectRoot() / "assets/configuration.json", app.environment,
                                          services.network->Address());
}

void AppInitialiser::AskForSettings() {
  const int64_t longestAge = AppStaticData::Get().environment == "staging" ? 0 : settingsAge;
  settingsFetched = {};
  Services::Current().remoteSettings.Fetch(longestAge, settingsFetched);
}

void AppInitialiser::AskForTexts() {
  textsLoaded = {};
  LocalisationManager::Get().LoadSheets(textsLoaded);
  Services::Current().profanity.Load(*Services::Current().network);
}

// All is asked for at the same time, and awaited in steps of its own.
Routine AppInitialiser::FetchPublicData() {
  Services& services = Services::Current();
  AskForSettings();
  AskForTexts();
  deviceAccount = services.database.Reference("device/" + services.device.id).Read();

  PublicDataRequest request;
  co_await request.Fetch();
  outcome = request.outcome;
  if (outcome == PublicDataRequest::Outcome::Maintenance ||
      outcome == PublicDataRequest::Outcome::UpdateNeeded) {
    co_await settingsFetched;  // they know the store's page, and the languages
    if (co_await textsLoaded) LocalisationManager::Get().ChooseLanguage();
  }
  message = request.Message();
}

Routine AppInitialiser::ReadDeviceAccount() {
  const DataSnapshot record = co_await deviceAccount;
  AppStaticData::Get().lastPlayer = ValueOr(record.value, "nickname", "");
}

// The public data wait for a line that comes up late. What was lost meanwhile is asked for once more.
Routine AppInitialiser::FetchRemoteSettings() {
  if (co_await settingsFetched) co_return;
  AskForSettings();
  co_await settingsFetched;
}

Routine AppInitialiser::LoadTexts() {
  if (!co_await textsLoaded) {
    AskForTexts();
    co_await textsLoaded;
  }
  LocalisationManager::Get().ChooseLanguage();
}

void AppInitialiser::ApplyDeviceOptions() {
  AppStaticData& app = AppStaticData::Get();
  const Preferences& preferences = Services::Current().preferences;
  DeviceOptions::Apply();
  app.ownAllCards = preferences.GetInt("own_all_cards") == 1;
  app.interstitialOverride = preferences.GetInt("interstitial_override") == 1;
}
