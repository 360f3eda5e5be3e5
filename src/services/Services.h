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
    std::string address;         // of an operator elsewhere
    std::string locale;          // the system's, such as "de_DE"; English when it says nothing
  };
  static Services& Open(World& world, Options options);
  static Services& Current();
  static bool Opened();

  // What a device knows of its player belongs to one operator, as the key that signs them in. The first one
  // has the folder itself, and any other one a folder within.
  static std::filesystem::path FolderOf(const std::filesystem::path& data, std::string address);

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

  // The operator inside the game can't open before the device has room for it. Until then nobody answers.
  void Join(Operator& host);

  Services(World& world, const Options& options);
  ~Services();

 private:
  const LogListener errors;
  void Poll();
};
