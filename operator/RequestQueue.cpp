#include "operator/RequestQueue.h"

#include <fcntl.h>
#include <spdlog/spdlog.h>
#include <unistd.h>

#include <algorithm>
#include <boost/asio/post.hpp>
#include <cerrno>
#include <cstring>

#include "operator/Limits.h"

namespace {
using Clock = std::chrono::steady_clock;
constexpr size_t mostAtOnce = 200;
constexpr size_t slowThreadCount = 2;  // each takes 64 MB to hash a password
}  // namespace

RequestQueue::WaitingPtr RequestQueue::OfOne::Take() {
  WaitingPtr first = std::move(front());
  pop();
  return first;
}

RequestQueue::RequestQueue(Operator& host) : host(host), slowThreads(slowThreadCount) {
  host.Change([&] {
    const auto file =
        host.store.Value<std::string>("SELECT file FROM pragma_database_list WHERE name = 'main'");
    if (file && !file->empty()) journal = open((*file + "-wal").c_str(), O_RDONLY | O_CLOEXEC);
  });
  thread = std::thread([this] { Run(); });
  keeper = std::thread([this] { Keep(); });
}

RequestQueue::~RequestQueue() {
  {
    const std::lock_guard lock(mutex);
    ending = true;
  }
  changed.notify_one();
  thread.join();
  {
    const std::lock_guard lock(keepingMutex);
    keepingEnds = true;
  }
  keepingChanged.notify_one();
  keeper.join();
  if (journal >= 0) close(journal);
}

void RequestQueue::Add(Request request, bool onlyHead, Done done) {
  auto waiting = std::make_shared<Waiting>(
      Waiting{{.request = std::move(request), .onlyHead = onlyHead, .canWait = true}, std::move(done)});
  const std::lock_guard lock(mutex);
  queue.push_back(std::move(waiting));
  changed.notify_one();
}

void RequestQueue::Run() {
  constexpr auto pause = std::chrono::milliseconds(200);
  // Of a machine that was put to sleep, or has too much to do. Its clock may also be set, back, too.
  constexpr int64_t standstill = 2000;
  int64_t awake = host.Now();
  for (Clock::time_point nextTick;;) {
    std::vector<WaitingPtr> batch;
    {
      std::unique_lock lock(mutex);
      const auto isOver = [this] {
        return ending && working == 0 &&
               std::ranges::all_of(last, [](const Last& kind) { return kind.waiting.IsEmpty(); });
      };
      Clock::time_point next = nextTick;
      for (const Last& kind : last)
        if (!kind.waiting.IsEmpty()) next = std::min(next, kind.next);
      changed.wait_until(lock, next, [&] { return !queue.empty() || isOver(); });
      if (queue.empty() && isOver()) return;
      const auto end = queue.begin() + static_cast<ptrdiff_t>(std::min(queue.size(), mostAtOnce));
      batch.assign(std::make_move_iterator(queue.begin()), std::make_move_iterator(end));
      queue.erase(queue.begin(), end);
    }
    const int64_t now = host.Now(), asleep = now - std::exchange(awake, now);
    if (std::abs(asleep) > standstill) host.rooms.Forgive(asleep, now);
    Answer(std::move(batch));
    for (Last& kind : last)
      if (!kind.waiting.IsEmpty() && Clock::now() >= kind.next) AnswerOneOf(kind);
    if (Clock::now() < nextTick) continue;
    host.Tick();
    nextTick = Clock::now() + pause;
  }
}

bool RequestQueue::Add(InTurn& others, const WaitingPtr& waiting) {
  const Operator::Exchange& exchange = waiting->exchange;
  const std::string& account = exchange.account;
  OfOne& own = others.Of(exchange.request.line).Of(account);
  if (own.size() >= (account.empty() ? limits::connectionsAtOne : limits::waitingOfOne)) return false;
  own.push(waiting);
  return true;
}

bool RequestQueue::LetOthersGoFirst(const WaitingPtr& waiting) {
  const Operator::Exchange& exchange = waiting->exchange;
  const bool isLong = exchange.request.body.size() > limits::longestOfStranger;
  return Add(last[isLong ? Long : exchange.isMove ? Moves : Short].waiting, waiting);
}

void RequestQueue::AnswerOneOf(Last& kind) {
  constexpr double unnoticed = 0.01;  // seconds that nobody minds to wait
  const Clock::time_point began = Clock::now();
  const double before = SecondsWorked();
  Answer({kind.waiting.Take()});
  const Clock::time_point end = Clock::now();
  if (SecondsWorked() - before > unnoticed) kind.next = end + 19 * (end - began);
}

void RequestQueue::Answer(std::vector<WaitingPtr> batch) {
  const auto changes = std::stable_partition(batch.begin(), batch.end(), [](const WaitingPtr& waiting) {
    const Request& request = waiting->exchange.request;
    return request.method == "GET" && !request.headers.contains("requestId");  // it would claim something
  });
  Answer({batch.begin(), changes}, false);
  Answer({changes, batch.end()}, true);
}

void RequestQueue::Answer(const std::vector<WaitingPtr>& batch, bool changes) {
  if (batch.empty()) return;
  std::vector<Operator::Exchange*> exchanges;
  for (const WaitingPtr& waiting : batch) exchanges.push_back(&waiting->exchange);
  host.Answer(exchanges);
  for (const WaitingPtr& waiting : batch) {
    if (waiting->exchange.waits || waiting->exchange.slow.IsWanted()) {
      const bool hasRoom = waiting->exchange.waits ? LetOthersGoFirst(waiting) : Work(waiting);
      if (!hasRoom) waiting->done(AskLater().Answer());
    } else if (changes || waiting->exchange.hasChanged) {
      const std::lock_guard lock(keepingMutex);
      toKeep.push_back(waiting);
    } else {
      waiting->done(std::move(waiting->exchange.response));
    }
  }
  keepingChanged.notify_one();
}

void RequestQueue::Keep() {
  while (true) {
    std::vector<WaitingPtr> batch;
    {
      std::unique_lock lock(keepingMutex);
      keepingChanged.wait(lock, [this] { return !toKeep.empty() || keepingEnds; });
      if (toKeep.empty()) return;
      batch = std::exchange(toKeep, {});
    }
    const bool kept = journal < 0 || fdatasync(journal) == 0;
    if (!kept) spdlog::error("The disk fails: {}", std::strerror(errno));
    for (const WaitingPtr& waiting : batch)
      waiting->done(kept ? std::move(waiting->exchange.response)
                         : Refusal(500, "The operator failed", {}, 500).Answer());
  }
}

bool RequestQueue::Work(const WaitingPtr& waiting) {
  const std::lock_guard lock(mutex);
  if (!Add(slowWork, waiting)) return false;
  ++working;
  boost::asio::post(slowThreads, [this] { WorkOnNext(); });
  return true;
}

void RequestQueue::WorkOnNext() {
  const WaitingPtr waiting = [this] {
    const std::lock_guard lock(mutex);
    return slowWork.Take();
  }();
  bool worked = true;
  try {
    waiting->exchange.slow.Run();
  } catch (const std::exception& error) {
    spdlog::error("Slow work failed: {}", error.what());
    worked = false;
  }
  if (!worked) waiting->done(Refusal(500, "The operator failed", {}, 500).Answer());
  const std::lock_guard lock(mutex);
  if (worked) queue.push_back(waiting);
  --working;
  changed.notify_one();
}
