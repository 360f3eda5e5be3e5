#pragma once
#include <functional>
#include <string>

#include "engine/core/Event.h"
#include "engine/core/Routine.h"

struct WebAddress;

// Deep links into the game, and the links that players share. A link's query carries "referral", "pnAction",
// "pnData" and "metadata".
class DynamicLinkHandler : public Referable {
 public:
  static DynamicLinkHandler& Get();

  enum class Action { None, OpenScene = 1, ShowProduct = 2, RedeemCode = 3, BuyProduct = 4 };
  enum LinkType { Referral = 0, AddFriend = 1, Deck = 2 };

  // The scene that a pending link asks for. Once the app has loaded, links open it themselves.
  std::string sceneName;

  // Hears the links that the game is opened with, also the one it was launched with.
  void Listen();
  static void ParseDynamicLink(const std::string& url);
  static Action ActionOf(const WebAddress& link);
  // Where such a link of the player's leads. A referral's has their code once it is known.
  static std::string AddressOf(int linkType);
  // Makes a short link and, but for decks, opens the share sheet with it. `block` gets the address, or ""
  // after a failure.
  static void ShareDynamicLink(int linkType, std::function<void(const std::string&)> block = {});

  Event<std::string> referred;  // a referral code came with a link
  Event<> deckLinked;           // the deck scene will open for a shared deck

  // Whatever leads away from a battle waits for its end, and what opens over a screen also for the first one
  // that stays. The last one counts.
  static bool Waits(std::function<void()> action, bool opensOverScreen = false);
  // Opens a scene now, or once the app has loaded.
  void GoTo(const std::string& scene);
  // Once the player is loaded: where a link or notification leads that came before, or else home.
  void OpenFirstScene();
  // Shared by links and push notifications.
  void Act(Action action, const std::string& data, const std::string& metadata);

 private:
  bool listening = false;
  RoutineHandle waiting;
  void OpenScene(const std::string& data, const std::string& metadata);
};
