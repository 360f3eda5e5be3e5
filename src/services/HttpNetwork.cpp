#include "services/HttpNetwork.h"

#include <curl/curl.h>

#include "engine/core/Clock.h"
#include "engine/core/TimeOfDay.h"
#include "engine/data/Records.h"
#include "operator/HttpServer.h"
#include "services/EventReader.h"

namespace {

// The operator gives a sign of life every few seconds.
constexpr double longestSilence = 15;

class HttpLine : public EventLine {
 public:
  HttpLine(std::shared_ptr<HttpClient> client, const std::string& address) : client(std::move(client)) {
    stream = this->client->Send({.url = address + "events",
                                 .timeout = 0,
                                 .onChunk =
                                     [this](std::string_view chunk) {
                                       heard = Clock::RealSeconds();
                                       parser.Feed(chunk);
                                     }},
                                [this](const HttpResponse&) { ended = true; });
  }
  ~HttpLine() override { client->Cancel(stream); }
  const std::string& Name() const override { return name; }
  bool Ended() const override { return ended || Clock::RealSeconds() - heard > longestSilence; }
  std::vector<Json> Take() override { return reader.Read(std::exchange(events, {})); }

 private:
  const std::shared_ptr<HttpClient> client;
  HttpId stream = 0;
  std::string name;
  std::vector<std::string> events;  // not read yet
  EventReader reader;
  bool ended = false;
  double heard = Clock::RealSeconds();
  EventStreamParser parser{[this](const std::string&, const std::string& data) {
    if (!name.empty()) return events.push_back(data);
    if (const auto greeting = TryParseJson(data)) name = ValueOr(*greeting, "connection", "");
  }};
};

}  // namespace

HttpNetwork::HttpNetwork(const Clock& clock, std::string address)
    : Network(clock),
      address(address.ends_with('/') ? address : address + "/"),
      client(std::make_shared<HttpClient>()) {}

void HttpNetwork::Start(const NetworkCallPtr& call, const HttpRequest& request) {
  ++unanswered;
  client->Send(request, [this, call, isOperators = request.url.starts_with(address),
                         sent = Clock::RealSeconds()](HttpResponse response) {
    --unanswered;
    // The operator may have been asked all the same: by a proxy that lost patience with it.
    if (isOperators && response.status != 0 && response.Header(HttpServer::mark).empty())
      response = {.error = "somebody else answered", .reached = true};
    if (const time_t date = isOperators ? curl_getdate(response.Header("Date").c_str(), nullptr) : -1;
        date > 0)
      TimeOfDay::Correct(int64_t{date} * 1000, std::llround((Clock::RealSeconds() - sent) * 1000));
    Receive(call, std::move(response));
  });
}

void HttpNetwork::Work() { client->Poll(); }

void HttpNetwork::Settle() {
  constexpr double longest = 2;
  for (const double end = Clock::RealSeconds() + longest; unanswered > 0 && Clock::RealSeconds() < end;)
    client->Poll(50);
}

std::unique_ptr<EventLine> HttpNetwork::ConnectLine() { return std::make_unique<HttpLine>(client, address); }
