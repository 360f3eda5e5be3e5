#include "operator/HttpServer.h"

#include <fmt/format.h>
#include <httplib.h>

#include <thread>

#include "engine/core/Clock.h"
#include "engine/core/TimeOfDay.h"
#include "engine/data/TemporaryFolder.h"
#include "operator/TestOperator.h"
#include "services/HttpNetwork.h"

namespace {

struct ServedOperator {
  TestOperator test;
  HttpServer server;
  const int port = server.Bind("127.0.0.1", 0);
  std::thread serving{[this] { server.Run(test.host); }};

  explicit ServedOperator(bool isBehindProxy = false, size_t mostConnections = limits::connections)
      : server(std::chrono::milliseconds(10), isBehindProxy, mostConnections) {}
  ~ServedOperator() {
    server.Stop();
    serving.join();
  }
  httplib::Client Client() const { return httplib::Client("127.0.0.1", port); }
};

struct HttpServerTest : testing::Test, ServedOperator {};

// Two games on one machine: one sees the other come and go.
TEST_F(HttpServerTest, StreamsWhatChangesAndNoticesWhoLeaves) {
  TestPlayer ada(test), ben(test);
  const std::string online = "cust_profiles/" + ada.customer + "/onlineV2";
  const std::string benLine = test.host.Connect();
  const auto nextForBen = [&] {
    std::vector<Json> events;
    for (int i = 0; i < 2000 && events.empty(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
      events = test.host.TakeEvents(benLine);
    }
    return events.empty() ? Json("nothing came") : events.back().at("data");
  };
  test.Get("PUT", "connections/" + benLine + "/listeners/x", {{"path", online}}, ben.Login());
  EXPECT_EQ(nextForBen(), 0);

  const httplib::Headers login = {{"Authorization", "Bearer " + ada.idToken}};
  std::string stream;
  Client().Get("/events", [&](const char* data, size_t length) {
    stream.append(data, length);
    if (!stream.ends_with(":\n\n")) return true;  // the pulse of a quiet line
    const Json opened = ParseJson(stream.substr(6, stream.find('\n') - 6));
    httplib::Client other = Client();
    const std::string last =
        "/connections/" + opened.at("connection").get<std::string>() + "/onDisconnect/" + online;
    EXPECT_EQ(other.Put(last, login, "0", "application/json")->status, 200);
    EXPECT_EQ(other.Put("/database/" + online, login, "1", "application/json")->status, 200);
    EXPECT_EQ(nextForBen(), 1);
    return false;  // the game is closed
  });
  EXPECT_EQ(nextForBen(), 0);
}

// A device's own clock may be years wrong.
TEST_F(HttpServerTest, GamesGoByItsClock) {
  const Clock clock;
  const int64_t before = clock.UtcNow();
  HttpNetwork network(clock, fmt::format("http://127.0.0.1:{}", port));
  network.Send({.url = network.Address() + "configuration"});
  network.Settle();
  EXPECT_NEAR(static_cast<double>(clock.UtcNow()), static_cast<double>(test.now), 5000);
  TimeOfDay::Correct(before, 0);
}

TEST_F(HttpServerTest, GamesNoticeThatItHasGoneAndThatItIsBack) {
  Clock clock;
  HttpServer late{std::chrono::milliseconds(10)};
  const int latePort = HttpServer{std::chrono::milliseconds(10)}.Bind("127.0.0.1", 0);  // free again by now
  HttpNetwork network(clock, fmt::format("http://127.0.0.1:{}", latePort));
  network.Send({.url = network.Address() + "configuration"});
  EXPECT_TRUE(network.Reachable());
  network.Settle();
  clock.Advance(0.1);
  network.Poll();
  EXPECT_FALSE(network.Reachable());
  ASSERT_EQ(late.Bind("127.0.0.1", latePort), latePort);
  std::thread running([&] { late.Run(test.host); });
  for (int i = 0; i < 2000 && !network.Reachable(); ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    clock.Advance(0.005);
    network.Poll();
  }
  EXPECT_TRUE(network.Reachable());
  late.Stop();
  running.join();
}

// A hotel wants a login first, and a proxy has its own opinion of what may pass.
TEST(HttpNetwork, WhatSomebodyElseAnswersIsNoAnswer) {
  httplib::Server hotel;
  hotel.Get("/(\\d+)", [](const httplib::Request& request, httplib::Response& response) {
    response.status = std::stoi(request.matches[1]);
    response.set_header("Date", "Tue, 01 Jan 1980 00:00:00 GMT");
    response.set_content(R"({"error": {"code": 404}})", "application/json");
  });
  const int port = hotel.bind_to_any_port("127.0.0.1");
  std::thread serving([&] { hotel.listen_after_bind(); });
  Clock clock;
  const int64_t now = clock.UtcNow();
  HttpNetwork network(clock, fmt::format("http://127.0.0.1:{}", port));
  for (const char* status : {"200", "400", "401", "403", "404", "502"}) {
    const auto call = network.Send({.url = network.Address() + status});
    network.Settle();
    clock.Advance(2);
    network.Poll();
    EXPECT_TRUE(call->Done() && call->response.status == 0) << status;
  }
  EXPECT_FALSE(network.Reachable());
  EXPECT_NEAR(static_cast<double>(clock.UtcNow()), static_cast<double>(now), 5000);
  hotel.stop();
  serving.join();
}

TEST_F(HttpServerTest, TakesLongBodiesFromPlayersOnly) {
  TestPlayer player(test);
  const httplib::Headers login = {{"Authorization", "Bearer " + player.idToken}};
  const std::string path = "/database/gameLog/transcript/match/" + player.customer;
  const auto put = [&](const httplib::Headers& headers, size_t size) {
    const auto answer = Client().Put(path, headers, '"' + std::string(size, 'x') + '"', "application/json");
    return answer ? answer->status : 0;
  };
  EXPECT_EQ(put(login, 200'000), 200);
  EXPECT_EQ(put({}, 200'000), 413);
  EXPECT_EQ(put(login, 2'000'000), 413);
  EXPECT_EQ(put({{"Authorization", "Bearer " + player.idToken}, {"Content-Encoding", "gzip"}}, 5), 415);
  EXPECT_EQ(put({{"Authorization", "Bearer " + player.idToken}, {"Cookie", std::string(5000, 'x')}}, 5), 0);
  player.InRooms({{"do", "lobby"}});
  const Json moves = {{"first", 1}, {"requests", Json::array()}, {"of a long match", std::string(9000, 'x')}};
  const std::string rooms = "/connections/" + player.line + "/rooms";
  EXPECT_EQ(Client().Post(rooms, JsonText(moves), "application/json")->status, 200) << "by their line";
}

TEST(HttpServer, BelievesOnlyTheProxyWhereAPlayerIs) {
  const struct {
    const char *forwarded, *line;
  } players[] = {
      {"192.0.2.1, 2001:db8:1:2:3::4", "2001:db8:1::"}, {"::ffff:192.0.2.7", "192.0.2.7"}, {"me", ""}};
  for (const bool isBehindProxy : {true, false}) {
    ServedOperator at(isBehindProxy);
    for (const auto& [forwarded, line] : players) {
      const httplib::Headers claimedAndAdded = {{"X-Forwarded-For", "192.0.2.3"},
                                                {"X-Forwarded-For", forwarded}};
      at.Client().Post("/identity/anonymous", claimedAndAdded, "{}", "application/json");
      EXPECT_EQ(at.test.host.shares.Taken(limits::newPlayers, line, at.test.now),
                isBehindProxy && *line ? 1 : 0)
          << forwarded;
    }
  }
}

TEST(HttpServer, NobodyTakesAllConnections) {
  ServedOperator at(false, 5);
  const auto isAnswered = [](httplib::Client& client) { return bool(client.Get("/configuration")); };
  TestPlayer ada(at.test);
  std::string stream;
  std::vector<std::unique_ptr<httplib::Client>> kept;
  at.Client().Get("/events", [&](const char* data, size_t length) {
    if (!std::exchange(stream, stream + std::string(data, length)).empty()) return kept.size() < 20;
    const std::string name = ParseJson(stream.substr(6, stream.find('\n') - 6)).at("connection");
    at.test.Get("PUT", "connections/" + name + "/listeners/x", {{"path", "level"}}, ada.Login());
    while (kept.size() < 20) {
      kept.push_back(std::make_unique<httplib::Client>("127.0.0.1", at.port));
      kept.back()->set_keep_alive(true);
      EXPECT_TRUE(isAnswered(*kept.back())) << kept.size();
    }
    EXPECT_TRUE(at.test.host.database.connections.IsOpen(name)) << "players keep theirs";
    return true;
  });
  EXPECT_TRUE(isAnswered(*kept.front())) << "over another one";
}

TEST(HttpServer, NobodyFillsItWithLines) {
  ServedOperator at(false, 10);
  const Clock clock;
  HttpNetwork network(clock, fmt::format("http://127.0.0.1:{}", at.port));
  TestPlayer eve(at.test);
  std::vector<std::unique_ptr<EventLine>> lines;
  for (int i = 0; i < 10; ++i) {
    lines.push_back(network.OpenLine());
    for (; lines.back()->Name().empty(); network.Poll())
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    at.test.Get("PUT", "connections/" + lines.back()->Name() + "/listeners/x", {{"path", "level"}},
                eve.Login());
  }
  EXPECT_TRUE(at.Client().Get("/configuration"));
}

TEST_F(HttpServerTest, AnswersOthersWhilePasswordsAreHashed) {
  std::vector<std::thread> players;
  for (int i = 0; i < 8; ++i) {
    players.emplace_back([&, i] {
      const std::string body =
          JsonText({{"email", fmt::format("p{}@example.com", i)}, {"password", "analytical"}});
      EXPECT_EQ(Client().Post("/identity/signUp", body, "application/json")->status, 200);
      EXPECT_EQ(Client().Post("/identity/signIn", body, "application/json")->status, 200);
    });
  }
  for (std::thread& player : players) player.join();
}

TEST_F(HttpServerTest, NeitherPortNorFolderIsShared) {
  EXPECT_EQ(HttpServer().Bind("127.0.0.1", port), 0);
  const TemporaryFolder folder;
  {
    TestOperator first(folder.path);
    EXPECT_THROW(TestOperator second(folder.path), DataError);
  }
  TestOperator again(folder.path);
}

}  // namespace
