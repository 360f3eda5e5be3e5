#pragma once
#include <memory>

#include "services/MatchRooms.h"

class Clock;
class Network;
class SignIn;

// The rooms that the operator keeps, reached over an event line of their own.
class OperatorMatchRooms : public MatchRooms {
 public:
  OperatorMatchRooms(Network& network, SignIn& signIn, const Clock& clock);
  ~OperatorMatchRooms() override;
  void Poll() override;
  bool IsHeard() const override;

 private:
  struct Session;

  void Open(const Identity& identity) override;
  void Send(const Json& request) override;
  void Close() override;

  void Enter();
  void SendWaiting();
  void Drop(DisconnectCause cause);

  Network& network;
  SignIn& signIn;
  const Clock& clock;
  std::shared_ptr<Session> session;  // null while disconnected; answers for an earlier one are not taken
};
