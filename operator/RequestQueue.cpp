#include "operator/RequestQueue.h"

#include <spdlog/spdlog.h>

#include <algorithm>
#include <boost/asio/post.hpp>

namespace {
constexpr size_t mostAtOnce = 200;
constexpr size_t slowThreadCount = 2;  // each takes 64 MB to hash a password
}  // namespace

RequestQueue::RequestQueue(Operator& host)
    : host(host), slowThreads(slowThreadCount), thread([this] { Run(); }) {}

RequestQueue::~RequestQueue() {
  {
    const std::lock_guard lock(mutex);
    ending = true;
  }
  changed.notify_one();
  thread.join();
}

void RequestQueue::Add(Request request, bool onlyHead, Done done) {
  auto waiting = std::make_shared<Waiting>(Waiting{{std::move(request), onlyHead}, std::move(done)});
  const std::lock_guard lock(mutex);
  queue.push_back(std::move(waiting));
  changed.notify_one();
}

void RequestQueue::Run() {
  while (true) {
    std::vector<WaitingPtr> batch;
    {
      std::unique_lock lock(mutex);
      changed.wait(lock, [this] { return !queue.empty() || (ending && working == 0); });
      if (queue.empty()) return;
      const auto end = queue.begin() + static_cast<ptrdiff_t>(std::min(queue.size(), mostAtOnce));
      batch.assign(std::make_move_iterator(queue.begin()), std::make_move_iterator(end));
      queue.erase(queue.begin(), end);
    }
    // Those who only read needn't wait until the others' changes are on the disk.
    const auto changes = std::stable_partition(batch.begin(), batch.end(), [](const WaitingPtr& waiting) {
      return waiting->exchange.request.method == "GET";
    });
    Answer({batch.begin(), changes});
    Answer({changes, batch.end()});
  }
}

void RequestQueue::Answer(const std::vector<WaitingPtr>& batch) {
  if (batch.empty()) return;
  std::vector<Operator::Exchange*> exchanges;
  for (const WaitingPtr& waiting : batch) exchanges.push_back(&waiting->exchange);
  host.Answer(exchanges);
  for (const WaitingPtr& waiting : batch) {
    if (waiting->exchange.slow.IsWanted()) {
      Work(waiting);
    } else {
      waiting->done(std::move(waiting->exchange.response));
    }
  }
}

void RequestQueue::Work(const WaitingPtr& waiting) {
  {
    const std::lock_guard lock(mutex);
    ++working;
  }
  boost::asio::post(slowThreads, [this, waiting] {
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
  });
}
