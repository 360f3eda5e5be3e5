#pragma once
#include "services/Network.h"

// The operator runs on its own, at an address such as "http://127.0.0.1:8090/".
class HttpNetwork : public Network {
 public:
  HttpNetwork(const Clock& clock, std::string address);
  std::string Address() const override { return address; }
  void Settle() override;

 protected:
  void Start(const NetworkCallPtr& call, const HttpRequest& request) override;
  std::unique_ptr<EventLine> ConnectLine() override;
  void Work() override;

 private:
  const std::string address;
  // Shared with the lines, which may be closed later than the network.
  const std::shared_ptr<HttpClient> client;
  int unanswered = 0;
};
