#include "services/Network.h"

#include "engine/core/Clock.h"
#include "engine/data/Log.h"

// Ends when the device loses its connection.
class Network::FaultyLine : public EventLine {
 public:
  FaultyLine(const Network& network, std::unique_ptr<EventLine> line)
      : network(network), line(std::move(line)) {}

  const std::string& Name() const override {
    static const std::string none;
    return line ? line->Name() : none;
  }
  bool Ended() const override { return !network.HasLine() || !line || line->Ended(); }
  std::vector<Json> Take() override {
    return Ended() || network.faults.silent ? std::vector<Json>() : line->Take();
  }

 private:
  const Network& network;
  std::unique_ptr<EventLine> line;
};

NetworkCallPtr Network::Send(HttpRequest request, std::function<void(const HttpResponse&)> completion) {
  auto call = std::make_shared<NetworkCall>();
  call->request = std::move(request);
  call->completion = std::move(completion);
  call->sent = clock.time;
  call->frame = clock.frame;
  if (faults.offline) {
    Receive(call, {.error = "offline"});
  } else if (faults.silent) {
    Receive(call, {.error = "timed out", .reached = true});
    const double timeout = call->request.timeout;
    call->due = timeout > 0 ? call->sent + timeout : std::numeric_limits<double>::infinity();
  } else {
    Start(call, call->request);
  }
  return call;
}

std::unique_ptr<EventLine> Network::OpenLine() {
  return std::make_unique<FaultyLine>(*this, faults.offline ? nullptr : ConnectLine());
}

bool Network::IsFaulty(const NetworkCall& call) const {
  return call.request.url.find(faults.only) != std::string::npos;
}

void Network::Receive(const NetworkCallPtr& call, HttpResponse response) {
  call->due = clock.time;
  if (response.status != 0 && IsFaulty(*call)) {
    if (faults.lostAnswers > 0) {
      --faults.lostAnswers;
      response = {.error = "the connection was lost", .reached = true};
    } else if (faults.answer) {
      response.body = *faults.answer;
    }
    const double timeout = call->request.timeout;
    if (timeout > 0 && faults.delay > timeout) response = {.error = "timed out", .reached = true};
    call->due = call->sent + (timeout > 0 ? std::min(faults.delay, timeout) : faults.delay);
  }
  call->response = std::move(response);
  arrived.push_back(call);
}

// One answer may have got lost. It is soon known whether others come.
bool Network::Reachable() const {
  constexpr double moment = 1;
  return HasLine() && (!silentSince || clock.time < *silentSince + moment);
}

void Network::Heed(const HttpResponse& response) {
  if (faults.offline) return;  // the device knows when that ends
  isCut = !response.reached;
  if (response.status != 0) return silentSince.reset();
  if (!silentSince) silentSince = clock.time;
}

// Until the operator gives a sign of life.
void Network::Knock() {
  constexpr double pause = 2, patience = 5;
  if (!silentSince || isKnocking || clock.time < nextKnock) return;
  isKnocking = true;
  Send({.url = Address(), .timeout = patience}, [this](const HttpResponse&) {
    isKnocking = false;
    nextKnock = silentSince ? clock.time + pause : 0;
  });
}

void Network::Poll() {
  Work();
  Knock();
  for (const NetworkCallPtr& call : std::exchange(arrived, {})) {
    if (call->frame == clock.frame || *call->due > clock.time) {
      arrived.push_back(call);
      continue;
    }
    call->done = true;
    if (Connected() && call->request.url.starts_with(Address())) Heed(call->response);
    if (!call->completion) continue;
    try {
      std::exchange(call->completion, {})(call->response);
    } catch (const std::exception& error) {
      const std::string& url = call->request.url;
      LogError("The answer from {} failed: {}", url.substr(0, url.find('?')), error.what());
    }
  }
}
