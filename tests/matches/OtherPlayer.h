#pragma once
#include "account/TestGame.h"

// A second player of the same operator, who is connected to the match rooms but has no screen.
inline std::unique_ptr<Services> OtherPlayer(TestHost& host, TestGame& game,
                                             const std::filesystem::path& data) {
  auto other = std::make_unique<Services>(game.world, Services::Options{.data = data, .host = &host.host});
  other->signIn.AsGuest({});
  game.Until([&] { return other->signIn.Account() != nullptr; });
  std::string customer;
  host.host.Change(
      [&] { customer = host.host.customers.Enter(other->signIn.Account()->uid, host.host.Now()); });
  other->rooms->Connect({.userId = customer, .version = game.services.rooms->Me().version});
  game.Until([&] { return other->rooms->IsConnected(); });
  return other;
}
