#include "services/Links.h"

#include "engine/data/Log.h"
#include "engine/data/Records.h"
#include "services/Network.h"
#include "services/SignIn.h"

namespace {
constexpr double timeout = 15;
constexpr const char* shortPath = "l/";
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
               [done = std::move(done)](const HttpResponse& response) {
                 const auto answer = TryParseJson(response.body);
                 done(answer ? ValueOr(*answer, "link", "") : "");
               });
}

void Links::Activate(std::string address) { activated(std::move(address)); }
