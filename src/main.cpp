#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <string>

#include "account/AccountRequests.h"
#include "account/Customer.h"
#include "app/BackendRequest.h"
#include "battle/engine/debug/InGameCheatMenu.h"
#include "battle/view/effects/ArenaDressing.h"
#include "engine/platform/Application.h"
#include "engine/platform/Platform.h"
#include "engine/platform/Script.h"
#include "engine/ui/Assets.h"
#include "engine/ui/Focus.h"
#include "engine/ui/TextField.h"
#include "launch/DirectStart.h"
#include "launch/OwnOperator.h"
#include "links/DynamicLinkHandler.h"
#include "operator/FolderLock.h"
#include "services/Services.h"
#include "ui/audio/MusicManager.h"

namespace {

struct Arguments {
  ApplicationOptions application{.title = "Curio"};
  std::string scene, language, link;
  bool firstRun = false;
  std::filesystem::path data = "data";
  std::string address;
  int64_t seasonMinutes = 7 * 24 * 60;
};

// What they mean stands in ./play, which tells it before there is a game.
Arguments Read(int count, char** words) {
  Arguments arguments;
  for (int i = 1; i < count; ++i) {
    const std::string word = words[i];
    const auto next = [&]() -> std::string {
      if (++i >= count) throw std::runtime_error(word + " needs a value");
      return words[i];
    };
    if (word == "--headless") {
      arguments.application.headless = true;
    } else if (word == "--script") {
      arguments.application.script = next();
    } else if (word == "--shots") {
      arguments.application.shots = next();
    } else if (word == "--first-run") {
      arguments.firstRun = true;
    } else if (word == "--scene") {
      arguments.scene = next();
      if (!Assets::Find("scenes", arguments.scene))
        throw std::runtime_error("unknown scene " + arguments.scene);
    } else if (word == "--cheats") {
      InGameCheatMenu::isOffered = true;
    } else if (word == "--language") {
      arguments.language = next();
    } else if (word == "--data") {
      arguments.data = next();
    } else if (word == "--operator") {
      arguments.address = next();
      arguments.application.inRealTime = true;
    } else if (word == "--season") {
      arguments.seasonMinutes = std::max(7, std::stoi(next()));
    } else if (word == "--size") {
      int width = 0, height = 0;
      const std::string size = next();
      if (std::sscanf(size.c_str(), "%dx%d", &width, &height) != 2 || width < 100 || height < 100) {
        throw std::runtime_error("--size is to be like 1080x1920, not '" + size + "'");
      }
      arguments.application.size = {static_cast<float>(width), static_cast<float>(height)};
    } else if (word.starts_with("http://") || word.starts_with("https://")) {
      arguments.link = word;
    } else {
      throw std::runtime_error("unknown option " + word);
    }
  }
  return arguments;
}

void OfferToScripts(World& world, Services& services) {
  Script::Offer("offline", [&services] { services.network->faults.offline = true; });
  Script::Offer("silent", [&services] { services.network->faults.silent = true; });
  Script::Offer("lose answers", [&services] { services.network->faults = {.lostAnswers = 1'000'000}; });
  Script::Offer("late pictures", [&services] { services.network->faults = {.delay = 3, .only = "cdn"}; });
  Script::Offer("online", [&services] { services.network->faults = {}; });
  Script::Offer("kill", [] { std::_Exit(0); });  // as the phone does it: nothing is saved any more
  // Something is bought, swapped or begun, and the game doesn't hear of it, so often.
  for (const auto& [name, address, times] :
       {std::tuple("lose purchase", "store/purchase", 1), std::tuple("lose acceptance", "/accept", 2),
        std::tuple("lose start", "battle/start", 2)})
    Script::Offer(name, [&services, address, times] {
      services.network->faults.lostAnswers = times;
      services.network->faults.only = address;
    });
  Script::Offer("pause", [&world] { world.paused(true); });
  Script::Offer("resume", [&world] { world.paused(false); });
  Script::Offer("paste", [&world, &services] {
    if (TextField* field = world.Get<Focus>().Current()) field->SetText(services.clipboard.Text());
  });
  // What reaches the game from outside.
  for (const auto& [name, query] : {std::pair("promo link", "pnAction=3&pnData=CORALREEF"),
                                    {"referral link", "referral=WAL7Q4X&from=SeaDiver"},
                                    {"friend link", "pnAction=1&pnData=Friends&metadata=SeaDiversceneTab1"}})
    Script::Offer(name, [&services, link = std::string("https://cards.example/?") + query] {
      services.links.Activate(link);
    });
  Script::Offer("reminder", [&services] {
    services.notifications.Push(
        {.title = "Crafting", .text = "Your new card is ready in its slot.", .channel = "CRAFTING"});
  });
  // A guest who signed out doesn't come back: the next one is somebody else.
  Script::Offer("newcomer", [&services] { std::filesystem::remove(services.data / "guest.json"); });
  // As after the first steps: from now on tutorials explain things.
  Script::Offer("onboarded", [&services] {
    Customer* player = Customer::Instance();
    player->prefs.onboardingComplete = true;
    for (const char* tutorials : {"_show_card_tutorials_2", "_show_deck_building_tutorials"})
      services.preferences.SetInt(player->custId + tutorials, 1);
  });
  Script::Offer("halloween", [&world] { world.Find<ArenaDressing>()->DressForHalloween(); });
  // The day after: jobs are done, and no card is new any more.
  Script::Offer("later", [&world] {
    world.clock.DriveByHand(world.clock.UtcNow() + 25 * 3'600'000, world.clock.LocalOffset());
  });
  // What the operator gives; one that runs by itself needs --cheats for it.
  for (const char* gift : {"level up", "pack", "ingredients", "double rewards"})
    Script::Offer(gift, [gift] {  // the game isn't to know whose request it was
      Send<BackendRequest<>>(WebRequest::Post("cheats/{}", std::string(gift)).ChangesNothing());
    });
  // What is kept from new players opens.
  Script::Offer("veteran", [] {
    Customer* player = Customer::Instance();
    player->gamesPlayed = player->casualGamesPlayed = player->leagueGamesPlayed = 3;
  });
}

int Play(const Arguments& arguments) {
  const std::filesystem::path data = Services::FolderOf(arguments.data, arguments.address);
  if (!arguments.link.empty() && Links::PassOn(data, arguments.link)) return 0;
  const FolderLock lock(data);  // two games would overwrite what each of them has kept
  const bool isAlone = arguments.address.empty();
  // It outlives the game.
  OwnOperator ownOperator(arguments.data / "operator", arguments.seasonMinutes * 60'000);
  Application application(arguments.application);
  World& world = application.GameWorld();
  Operator* host = isAlone ? ownOperator.TryOpen(world) : nullptr;
  Services& services = Services::Open(
      world, {.data = data, .host = host, .address = arguments.address, .locale = SystemLocale()});
  services.links.launchLink = arguments.link;
  if (!arguments.application.headless) {
    services.browser.launch = &Browser::LaunchOnDesktop;
    services.clipboard.copied = world.Get<Focus>().device.setClipboard;
  }
  AuthenticationRequest::offersFirstRun =
      arguments.firstRun || (arguments.application.script.empty() && arguments.scene.empty());
  OfferToScripts(world, services);
  if (isAlone) ownOperator.Serve();
  MusicManager::Instance();  // the player's volumes count from the first sound
  if (!arguments.language.empty()) services.preferences.SetText("language", arguments.language);
  if (arguments.scene.empty() || (isAlone && !host)) {
    world.scenes.Load("AppLaunchScene");
  } else {
    DirectStart::OpenScene(arguments.scene);
  }
  return application.Run();
}

}  // namespace

int main(int count, char** words) {
  Arguments arguments;
  try {
    arguments = Read(count, words);
  } catch (const std::exception& problem) {
    std::fprintf(stderr, "%s; see ./play --help\n", problem.what());
    return 2;
  }
  try {
    return Play(arguments);
  } catch (const std::exception& problem) {
    std::fprintf(stderr, "%s\n", problem.what());
    return 2;
  }
}
