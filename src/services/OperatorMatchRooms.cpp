#include "services/OperatorMatchRooms.h"

#include "engine/core/Clock.h"
#include "services/Network.h"
#include "services/SignIn.h"
#include "services/WebAddress.h"

namespace {
constexpr double longestEntry = 10;
constexpr double attemptTimeout = 5;
constexpr double pauseAfterFailure = 0.5;
}  // namespace

struct OperatorMatchRooms::Session {
  enum class Stage { Connecting, Entering, Inside };

  std::unique_ptr<EventLine> line;
  std::string version;
  double answered = 0;  // since then it waits for the way in, or into a room
  Stage stage = Stage::Connecting;
  Json waiting = Json::array();  // requests that the operator hasn't confirmed, in order
  int64_t confirmed = 0;
  bool asking = false;
  double nextTry = 0;
};

OperatorMatchRooms::OperatorMatchRooms(Network& network, SignIn& signIn, const Clock& clock)
    : network(network), signIn(signIn), clock(clock) {}

OperatorMatchRooms::~OperatorMatchRooms() = default;

void OperatorMatchRooms::Open(const Identity& identity) {
  session = std::make_shared<Session>();
  session->line = network.OpenLine();
  session->version = identity.version;
  session->answered = clock.time;
}

void OperatorMatchRooms::Close() { session.reset(); }

void OperatorMatchRooms::Send(const Json& request) {
  if (session) session->waiting.push_back(request);
}

bool OperatorMatchRooms::IsHeard() const { return session && session->waiting.empty(); }

void OperatorMatchRooms::Drop(DisconnectCause cause) {
  Close();
  Lost(cause);
}

void OperatorMatchRooms::Poll() {
  if (!session) return;
  if (session->line->Ended()) return Drop(DisconnectCause::ConnectionLost);
  if (session->stage == Session::Stage::Inside && !IsEntering()) session->answered = clock.time;
  if (clock.time - session->answered > longestEntry) return Drop(DisconnectCause::ServerTimeout);
  if (session->stage == Session::Stage::Connecting && !session->line->Name().empty()) Enter();
  // A listener may end this connection; the rest of its events go with it.
  const auto current = session;
  for (const Json& event : current->line->Take())
    if (session == current) Receive(event);
  SendWaiting();
}

void OperatorMatchRooms::Enter() {
  session->stage = Session::Stage::Entering;
  signIn.IdToken(false, [this, weak = std::weak_ptr(session)](const std::string& token) {
    const auto current = weak.lock();
    if (!current) return;
    network.Send({.url = network.Address() + AddressPath("connections/{}/rooms", current->line->Name()),
                  .method = "PUT",
                  .headers = {{"Authorization", "Bearer " + token}},
                  .body = JsonText({{"version", current->version}}),
                  .timeout = attemptTimeout},
                 [this, weak](const HttpResponse& response) {
                   const auto entered = weak.lock();
                   if (!entered) return;
                   if (response.status == 401) return Drop(DisconnectCause::AuthenticationTicketExpired);
                   if (!response.Ok()) {
                     entered->stage = Session::Stage::Connecting;  // tries again until its time is over
                     return;
                   }
                   entered->stage = Session::Stage::Inside;
                   Opened();
                 });
  });
}

// One message at a time keeps the requests in order; those that come meanwhile travel together.
void OperatorMatchRooms::SendWaiting() {
  if (!session || session->stage != Session::Stage::Inside || session->asking || session->waiting.empty() ||
      session->nextTry > clock.time)
    return;
  session->asking = true;
  const size_t count = session->waiting.size();
  network.Send({.url = network.Address() + AddressPath("connections/{}/rooms", session->line->Name()),
                .method = "POST",
                .body = JsonText({{"first", session->confirmed}, {"requests", session->waiting}}),
                .timeout = attemptTimeout},
               [this, count, weak = std::weak_ptr(session)](const HttpResponse& response) {
                 const auto current = weak.lock();
                 if (!current) return;
                 current->asking = false;
                 if (response.Ok()) {
                   current->waiting.erase(current->waiting.begin(),
                                          current->waiting.begin() + static_cast<std::ptrdiff_t>(count));
                   current->confirmed += static_cast<int64_t>(count);
                   SendWaiting();
                 } else if (response.status == 0 || response.status >= 500) {
                   current->nextTry = clock.time + pauseAfterFailure;
                 } else {
                   Drop(DisconnectCause::ServerClosed);
                 }
               });
}
