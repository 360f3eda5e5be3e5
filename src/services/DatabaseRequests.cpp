#include "services/DatabaseRequests.h"

#include <algorithm>
#include <utility>

#include "engine/core/Clock.h"
#include "services/Network.h"
#include "services/SignIn.h"

namespace {
constexpr double attemptTimeout = 10;
constexpr int longestPause = 30;

// A listener's end waits for its beginning.
bool MayGoTogether(const DatabaseRequest& one, const DatabaseRequest& other) {
  return !one.IsWrite() && !other.IsWrite() && (one.method == other.method || one.path != other.path);
}
}  // namespace

void DatabaseRequests::Add(DatabaseRequest request) {
  auto entry = std::make_shared<Entry>();
  entry->request = std::move(request);
  entry->asked = clock.time;
  queue.push_back(std::move(entry));
}

bool DatabaseRequests::MaySend(size_t index) const {
  const Entry& entry = *queue[index];
  if (entry.sent || entry.nextTry > clock.time) return false;
  return std::all_of(queue.begin(), queue.begin() + static_cast<std::ptrdiff_t>(index),
                     [&](const EntryPtr& before) {
                       return before->finished || MayGoTogether(before->request, entry.request);
                     });
}

void DatabaseRequests::Poll() {
  for (size_t i = 0; i < queue.size(); ++i) {
    const EntryPtr entry = queue[i];
    if (entry->finished) continue;
    const DatabaseRequest& request = entry->request;
    if (request.longest > 0 && clock.time - entry->asked >= request.longest) {
      Finish(entry, {.error = "the database doesn't answer"});
    } else if (network.Reachable() && MaySend(i)) {  // no pauses grow while nothing gets through
      if (request.stillWanted && !request.stillWanted()) {
        entry->finished = true;
        continue;
      }
      if (request.started && entry->tries == 0) request.started();
      Send(entry, false);
    }
  }
  std::erase_if(queue, [](const EntryPtr& entry) { return entry->finished; });
}

void DatabaseRequests::Send(const EntryPtr& entry, bool renewToken) {
  entry->sent = true;
  ++entry->tries;
  signIn.IdToken(renewToken, [this, entry](const std::string& token) {
    if (entry->finished) return;
    // Without a token it would be refused for good; the next one may be had.
    if (token.empty() && signIn.Account()) return TryLater(entry);
    network.Send(Prepare(entry->request, token),
                 [this, entry](const HttpResponse& response) { Answered(entry, response); });
  });
}

HttpRequest DatabaseRequests::Prepare(const DatabaseRequest& request, const std::string& token) const {
  HttpRequest prepared{.url = network.Address() + request.path,
                       .method = request.method,
                       .headers = request.headers,
                       .body = request.body,
                       .timeout = attemptTimeout};
  if (!token.empty()) prepared.headers.emplace_back("Authorization", "Bearer " + token);
  if (!request.id.empty()) prepared.headers.emplace_back("requestId", request.id);
  return prepared;
}

void DatabaseRequests::Answered(const EntryPtr& entry, const HttpResponse& response) {
  if (entry->finished) return;
  if (response.status == 401 && signIn.Account() && !entry->renewedToken) {
    entry->renewedToken = true;
    Send(entry, true);
  } else if (response.status == 0 || response.status >= 500) {
    TryLater(entry);
  } else {
    Finish(entry, response);
  }
}

void DatabaseRequests::TryLater(const EntryPtr& entry) {
  entry->sent = entry->renewedToken = false;
  entry->nextTry = clock.time + std::min(1 << std::min(entry->tries - 1, 5), longestPause);
}

void DatabaseRequests::Finish(const EntryPtr& entry, const HttpResponse& response) {
  entry->finished = true;
  if (entry->request.done) entry->request.done(response);
}

void DatabaseRequests::Flush() {
  for (const EntryPtr& entry : std::exchange(queue, {})) {
    const bool waits = !entry->finished && !entry->sent;
    entry->finished = true;
    if (!waits || !entry->request.IsWrite()) continue;
    if (entry->request.stillWanted && !entry->request.stillWanted()) continue;
    signIn.IdToken(false,
                   [this, entry](const std::string& token) { network.Send(Prepare(entry->request, token)); });
  }
}
