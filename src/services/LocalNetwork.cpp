#include "services/LocalNetwork.h"

#include "operator/Operator.h"
#include "services/EventReader.h"

namespace {

class LocalLine : public EventLine {
 public:
  explicit LocalLine(Operator& host) : host(host), name(host.Connect()) {}
  ~LocalLine() override { host.Disconnect(name); }
  const std::string& Name() const override { return name; }
  bool Ended() const override { return !host.database.connections.IsOpen(name); }
  std::vector<Json> Take() override { return reader.Read(host.database.connections.Take(name)); }

 private:
  Operator& host;
  const std::string name;
  EventReader reader;
};

}  // namespace

std::string LocalNetwork::Address() const { return host->identity.address; }

void LocalNetwork::Start(const NetworkCallPtr& call, const HttpRequest& request) {
  waiting.emplace_back(call, request);
}

std::unique_ptr<EventLine> LocalNetwork::ConnectLine() { return std::make_unique<LocalLine>(*host); }

void LocalNetwork::Work() {
  if (!host) return;
  host->Tick();
  const std::string address = Address();
  for (const auto& [call, request] : std::exchange(waiting, {})) {
    if (!request.url.starts_with(address)) {
      Receive(call, {.error = "there is no way to this address"});
      continue;
    }
    Headers headers;
    for (const auto& [name, value] : request.headers) headers[name] = value;
    Response answer =
        host->Handle({request.method, request.url.substr(address.size()), request.body, std::move(headers)});
    HttpResponse response{.status = answer.status, .reached = true, .body = std::move(answer.body)};
    response.headers.assign(answer.headers.begin(), answer.headers.end());
    if (request.onChunk && response.Ok()) request.onChunk(std::exchange(response.body, {}));
    Receive(call, std::move(response));
  }
}
