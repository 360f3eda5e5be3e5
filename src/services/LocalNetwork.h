#pragma once
#include "services/Network.h"

class Operator;

// The operator runs inside the game.
class LocalNetwork : public Network {
 public:
  LocalNetwork(const Clock& clock, Operator& host) : Network(clock), host(host) {}
  std::string Address() const override;

 protected:
  void Start(const NetworkCallPtr& call, const HttpRequest& request) override;
  std::unique_ptr<EventLine> ConnectLine() override;
  void Work() override;

 private:
  Operator& host;
  std::vector<std::pair<NetworkCallPtr, HttpRequest>> waiting;
};
