#include "app/LocalisationManager.h"
#include "app/TestBackend.h"
#include "engine/data/Log.h"

namespace {

struct TestRequest : BackendRequest<Json> {
  TestRequest(WebRequest request, bool quiet) : BackendRequest(std::move(request)) {
    supressErrorMessage = quiet;
  }
};

struct Screen : Component {};

constexpr const char* unclear = "There is no answer yet. It may have been done all the same.";

struct RequestTest : testing::Test, TestBackend {
  int calls = 0, payments = 0;
  Screen& screen = world->Root().AddChild("screen").Add<Screen>();

  void SetUp() override {
    host.router.Post("test/pay/{what}", [this](Call& call) -> Response {
      ++payments;
      host.customers.Pay(call.customerId, Customers::coins, 1);
      return Json{{"what", call.Part("what")}, {"locale", call.locale}};
    });
    host.router.Get("test/refuse/{code}", [](Call& call) -> Response {
      throw Refusal(static_cast<int>(call.Number("code")), "no", call.Query("text"));
    });
    host.router.Get("test/break", [this](Call&) -> Response {
      ++calls;
      throw std::runtime_error("broken on purpose");
    });
    SignInAsGuest();
  }
  Sent<TestRequest> Ask(WebRequest request, bool quiet = false) {
    return Send<TestRequest>(std::move(request), quiet);
  }
  void Finish(const Sent<TestRequest>& sent) {
    WaitUntil([&] { return sent.Ready(); });
  }
};

TEST_F(RequestTest, OpensOneSessionForAllThatWait) {
  auto first = Ask(WebRequest::Post("test/pay/{}", "a b/c"));
  auto second = Ask(WebRequest::Post("test/pay/x"));
  Finish(first);
  Finish(second);
  EXPECT_EQ(sessions.exchanges, 1);
  EXPECT_EQ(first.Value()->answer, Json({{"what", "a b/c"}, {"locale", "en_GB"}}));

  // Renewed when under 30 seconds are left, and when the operator refuses it.
  LocalisationManager::Get().languageKey = "pt_BR";
  sessions.session->date -= sessions.session->sessionTTL - 29'000;
  Finish(first = Ask(WebRequest::Post("test/pay/y")));
  EXPECT_EQ(sessions.exchanges, 2);
  EXPECT_EQ(first.Value()->answer.at("locale"), "pt_BR");
  sessions.session->token = "ended";
  first = Ask(WebRequest::Post("test/pay/z"));
  second = Ask(WebRequest::Post("test/pay/z"));
  Finish(first);
  Finish(second);
  EXPECT_EQ(sessions.exchanges, 3);
  EXPECT_EQ(payments, 5);
}

TEST_F(RequestTest, GoesThroughWithoutTheScreenThatAsked) {
  int told = 0;
  const auto count = [&](const auto&) { ++told; };
  const auto hidden = Ask(WebRequest::Post("test/pay/x")), closed = Ask(WebRequest::Post("test/pay/y"));
  hidden.Then(&screen, count);
  closed.Then(&world->Root().AddChild("closed").Add<Screen>(), count);
  screen.object().SetActive(false);
  world->Root().Child("closed")->Destroy();
  Finish(hidden);
  Finish(closed);
  EXPECT_EQ(payments, 2);
  EXPECT_EQ(told, 1);
}

TEST_F(RequestTest, NeverPaysTwice) {
  services->network->faults.only = "test/pay";
  services->network->faults.lostAnswers = 3;
  auto sent = Ask(WebRequest::Post("test/pay/x"));
  Finish(sent);
  EXPECT_TRUE(sent.Value()->succeeded);
  EXPECT_EQ(payments, 1);

  // All attempts fail; the player taps again.
  services->network->faults.lostAnswers = 5;
  Finish(sent = Ask(WebRequest::Post("test/pay/x")));
  EXPECT_FALSE(sent.Value()->succeeded);
  EXPECT_EQ(overlay.errors, std::vector<std::string>({unclear}));
  Finish(sent = Ask(WebRequest::Post("test/pay/x")));
  EXPECT_TRUE(sent.Value()->succeeded);
  EXPECT_EQ(payments, 2);
  Finish(sent = Ask(WebRequest::Post("test/pay/x")));
  EXPECT_EQ(payments, 3);

  // Once the player has seen what came of it, the same is a new wish.
  services->network->faults.lostAnswers = 5;
  Finish(sent = Ask(WebRequest::Post("test/pay/x")));
  EXPECT_EQ(payments, 4);
  Backend::Current().Settle("test/pay/");
  Finish(sent = Ask(WebRequest::Post("test/pay/x")));
  EXPECT_EQ(payments, 5);

  // Paid for, but the answer is nonsense.
  services->network->faults.answer = "<html>";
  Finish(sent = Ask(WebRequest::Post("test/pay/x")));
  EXPECT_FALSE(sent.Value()->succeeded);
  services->network->faults.answer.reset();
  Finish(sent = Ask(WebRequest::Post("test/pay/x")));
  EXPECT_EQ(payments, 6);
}

TEST_F(RequestTest, ReportsRefusalsAndGivesUpInTime) {
  const struct {
    const char* path;
    bool quiet;
    int code;
    std::vector<std::string> shown;
  } refusals[] = {
      {"test/refuse/207", false, 207, {"Code expired."}},
      {"test/refuse/335", false, 335, {"Something went wrong, please try again. (335)"}},
      {"test/refuse/512", false, 512, {"Cannot contact the server. (512)"}},
      {"test/refuse/207?text=Too%20late", false, 207, {"Too late"}},
      {"test/refuse/207", true, 207, {}},
  };
  for (const auto& refusal : refusals) {
    overlay.errors.clear();
    auto sent = Ask({"GET", refusal.path}, refusal.quiet);
    Finish(sent);
    EXPECT_EQ(sent.Value()->error.code, refusal.code);
    EXPECT_EQ(overlay.errors, refusal.shown);
  }
  EXPECT_EQ(services->analytics.Sent("network_error").size(), 4u * 3);

  const double start = world->clock.time;
  auto sent = Ask(WebRequest::Get("test/break"));
  Finish(sent);
  EXPECT_EQ(calls, 5);
  EXPECT_NEAR(world->clock.time - start, 1 + 2 + 3 + 4, 2);
  EXPECT_EQ(sent.Value()->error.code, 500);

  // Too slow counts as no answer.
  services->network->faults = {.delay = 50, .only = "test/"};
  WebRequest slow = WebRequest::Get("test/break");
  slow.timeout = 3;
  const double slowStart = world->clock.time;
  Finish(sent = Ask(slow));
  EXPECT_NEAR(world->clock.time - slowStart, 5 * 3 + 10, 2);
}

TEST_F(RequestTest, WaitsForTheConnection) {
  // On a silent line the first attempt takes its time.
  for (const NetworkFaults& faults : {NetworkFaults{.offline = true}, {.silent = true}}) {
    services->network->faults = faults;
    auto first = Ask(WebRequest::Post("test/pay/x"));
    auto second = Ask(WebRequest::Post("test/pay/y"));
    Wait(33);
    EXPECT_EQ(overlay.waiting, "No internet connection detected. Waiting to reconnect.");
    Wait(600);
    services->network->faults = {};
    Wait(8);
    EXPECT_TRUE(first.Ready() && first.Value()->succeeded && second.Ready());
    EXPECT_EQ(overlay.waiting, "");
    EXPECT_TRUE(overlay.errors.empty());
  }
}

TEST_F(RequestTest, WhatThePlayerHasGivenUpIsNotAskedForLater) {
  services->network->faults.offline = true;
  const auto before = Ask(WebRequest::Post("test/pay/x"));
  Wait(1);
  const double since = world->clock.time;
  const auto givenUp = Ask(WebRequest::Post("test/pay/y"));
  Wait(30);
  Backend::Current().GiveUpWaiting(since);
  Finish(givenUp);
  EXPECT_FALSE(givenUp.Value()->succeeded);
  services->network->faults.offline = false;
  Finish(before);
  Finish(Ask(WebRequest::Post("test/pay/z")));
  EXPECT_EQ(payments, 2);
  EXPECT_TRUE(overlay.errors.empty());
}

TEST_F(RequestTest, WhoGoesBackFromALineThatStaysSilentTakesBackWhatHasntArrived) {
  const auto goBackFrom = [&](const std::vector<const char*>& paths) {
    overlay.errors.clear();
    const double since = world->clock.time;
    std::vector<Sent<TestRequest>> sent = {Ask(WebRequest::Get("test/break"))};
    for (const char* path : paths) sent.push_back(Ask(WebRequest::Post("test/pay/{}", std::string(path))));
    Wait(9);
    Backend::Current().GiveUpWaiting(since);
    Wait(0.2);
    for (const auto& one : sent) EXPECT_TRUE(one.Ready() && !one.Value()->succeeded);
    EXPECT_EQ(overlay.errors, std::vector<std::string>(paths.size(), unclear));
  };
  int answeredLate = 0;
  Backend::Current().answeredLate.Add([&](const std::string& path) { answeredLate += path == "test/pay/y"; });
  Finish(Ask(WebRequest::Post("test/pay/before")));
  ASSERT_EQ(payments, 1);

  services->network->faults.silent = true;  // on the way there
  goBackFrom({"x", "y"});
  Wait(9);
  services->network->faults = {};
  Finish(Ask(WebRequest::Post("test/pay/x")));
  EXPECT_EQ(payments, 2) << "the player wants it after all";
  Wait(60);
  EXPECT_EQ(payments, 2);
  EXPECT_EQ(answeredLate, 0) << "the other one never will be";
  Finish(Ask(WebRequest::Post("test/pay/y")));
  EXPECT_EQ(payments, 3);

  services->network->faults = {.delay = 1000, .only = "test/"};  // on the way back
  goBackFrom({"x", "y"});
  EXPECT_EQ(payments, 5);
  services->network->faults = {};
  Finish(Ask(WebRequest::Post("test/pay/x")));
  EXPECT_EQ(payments, 5) << "the same tap once more means the same payment";
  Wait(60);
  EXPECT_EQ(answeredLate, 1);
  Finish(Ask(WebRequest::Post("test/pay/y")));
  EXPECT_EQ(payments, 6) << "unless the player has seen it meanwhile";

  // Somebody else has nothing to do with it.
  services->network->faults.silent = true;
  goBackFrom({"z"});
  services->signIn.SignOut();
  services->network->faults = {};
  SignInAsEve();
  Wait(60);
  EXPECT_EQ(payments, 6);
  EXPECT_EQ(calls, 1);
}

TEST_F(RequestTest, WhatGoesOnIsSentUntilItIsAnswered) {
  struct KeptRequest : TestRequest {
    KeptRequest() : TestRequest(WebRequest::Post("test/pay/x"), false) { goesOn = true; }
  };
  services->network->faults = {.lostAnswers = 8, .only = "test/"};
  const double since = world->clock.time;
  const auto first = Send<KeptRequest>();
  Wait(20);
  Backend::Current().GiveUpWaiting(since);
  Wait(1);
  EXPECT_FALSE(first.Ready());
  const auto second = Send<KeptRequest>();  // takes its place
  WaitUntil([&] { return second.Ready(); });
  EXPECT_TRUE(second.Value()->succeeded);
  Wait(60);
  EXPECT_FALSE(first.Ready());
  EXPECT_EQ(payments, 1);
  EXPECT_TRUE(overlay.errors.empty());
}

TEST_F(RequestTest, ActsForNobodyElse) {
  auto sent = Ask(WebRequest::Get("test/break"));
  WaitUntil([&] { return calls == 2; });
  services->signIn.SignOut();
  SignInAsEve();
  Finish(sent);
  EXPECT_EQ(calls, 2);
  EXPECT_TRUE(overlay.errors.empty());
}

TEST_F(RequestTest, KeepsSecretsOutOfTheLog) {
  std::string log;
  {
    const LogListener listener([&](LogLevel, const std::string& text) { log += text + "\n"; });
    services->network->faults.answer = "{";
    Finish(Ask(WebRequest::Get("test/refuse/1")));
    services->network->faults = {};
    Finish(Ask(WebRequest::Get("test/break")));
  }
  EXPECT_NE(log.find("test/break"), log.npos);
  ASSERT_TRUE(sessions.session);
  EXPECT_EQ(log.find(sessions.session->token), log.npos);
}

}  // namespace
