#pragma once
#include <filesystem>
#include <memory>
#include <string>

#include "engine/data/Log.h"
#include "engine/data/Preferences.h"
#include "services/Analytics.h"
#include "services/Device.h"
#include "services/Links.h"
#include "services/LiveDatabase.h"
#include "services/MatchRooms.h"
#include "services/Network.h"
#include "services/Notifications.h"
#include "services/ProfanityFilter.h"
#include "services/RemoteSettings.h"
#include "services/Sharing.h"
#include "services/SignIn.h"

class Operator;
class World;

// What a phone and hosted services provide. Opened once a world, before the first scene:
//
//   Services::Open(world, {.data = "save", .host = &host});                          // operator inside
//   Services::Open(world, {.data = "save", .address = "http://127.0.0.1:8090/"});    // on its own
//   Services::Current().preferences.SetInt("music", 1);
class Services {
 public:
  struct Options {
    std::filesystem::path data;  // the app's folder for what it keeps
    Operator* host = nullptr;    // must live longer than the world
    std::string address;
  };
  static Services& Open(World& world, Options options);
  static Services& Current();
  static bool Opened();

  const std::filesystem::path data;
  Preferences preferences;
  Device device;
  const std::unique_ptr<Network> network;
  SignIn signIn;
  LiveDatabase database;
  const std::unique_ptr<MatchRooms> rooms;
  RemoteSettings remoteSettings;
  Analytics analytics;
  Notifications notifications;
  Links links;
  ShareSheet shareSheet;
  Clipboard clipboard;
  Browser browser;
  ProfanityFilter profanity;

  Services(World& world, const Options& options);
  ~Services();

 private:
  const LogListener errors;
  void Poll();
};
