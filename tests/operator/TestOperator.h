#pragma once
#include <gtest/gtest.h>

#include "operator/Operator.h"

// An operator in memory, with a clock that stands still until it is moved.
struct TestOperator {
  int64_t now = 1'700'000'000'000;
  Operator host;

  explicit TestOperator(const std::filesystem::path& data = {}, MatchBook::Rules matches = {},
                        bool isShared = false)
      : host({.data = data,
              .now = [this] { return now; },
              .passwordCost = PasswordCost::Least,
              .matches = std::move(matches),
              .isShared = isShared}) {}

  Response Ask(std::string method, std::string path, const Json& body = {}, Headers headers = {}) {
    return host.Handle({std::move(method), std::move(path), JsonText(body), std::move(headers)});
  }
  // The answer to a request that must succeed.
  Json Get(std::string method, std::string path, const Json& body = {}, Headers headers = {}) {
    const Response response = Ask(method, path, body, std::move(headers));
    EXPECT_EQ(response.status, 200) << method << " " << path << ": " << response.body;
    return ParseJson(response.body);
  }
};

struct TestPlayer {
  // Not a guest.
  static TestPlayer Named(TestOperator& test, const std::string& name) {
    const Json account = {{"provider", "google"}, {"name", name}, {"secret", "phone"}};
    return {test, test.Get("POST", "identity/signIn", account)};
  }

  TestOperator& test;
  std::string uid, refreshToken, idToken, session, customer;

  explicit TestPlayer(TestOperator& test) : TestPlayer(test, test.Get("POST", "identity/anonymous")) {}
  TestPlayer(TestOperator& test, const Json& signedIn)
      : test(test), uid(signedIn.at("uid")), refreshToken(signedIn.at("refreshToken")) {
    Enter(signedIn);
  }
  // After some hours.
  void Return() {
    Enter(test.Get("POST", "identity/refresh", {{"refreshToken", refreshToken}}));
    line.clear();
    requests = 0;
  }
  void Enter(const Json& signedIn) {
    idToken = signedIn.at("idToken");
    const Json opened = test.Get("POST", "authorisation/session", {{"token", idToken}});
    session = opened.at("token");
    customer = opened.at("customerId");
  }
  Headers Login() const { return {{"Authorization", "Bearer " + idToken}}; }
  Headers Session() const { return {{"sessionToken", session}}; }

  Response Database(std::string method, std::string path, const Json& body = {}) {
    return test.Ask(std::move(method), "database/" + path, body, Login());
  }
  Json Read(const std::string& path) { return ParseJson(Database("GET", path).body); }
  int Write(const std::string& path, const Json& value) { return Database("PUT", path, value).status; }

  // --- Matches ---
  Response EndMatch(const std::string& id, const Json& report) {
    return test.Ask("POST", "battle/end/" + id, report, Session());
  }
  Json StartAgainstRobot(const std::string& id, int channel) {
    const Json robot = test.Get("GET", "battle/multiplayer/bot/rating/200/1000/3000/0", {}, Session());
    return test.Get(
        "POST", "battle/start/" + id,
        {{"ai_opponent", true}, {"ratingEloOpponentId", robot["customerId"]}, {"channel", channel}},
        Session());
  }
  Json BeatRobot(const std::string& id, int channel) {
    StartAgainstRobot(id, channel);
    return ParseJson(EndMatch(id, {{"won", true}}).body);
  }

  std::string line;
  int requests = 0;
  // What a player asks inside the match rooms.
  void InRooms(const Json& request) {
    if (line.empty()) {
      line = test.host.Connect();
      test.Get("PUT", "connections/" + line + "/rooms", {{"version", "1"}}, Login());
    }
    test.Get("POST", "connections/" + line + "/rooms",
             {{"first", requests++}, {"requests", Json::array({request})}});
  }
  void Publish(const Json& properties) { InRooms({{"do", "properties"}, {"properties", properties}}); }
  // Card codes of a deck that can be played.
  Json Deck() {
    Json codes = Json::array();
    for (const auto& card : test.host.catalogue->Cards())
      if (codes.size() < 18 && test.host.ownership.Cards(customer, card->id).count > 0)
        codes.push_back(card->code);
    return codes;
  }
};
