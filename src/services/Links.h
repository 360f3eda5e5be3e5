#pragma once
#include <functional>
#include <string>

#include "engine/core/Event.h"

class Network;
class SignIn;

// Short links, and the links that the game is opened with.
class Links {
 public:
  Links(Network& network, SignIn& signIn) : network(network), signIn(signIn) {}

  // A short, unguessable address that leads to the long one; empty after a failure.
  void Shorten(const std::string& address, std::function<void(const std::string& shortAddress)> done);
  // The address behind a short one; any other comes back as it is.
  void Expand(const std::string& address, std::function<void(const std::string& longAddress)> done);

  // The system opens the game, or calls it back, with this address.
  void Activate(std::string address);
  std::string launchLink;  // the game was started with it
  Event<std::string> activated;

 private:
  Network& network;
  SignIn& signIn;
};
