#include <chrono>
#include <cstdio>
#include <cstdlib>

#include <fmt/format.h>

#include "battle/engine/live/ContentCatalogue.h"
#include "battle/engine/live/MatchReferee.h"
#include "battle/engine/live/RefereeProcess.h"
#include "engine/data/Random.h"
#include "operator/HttpServer.h"
#include "operator/Operator.h"

namespace {

struct Settings {
  std::string listen = "127.0.0.1";
  int port = 8090;
  std::filesystem::path data = "operator-data";
  int seasonMinutes = 7 * 24 * 60;
  bool cheats = false;
  std::string address = {};  // where players find it, and where links in mails lead
  bool isBehindProxy = false;
};

bool Read(int count, char** arguments, Settings& settings) {
  for (int i = 1; i < count; i += 2) {
    const std::string name = arguments[i];
    if (name == "--cheats" || name == "--behind-proxy") {
      (name == "--cheats" ? settings.cheats : settings.isBehindProxy) = true;
      --i;  // it has no value
      continue;
    }
    if (i + 1 == count) return false;
    if (name == "--listen") {
      settings.listen = arguments[i + 1];
    } else if (name == "--port") {
      settings.port = std::atoi(arguments[i + 1]);
    } else if (name == "--address") {
      settings.address = arguments[i + 1];
    } else if (name == "--data") {
      settings.data = arguments[i + 1];
    } else if (name == "--season") {
      settings.seasonMinutes = std::atoi(arguments[i + 1]);
    } else {
      return false;
    }
  }
  return settings.seasonMinutes > 6;  // an event takes three sevenths of it
}

int64_t EpochMilliseconds() {
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

}  // namespace

int main(int count, char** arguments) {
  Settings settings;
  if (!Read(count, arguments, settings)) {
    fmt::print(
        stderr,
        "operator-server [--listen ADDRESS] [--port NUMBER] [--address http://NAME/] [--behind-proxy]\n"
        "                [--data FOLDER] [--season MINUTES] [--cheats]\n"
        "docs/shared-operator.md explains them.\n");
    return 2;
  }
  try {
    const MatchReferee referee(
        std::make_shared<ContentCatalogue>(*Catalogue::Shared(ProjectRoot() / "operator/content")));
    const RefereeProcess process(referee);
    HttpServer server(std::chrono::seconds(5), settings.isBehindProxy);
    const int port = server.Bind(settings.listen, settings.port);
    if (!port) {
      fmt::print(stderr, "Can't listen on {}:{}\n", settings.listen, settings.port);
      return 1;
    }
    const auto drawArenas = [&](const std::string& rules, const std::string& gameType) {
      return referee.DrawArenas(rules, gameType, Chance());
    };
    Operator host({.data = settings.data,
                   .now = EpochMilliseconds,
                   .seasonLength = settings.seasonMinutes * 60'000LL,
                   .matches = {.referee = std::ref(process), .arenas = drawArenas, .shortestTurn = 5000},
                   .cheats = settings.cheats,
                   .isShared = true});
    std::string& address = settings.address;
    if (address.empty() && (settings.listen == "0.0.0.0" || settings.listen == "::"))
      fmt::print(stderr, "Without --address the links in mails lead nowhere\n");
    if (settings.listen.find(':') != std::string::npos) settings.listen = "[" + settings.listen + "]";
    if (address.empty()) address = fmt::format("http://{}:{}", settings.listen, port);
    host.identity.address = address.ends_with('/') ? address : address + "/";
    fmt::print("{}\n", host.identity.address);
    std::fflush(stdout);
    server.Run(host);
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
