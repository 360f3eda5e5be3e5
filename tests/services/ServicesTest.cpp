#include "services/Services.h"

#include <thread>

#include "operator/HttpServer.h"
#include "services/TestWorld.h"
#include "services/WebAddress.h"

namespace {

struct ServicesTest : testing::Test, TestWorld {};

TEST_F(ServicesTest, KeepsTheAccountAndRenewsItsProof) {
  SignInAsGuest();
  const std::string uid = services->signIn.Account()->uid;
  std::string first;
  services->signIn.IdToken(false, [&](const std::string& token) { first = token; });
  EXPECT_NE(first, "");
  Start();
  ASSERT_TRUE(services->signIn.Account());
  EXPECT_EQ(services->signIn.Account()->uid, uid);

  // Whoever asks while the token is being renewed gets the same one.
  std::vector<std::string> tokens;
  for (int i = 0; i < 2; ++i)
    services->signIn.IdToken(false, [&](const std::string& token) { tokens.push_back(token); });
  WaitUntil([&] { return tokens.size() == 2; });
  EXPECT_EQ(tokens[0], tokens[1]);
  EXPECT_NE(tokens[0], "");

  std::string message;
  services->signIn.WithEmail("ada@cards.example", "secret word",
                             [&](const std::string& text) { message = text; });
  WaitUntil([&] { return !message.empty(); });
  EXPECT_EQ(message, "There is no account with this e-mail address.");
  message = "?";
  services->signIn.LinkEmail("ada@cards.example", "secret word",
                             [&](const std::string& text) { message = text; });
  WaitUntil([&] { return message != "?"; });
  EXPECT_EQ(message, "");
  EXPECT_FALSE(services->signIn.Account()->isAnonymous);
  EXPECT_EQ(services->signIn.Account()->uid, uid);

  // What this sign-in led to opens nothing any more.
  std::string token;
  services->signIn.IdToken(false, [&](const std::string& text) { token = text; });
  services->signIn.SignOut();
  Wait(1);
  EXPECT_EQ(host.Handle({"GET", "identity/account", {}, {{"Authorization", token}}}).status, 401);
  Start();
  EXPECT_FALSE(services->signIn.Account());

  // What an operator that fails says of it is for its developers.
  host.Change([&] { host.store.Run("DROP TABLE provider"); });
  message = "?";
  services->signIn.WithProvider("google", "Ada", [&](const std::string& text) { message = text; });
  WaitUntil([&] { return message != "?"; });
  EXPECT_EQ(message, "The server can't be reached.");
}

TEST_F(ServicesTest, AGuestIsNeverLost) {
  SignInAsGuest();
  const std::string uid = services->signIn.Account()->uid;
  services->signIn.SignOut();
  Start();
  EXPECT_FALSE(services->signIn.Account());
  operatorLead += 400LL * 24 * 3600 * 1000;  // comes back after more than a year
  SignInAsGuest();
  EXPECT_EQ(services->signIn.Account()->uid, uid);

  // Nor by a damaged file.
  WriteFile(folder.path / "game/account.json", "{");
  Start();
  EXPECT_FALSE(services->signIn.Account());
  SignInAsGuest();
  EXPECT_EQ(services->signIn.Account()->uid, uid);

  // A guest whose key can't be kept isn't a success.
  services->signIn.DeleteAccount({});
  Wait(1);
  std::filesystem::create_directories(folder.path / "game/account.json/in the way");
  std::string message;
  services->signIn.AsGuest([&](const std::string& text) { message = text; });
  Wait(1);
  EXPECT_EQ(message, "This device has no room left.");
  EXPECT_FALSE(services->signIn.Account());
}

TEST_F(ServicesTest, EachOperatorHasAFolderOfItsOwn) {
  const std::filesystem::path data = folder.path / "new", old = folder.path / "old";
  std::filesystem::create_directories(old / "operator");  // older than the note
  for (const auto& [place, first, second] :
       {std::tuple(data, "http://a.example/", ""), {old, "", "http://a.example"}}) {
    EXPECT_EQ(Services::FolderOf(place, first), place);
    EXPECT_EQ(Services::FolderOf(place, second).parent_path(), place);
    EXPECT_EQ(Services::FolderOf(place, first), place);
  }
  EXPECT_NE(Services::FolderOf(data, "http://b.example/"), Services::FolderOf(data, ""));
}

TEST_F(ServicesTest, GivesNobodyTheProofOfAnotherAccount) {
  SignInAsGuest();
  const std::string guest = services->signIn.Account()->uid;
  services->signIn.WithProvider("google", "Ada", {});
  std::optional<std::string> asked;
  services->signIn.IdToken(true, [&](const std::string& token) { asked = token; });
  WaitUntil([&] { return asked.has_value(); });
  EXPECT_EQ(*asked, "");
  EXPECT_NE(services->signIn.Account()->uid, guest);
  asked.reset();
  services->signIn.IdToken(true, [&](const std::string& token) { asked = token; });
  WaitUntil([&] { return asked.has_value(); });
  EXPECT_NE(*asked, "");
}

// Two games on one machine, over real sockets.
TEST_F(ServicesTest, SharesAnOperatorOverHttp) {
  // Its clock stands still: the server reads it from threads of its own.
  Operator shared({.now = [] { return testStart; }, .passwordCost = PasswordCost::Least});
  HttpServer server;
  const int port = server.Bind("127.0.0.1", 0);
  ASSERT_GT(port, 0);
  std::thread thread([&] { server.Run(shared); });
  {
    World* const here = world.get();
    Services overHttp(*here, {.data = folder / "other", .address = fmt::format("http://127.0.0.1:{}", port)});
    const auto wait = [&](auto condition) {
      for (const double end = Clock::RealSeconds() + 20; !condition() && Clock::RealSeconds() < end;) {
        here->Step(0.001);
        std::this_thread::yield();
      }
      EXPECT_TRUE(condition());
    };
    bool signedIn = false;
    overHttp.signIn.AsGuest([&](const std::string& message) { signedIn = message.empty(); });
    wait([&] { return signedIn; });
    const std::string path = "prefs/" + overHttp.signIn.Account()->uid;
    Json heard;
    overHttp.database.Reference(path).On(DataEvent::Value, nullptr,
                                         [&](const DataSnapshot& snapshot) { heard = snapshot.value; });
    overHttp.database.Reference(path + "/own word").Set(1);
    wait([&] { return heard == Json({{"own word", 1}}) && shared.database.Read(DataPath(path)) == heard; });
    shared.Change([&] { shared.database.Write(DataPath(path), {{"other", 2}}, shared.Now()); });
    wait([&] { return heard == Json({{"other", 2}}); });
    std::string address;
    overHttp.links.Shorten("https://cards.example/?a=1", [&](const std::string& shortAddress) {
      EXPECT_TRUE(shortAddress.starts_with(overHttp.network->Address()));
      overHttp.links.Expand(shortAddress, [&](const std::string& longAddress) { address = longAddress; });
    });
    wait([&] { return !address.empty(); });
    EXPECT_EQ(address, "https://cards.example/?a=1");
  }
  server.Stop();
  thread.join();
}

TEST(WebAddressTest, TakesApartAndPutsTogether) {
  EXPECT_EQ(AddressPath("cards/{}/{}", "../a b?", 12), "cards/..%2Fa%20b%3F/12");
  EXPECT_EQ(AddressPath("cards/{}", ".."), "cards/%2E%2E");
  const auto address =
      WebAddress::Parse("https://cards.example/open%20it?pnData=A%26B&name=Ada+L&empty=&flag");
  ASSERT_TRUE(address);
  EXPECT_EQ(address->path, "/open it");
  EXPECT_EQ(address->Query("pnData"), "A&B");
  EXPECT_EQ(address->Query("name"), "Ada L");
  EXPECT_EQ(address->query.size(), 4u);
  for (const char* bad : {"", "file:///etc/passwd", "javascript:alert(1)", "-x", "cards", "https://"})
    EXPECT_FALSE(WebAddress::Parse(bad)) << bad;
}

TEST_F(ServicesTest, OpensOnlyWebAddresses) {
  std::vector<std::string> opened;
  services->browser.launch = [&](const std::string& address) { opened.push_back(address); };
  EXPECT_FALSE(services->browser.Open("file:///etc/passwd"));
  EXPECT_FALSE(services->browser.Open("$(reboot)"));
  EXPECT_TRUE(services->browser.Open("https://cards.example/?a=1"));
  EXPECT_TRUE(services->browser.WriteMail("help@cards.example", "Hi & bye", "1\n2"));
  EXPECT_EQ(opened,
            std::vector<std::string>({"https://cards.example/?a=1",
                                      "mailto:help%40cards.example?subject=Hi%20%26%20bye&body=1%0A2"}));
}

TEST_F(ServicesTest, PreferencesOutliveAGameThatIsKilled) {
  services->preferences.SetInt("music", 3);
  Wait(2);
  EXPECT_EQ(Preferences(services->data / "preferences.json").GetInt("music"), 3);
}

TEST_F(ServicesTest, KeepsNotificationsAcrossRestarts) {
  const int64_t now = world->clock.UtcNow();
  services->notifications.Schedule({.time = now + 5000, .text = "soon"});
  const int64_t never = services->notifications.Schedule({.time = now + 5000, .text = "never"});
  services->notifications.Cancel(never);
  Start();
  Wait(4);
  EXPECT_TRUE(services->notifications.Shown().empty());
  Wait(2);
  ASSERT_EQ(services->notifications.Shown().size(), 1u);
  std::string opened;
  services->notifications.opened.Add(
      [&](const DeviceNotification& notification) { opened = notification.text; });
  services->notifications.Open(services->notifications.Shown()[0].id);
  EXPECT_EQ(opened, "soon");
  EXPECT_TRUE(services->notifications.Shown().empty());
}

}  // namespace
