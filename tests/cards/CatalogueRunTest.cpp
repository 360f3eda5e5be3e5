#include <gtest/gtest.h>

#include "app/TestBackend.h"
#include "cards/CardWorld.h"
#include "cards/db/DatabaseUpdater.h"
#include "engine/data/Files.h"

namespace {

// An operator on disk whose content can be edited, and a game that can be started again and again.
struct Story {
  TemporaryFolder folder;
  const std::filesystem::path files = folder / "operator";
  int64_t now = testStart;
  std::filesystem::file_time_type longAgo =
      std::filesystem::file_time_type::clock::now() - std::chrono::hours(10 * 365 * 24);
  std::unique_ptr<Operator> host;
  TestSessions sessions;
  RecordingOverlay overlay;
  std::unique_ptr<World> world;

  Story() {
    const std::filesystem::path original = ProjectRoot() / "operator";
    std::filesystem::create_directories(files);
    for (const char* part : {"texts", "nodes", "content", "competition", "progression"}) {
      std::filesystem::copy(original / part, files / part, std::filesystem::copy_options::recursive);
    }
    for (const auto& file : std::filesystem::recursive_directory_iterator(files / "content"))
      std::filesystem::last_write_time(file, longAgo);
    StartOperator();
  }
  void StartOperator() {
    world = nullptr;  // it speaks to the operator to its end
    host = nullptr;
    host = std::make_unique<Operator>(Operator::Options{.data = folder / "host",
                                                        .now = [this] { return now; },
                                                        .passwordCost = PasswordCost::Least,
                                                        .files = files});
  }
  void Edit(const char* file, const std::string& from, const std::string& to) {
    std::string text = ReadFile(files / "content" / file);
    ASSERT_NE(text.find(from), text.npos);
    WriteFile(files / "content" / file, text.replace(text.find(from), from.size(), to));
    // A change is news even when it is older than the game.
    std::filesystem::last_write_time(files / "content" / file, longAgo += std::chrono::hours(1));
  }

  std::unique_ptr<Customer> customer;

  void StartGame(const std::string& player = {}) {
    world = nullptr;
    world = std::make_unique<World>();
    world->clock.DriveByHand(now);
    Services::Open(*world, {.data = folder / "game", .host = host.get()});
    Backend::Current().overlay = &overlay;
    Backend::Current().sessions = &sessions;
    AppStaticData::Get().configuration.baseUrl = Services::Current().network->Address();
    DatabaseManager::CreateDBManager();
    if (!player.empty()) Enter(player);
  }
  void Enter(const std::string& player) {
    customer = std::make_unique<Customer>("uid");
    customer->custId = player;
  }
  // Runs the game until the function that it is given is called.
  template <class Begin>
  void Finish(const Begin& begin) {
    bool done = false;
    begin([&](auto&&...) { done = true; });
    for (int frame = 0; !done; ++frame) {
      ASSERT_LT(frame, 2000);
      world->Step(0.1);
    }
  }
};

}  // namespace

TEST(CatalogueRun, SyncsFromTheShippedFileAndKnowsTheCardsOffline) {
  Story story;
  story.StartGame();
  const size_t shipped = DatabaseManager::GetAllCards().size();
  const int64_t watermark =
      DatabaseManager::dbManager().Scalar<int64_t>("SELECT max(modified) FROM RWCardModel");
  story.Finish([](auto done) { Services::Current().signIn.AsGuest(done); });
  story.Finish([&](auto done) {
    DatabaseManager::Instance()->StartRoutine(Backend::Current().EnsureSession());
    DatabaseUpdater().FetchCardModels(done, false);
  });
  EXPECT_EQ(story.host->publication.Cards(watermark, "en_GB")["cardModels"].size(), 0);

  story.Edit("cards/SEA-reef.json", R"("name": "Clownfish", )", R"("name": "Anemonefish", )");
  story.Edit("cards/SEA-reef.json", R"("name": "Parrotfish", )",
             R"("name": "Parrotfish", "withdrawn": true, )");
  story.StartOperator();
  EXPECT_EQ(story.host->publication.Cards(watermark, "en_GB")["cardModels"].size(), 2);
  const std::string player = story.sessions.session->customerId;
  story.StartGame(player);
  story.Finish([](auto done) { CardSummaryManager::Instance()->UpdateCardSummaryAndCardModels(done); });
  EXPECT_EQ(DatabaseManager::GetAllCards().size(), shipped - 1);
  EXPECT_EQ(DatabaseManager::GetCardModelWithCode("CLOWNFISH")->name, "Anemonefish");
  EXPECT_FALSE(DatabaseManager::GetCardModelWithCode("PARROTFISH"));
  const auto owned = CardSummaryManager::Instance()->GetOwnedCMIDs();
  EXPECT_GE(owned.size(), 40);
  CardSummaryManager::Instance()->ClearCardSummary();

  story.StartGame(player);
  Services::Current().network->faults.offline = true;
  CardSummaryManager::Instance()->GetCardSummary(nullptr);
  story.world->Run(1);
  EXPECT_EQ(CardSummaryManager::Instance()->GetOwnedCMIDs(), owned);
  EXPECT_EQ(DatabaseManager::GetCardModelWithCode("CLOWNFISH")->name, "Anemonefish");
}

TEST(CatalogueRun, OtherFormulasAreNewsForFusionsUnderWay) {
  Story story;
  story.StartGame();
  story.Finish([](auto done) { Services::Current().signIn.AsGuest(done); });
  story.Finish([](auto done) { DatabaseUpdater().FetchCardModels(done, false); });
  const std::string player = story.sessions.session->customerId;
  const auto news = [&](const Json& after) { return story.host->ownership.CardSummary(player, after); };
  const auto changes = [&] {
    return story.host->database.Read(DataPath("possessions/" + player)).get<int>();
  };
  const int64_t known = news(0)["maxTimestamp"];
  const int before = changes();
  story.Edit("formulas.json", R"("CLOWNFISH": 3)", R"("SEAANEMONE": 7)");
  story.StartOperator();
  const Json changed = news(known);
  EXPECT_EQ(changed["cards"]["1110"][5]["fuseReady"]["1"]["need"], 13);
  EXPECT_TRUE(news(changed["maxTimestamp"])["cards"].empty());
  EXPECT_EQ(changes(), before + 1) << "so that open games ask";
}
