#pragma once
#include "services/Network.h"

class Operator;

// The operator runs inside the game.
class LocalNetwork : public Network {
 public:
  LocalNetwork(const Clock& clock, Operator* host) : Network(clock), host(host) {}
  Operator* host;  // null as long as it can't open
  std::string Address() const override;

 protected:
  void Start(const NetworkCallPtr& call, const HttpRequest& request) override;
  std::unique_ptr<EventLine> ConnectLine() override;
  bool Connected() const override { return host; }
  void Work() override;

 private:
  std::vector<std::pair<NetworkCallPtr, HttpRequest>> waiting;
};
