#pragma once
#include <filesystem>
#include <functional>
#include <string>

#include "engine/core/Event.h"

class Network;
class SignIn;

// Short links, and the links that the game is opened with.
class Links {
 public:
  // `data` is the app's folder.
  Links(Network& network, SignIn& signIn, const std::filesystem::path& data)
      : network(network), signIn(signIn), handedOver(data / file) {}

  // For a game that is started with a link: one that runs already with the same folder takes it over.
  static bool PassOn(const std::filesystem::path& data, const std::string& link);
  void Poll();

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
  static constexpr const char* file = "opened-link";
  const std::filesystem::path handedOver;
};
