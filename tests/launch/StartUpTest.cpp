#include "account/Customer.h"
#include "app/Extensions.h"
#include "app/LocalisationAudio.h"
#include "app/LocalisationManager.h"
#include "app/RemoteConfigVariablesManager.h"
#include "app/StorePage.h"
#include "app/TestBackend.h"
#include "engine/data/Files.h"
#include "engine/ui/AssetFolder.h"
#include "launch/AppInitialiser.h"
#include "links/DynamicLinkHandler.h"
#include "links/PushNotificationHandler.h"

namespace {

using Outcome = PublicDataRequest::Outcome;

struct StartUpTest : testing::Test, TestBackend {
  Outcome Launch() {
    AppInitialiser* app = AppInitialiser::Instance();
    const RoutineHandle run = app->StartRoutine(app->Run(nullptr));
    WaitUntil([&] { return !run.Running(); }, 120);
    return app->outcome;
  }
  void Publish(const std::string& path, const Json& value) {
    host.Change([&] { host.database.Write(DataPath(path), value, host.Now()); });
  }
};

TEST_F(StartUpTest, GoesThroughItsSteps) {
  Publish("public/remoteConfig/deckSize", 20.9);
  Publish("device/" + services->device.id, {{"custId", "100001"}, {"nickname", "SeaDiver"}});
  EXPECT_EQ(Launch(), Outcome::Ready);
  EXPECT_EQ(AppStaticData::Get().environment, "production");
  EXPECT_EQ(RemoteConfigVariablesManager::GetIntVariable("deckSize"), 20);
  EXPECT_EQ(RemoteConfigVariablesManager::GetIntVariable("casualBotGames"), 3);
  EXPECT_FALSE(RemoteConfigVariablesManager::GetBoolVariable("unheard of"));
  EXPECT_EQ(AppStaticData::Get().GetKeyValueFromDecryption("photonAppIdStaging"), "staging");
  EXPECT_EQ(AppStaticData::Get().lastPlayer, "SeaDiver");
  EXPECT_EQ(services->analytics.Sent("game_loading_step").size(), 8u * 3);

  const struct {
    const char* place;
    Json value;
    Outcome outcome;
    const char* message;
  } stops[] = {
      {"public/updateMessage", "Please update", Outcome::Ready, ""},
      {"public/minimumVersionAndroid", "1.0.1", Outcome::UpdateNeeded, "Please update"},
      {"public/maintenanceMessage", "Back at noon", Outcome::UpdateNeeded, "Please update"},
      {"public/maintenance", true, Outcome::Maintenance, "Back at noon"},
      {"public", {{"deckSlotMax", {1, 2}}}, Outcome::Failed, "Cannot contact"},
      {"public", nullptr, Outcome::Failed, "Cannot contact"},
      {"public", {{"deckSlotMax", 7}}, Outcome::Ready, ""},
  };
  std::string page;
  services->browser.launch = [&](const std::string& address) { page = address; };
  for (const auto& stop : stops) {
    Publish(stop.place, stop.value);
    EXPECT_EQ(Launch(), stop.outcome) << stop.value;
    if (stop.outcome == Outcome::UpdateNeeded) {
      StorePage::Open();
      EXPECT_EQ(std::exchange(page, ""), "https://store.example/apps/" + services->device.applicationId);
    }
    EXPECT_TRUE(AppInitialiser::Instance()->message.starts_with(stop.message))
        << AppInitialiser::Instance()->message;
  }
  services->network->faults.offline = true;
  EXPECT_EQ(Launch(), Outcome::Unanswered);
  services->network->faults.offline = false;

  struct Broken {
    static Routine Run() {
      co_await NextFrame();
      throw DataError("broken on purpose");
    }
  };
  AppInitialiser::Instance()->Insert("load_localisation", {"broken", 0, "", &Broken::Run});
  EXPECT_EQ(Launch(), Outcome::Failed);
  EXPECT_NE(AppInitialiser::Instance()->message, "");
}

TEST_F(StartUpTest, FindsTextsInEachLanguage) {
  LocalisationManager& texts = LocalisationManager::Get();
  texts.ReadStrings("LK_Hi|Hi|Oi||Ciao\r\nLK_Two lines|One\\nTwo|\nLK_Cut|Cut off he");
  EXPECT_EQ(texts.GetLocalisedText("LK_Hi"), "Hi");
  EXPECT_EQ(texts.GetLocalisedText("LK_Two\n lines"), "One\nTwo");
  EXPECT_EQ(texts.GetLocalisedText("LK_Cut", "Cut"), "Cut");
  texts.SetLanguage("es_ES");
  EXPECT_EQ(texts.GetLanguageIndex(), 2);
  EXPECT_EQ(texts.GetLocalisation("LK_Hi"), "");
  EXPECT_EQ(texts.GetLocalisedText("LK_Hi"), "Hi");
  texts.SetLanguage("pt_BR");
  EXPECT_EQ(texts.GetLocalisedText("LK_Hi"), "Oi");
  EXPECT_EQ(texts.GetCardIconSpriteName("power"), "power_pt");
  EXPECT_EQ(texts.GetTag("unknown"), "unknown");
  // Each missing text is reported once.
  texts.GetLocalisedText("LK_a.b");
  texts.GetLocalisedText("LK_a.b");
  Wait(1);
  EXPECT_EQ(host.database.Read(DataPath("localisation_errors/1-0-0/pt_BR/LK_a-b")), 1);
  Publish("public/remoteConfig/forceEnglish", true);
  Launch();
  EXPECT_EQ(texts.languageKey, "en_GB");
}

TEST_F(StartUpTest, FallsBackOnTheSheetsKeptLast) {
  WriteFile(services->data / "Locale.csv", "LK_Old|Kept|\nLK_Cut|No");
  services->network->faults.only = "Locale.csv";
  services->network->faults.answer = "<html>no sheet</html>";
  EXPECT_EQ(Launch(), Outcome::Ready);
  EXPECT_EQ(LocalisationManager::GetLocalisation("LK_Old"), "Kept");
  EXPECT_EQ(LocalisationManager::GetLocalisation("LK_Cut"), "");
}

TEST_F(StartUpTest, ALineThatComesUpLateBringsTextsAndSettingsToANewDevice) {
  services->network->faults.offline = true;
  AppInitialiser* app = AppInitialiser::Instance();
  const RoutineHandle run = app->StartRoutine(app->Run(nullptr));
  Wait(4);
  services->network->faults.offline = false;
  WaitUntil([&] { return !run.Running(); }, 120);
  EXPECT_EQ(app->outcome, Outcome::Ready);
  EXPECT_NE(LocalisationManager::GetLocalisation("LK_Quests"), "");
  EXPECT_FALSE(services->remoteSettings.Values().empty());
}

TEST_F(StartUpTest, SpeaksThePlayersLanguageBeforeTheTextsAreFetched) {
  EXPECT_EQ(Launch(), Outcome::Ready);
  LocalisationManager::Get().SetLanguage("de_DE");
  Publish("public/maintenance", true);
  Start();
  EXPECT_EQ(Launch(), Outcome::Maintenance);
  EXPECT_EQ(AppInitialiser::Instance()->message, host.texts.Find("LK_We'll be back soon.", "de_DE"));
}

TEST_F(StartUpTest, TellsANewPlayerOfAMaintenanceInTheLanguageOfTheDevice) {
  services->device.locale = "de_DE";
  Publish("public/maintenance", true);
  EXPECT_EQ(Launch(), Outcome::Maintenance);
  EXPECT_EQ(AppInitialiser::Instance()->message, host.texts.Find("LK_We'll be back soon.", "de_DE"));
}

TEST_F(StartUpTest, ANewPlayerReadsTheLanguageOfTheDevice) {
  const struct {
    const char *device, *language;
    bool needsCardTexts;
  } cases[] = {{"fr_CA", "fr_FR", true}, {"en_US", "en_GB", false}, {"nl_NL", "en_GB", false}};
  for (const auto& [device, language, needsCardTexts] : cases) {
    services->preferences.Delete("language");
    services->device.locale = device;
    AppStaticData::Get().hasNewPlayerChangedLanguage = false;
    LocalisationManager::Get().ChooseLanguage();
    EXPECT_EQ(LocalisationManager::Get().languageKey, language) << device;
    EXPECT_EQ(AppStaticData::Get().hasNewPlayerChangedLanguage, needsCardTexts) << device;
  }
}

TEST_F(StartUpTest, PlaysRecordingsInThePlayersLanguage) {
  const AssetFolder assets({{"sounds/Intro/PT_BR/Hello.ogg", ""}, {"sounds/Intro/PT_BR/Bye.ogg", ""}});
  auto& audio = world->Root().AddChild("audio").Add<LocalisationAudio>();
  audio.pathPrefix = "Intro";
  const std::vector<std::string> clips = {"Hello", "Drums"};
  EXPECT_EQ(audio.LocaliseAudio(clips), clips);
  LocalisationManager::Get().languageKey = "pt_BR";
  EXPECT_EQ(audio.LocaliseAudio(clips), std::vector<std::string>({"Intro/PT_BR/Hello", "Drums"}));
}

TEST_F(StartUpTest, FollowsLinksAndNotifications) {
  SignInAsGuest();
  EXPECT_EQ(Launch(), Outcome::Ready);
  AppStaticData& app = AppStaticData::Get();
  DynamicLinkHandler& links = DynamicLinkHandler::Get();

  // A shared link leads back to the one who shared it.
  Customer player("uid");
  player.SetNickname("card-fan");
  player.referralCode = "R&1";
  app.sharedDeckCode = "D+1";
  std::vector<std::string> made;
  for (const int type :
       {DynamicLinkHandler::AddFriend, DynamicLinkHandler::Referral, DynamicLinkHandler::Deck})
    DynamicLinkHandler::ShareDynamicLink(type, [&](const std::string& link) { made.push_back(link); });
  WaitUntil([&] { return made.size() == 3; });
  Wait(0.1);  // the share sheets follow their links
  const std::string shared = ReadFile(services->data / "shared/share-1.txt");
  EXPECT_EQ(shared, "card-fan wants to play with you! Add them as a friend: " + made[0]);
  for (const std::string& link : made) services->links.Activate(link);
  Wait(1);
  EXPECT_EQ(app.dynamicLinkMetaDataString, "card-fan");
  EXPECT_EQ(app.sceneTab, 1);
  EXPECT_EQ(app.referrersCode, "R&1");
  EXPECT_EQ(app.deckCode, "D+1");
  EXPECT_EQ(links.sceneName, "DecksScene");
  services->links.Activate("https://cards.example/?pnAction=3&pnData=GIFT");
  services->links.Activate("nonsense");
  services->links.Activate("https://cards.example/?pnAction=9&pnData=x");
  EXPECT_EQ(app.promoCode, "GIFT");

  // Scheduled again under the same name, it appears once.
  PushNotificationHandler::PromptForPushNotifications();
  for (const int seconds : {5, 10})
    PushNotificationHandler::ScheduleNotificationWithEpoch(world->clock.UtcNow() + seconds * 1000, "wheel",
                                                           "T", "Spin", "Ready", NotificationChannel::HOURLY);
  Wait(12);
  ASSERT_EQ(services->notifications.Shown().size(), 1u);
  EXPECT_EQ(services->notifications.Shown()[0].text, "Ready. Spin");
  services->notifications.Open(services->notifications.Shown()[0].id);
  EXPECT_EQ(app.rewardsTabIndex, 0);
  EXPECT_EQ(links.sceneName, "HomeScreen");
}

TEST(ExtensionsTest, ReadsWhatCanBeRead) {
  Session session;
  EXPECT_TRUE(ExtensionMethods::TryParseJson(R"({"token": "a", "sessionTTL": "12"})", session));
  EXPECT_EQ(session.sessionTTL, 12);
  EXPECT_FALSE(ExtensionMethods::TryParseJson(R"({"sessionTTL": [], "token": "b", "new": 1})", session));
  EXPECT_EQ(session.token, "b");
  EXPECT_FALSE(ExtensionMethods::TryParseJson("{", session));
  EXPECT_EQ(DateTimeExtensions::FromEpoch("1700000000", false), testStart);
  EXPECT_EQ(DateTimeExtensions::FromEpoch("soon", true), 0);
  EXPECT_LT(CompareVersions("1.9", "1.10"), 0);
  EXPECT_EQ(CompareVersions("1.0", "1"), 0);
}

}  // namespace
