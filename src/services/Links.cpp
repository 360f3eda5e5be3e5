#include "services/Links.h"

#include <thread>

#include "engine/core/World.h"
#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "engine/data/Records.h"
#include "services/Network.h"
#include "services/SignIn.h"

namespace {
constexpr double timeout = 15;
constexpr const char* shortPath = "l/";

// What a player has tapped isn't lost with the connection.
Routine ExpandLater(Links& links, std::string address, std::function<void(const std::string&)> done) {
  constexpr double pause = 5;
  co_await Seconds(pause);
  links.Expand(address, std::move(done));
}
}  // namespace

void Links::Shorten(const std::string& address, std::function<void(const std::string&)> done) {
  signIn.IdToken(false, [=, this](const std::string& token) {
    network.Send({.url = network.Address() + "links",
                  .method = "POST",
                  .headers = {{"Authorization", "Bearer " + token}},
                  .body = JsonText({{"link", address}}),
                  .timeout = timeout},
                 [=, this](const HttpResponse& response) {
                   const auto answer = response.Ok() ? TryParseJson(response.body) : std::nullopt;
                   const std::string path = answer ? ValueOr(*answer, "path", "") : "";
                   if (path.empty())
                     LogWarning("No short link: status {} {}", response.status, response.error);
                   done(path.empty() ? "" : network.Address() + path);
                 });
  });
}

void Links::Expand(const std::string& address, std::function<void(const std::string&)> done) {
  if (!address.starts_with(network.Address() + shortPath)) {
    done(address);
    return;
  }
  network.Send({.url = address, .headers = {{"Accept", "application/json"}}, .timeout = timeout},
               [=, this](const HttpResponse& response) {
                 constexpr int serverError = 500;
                 if (response.status == 0 || response.status >= serverError) {
                   World::Current().routines.Start(ExpandLater(*this, address, done));
                   return;
                 }
                 const auto answer = TryParseJson(response.body);
                 done(answer ? ValueOr(*answer, "link", "") : "");
               });
}

bool Links::PassOn(const std::filesystem::path& data, const std::string& link) {
  constexpr int tenthsToWait = 15;
  if (!std::filesystem::exists(data)) return false;
  WriteFile(data / file, link);
  for (int i = 0; i < tenthsToWait; ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    if (!std::filesystem::exists(data / file)) return true;
  }
  return !std::filesystem::remove(data / file);
}

void Links::Poll() {
  std::error_code none;
  if (!std::filesystem::exists(handedOver, none)) return;
  const std::string link = ReadFile(handedOver);
  std::filesystem::remove(handedOver, none);
  Activate(link);
}

void Links::Activate(std::string address) { activated(std::move(address)); }
