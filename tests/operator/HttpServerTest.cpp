#include "operator/HttpServer.h"

#include <httplib.h>

#include <thread>

#include "operator/TestOperator.h"

namespace {

// Two games on one machine: one sees the other come and go.
TEST(HttpServer, StreamsWhatChangesAndNoticesWhoLeaves) {
  TestOperator test;
  TestPlayer ada(test), ben(test);
  HttpServer server(test.host, std::chrono::milliseconds(10));
  const int port = server.Bind("127.0.0.1", 0);
  ASSERT_GT(port, 0);
  std::thread serving([&] { server.Run(); });

  const std::string online = "cust_profiles/" + ada.customer + "/onlineV2";
  const std::string benLine = test.host.Connect();
  const auto nextForBen = [&] {
    test.host.database.connections.Wait(benLine, std::chrono::seconds(20));
    const std::vector<Json> events = test.host.TakeEvents(benLine);
    return events.empty() ? Json("nothing came") : events.back().at("data");
  };
  test.Get("PUT", "connections/" + benLine + "/listeners/x", {{"path", online}}, ben.Login());
  EXPECT_EQ(nextForBen(), 0);

  httplib::Client game("127.0.0.1", port);
  const httplib::Headers login = {{"Authorization", "Bearer " + ada.idToken}};
  std::string stream;
  game.Get("/events", [&](const char* data, size_t length) {
    stream.append(data, length);
    if (stream.find("\"connection\"") == stream.npos) return true;
    const Json opened = ParseJson(stream.substr(6, stream.find('\n') - 6));
    httplib::Client other("127.0.0.1", port);
    const std::string last =
        "/connections/" + opened.at("connection").get<std::string>() + "/onDisconnect/" + online;
    EXPECT_EQ(other.Put(last, login, "0", "application/json")->status, 200);
    EXPECT_EQ(other.Put("/database/" + online, login, "1", "application/json")->status, 200);
    EXPECT_EQ(nextForBen(), 1);
    return false;  // the game is closed
  });
  EXPECT_EQ(nextForBen(), 0);
  server.Stop();
  serving.join();
}

}  // namespace
