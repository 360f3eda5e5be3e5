#pragma once
#include "account/Customer.h"
#include "app/TestBackend.h"
#include "cards/db/DatabaseManager.h"
#include "cards/ownership/CardSummaryManager.h"

// The game's card database, made from the shipped file in a folder of its own.
struct CardWorld : TestBackend {
  std::unique_ptr<Customer> player;

  CardWorld() { Open(); }
  void Open() { DatabaseManager::CreateDBManager(); }
  void SignIn() {
    SignInAsGuest();
    world->Root().Add<Waiter>().StartRoutine(Backend::Current().EnsureSession());
    WaitUntil([&] { return sessions.session.has_value(); });
    Enter(sessions.session->customerId);
  }
  void Enter(const std::string& customer) {
    player = std::make_unique<Customer>("uid-" + customer);
    player->custId = customer;
  }
  struct Waiter : Component {};
};

inline RWCardModel TestCard(int id, const std::string& name = "Card") {
  RWCardModel card;
  card.id = card.ccid = id;
  card.name = name;
  card.code = "C" + std::to_string(id);
  card.status = RWCardModel::publishedStatus;
  return card;
}
