#pragma once
#include <boost/asio/thread_pool.hpp>
#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

#include "operator/Operator.h"

// Brings requests to the operator from a thread of its own, all those at once that came while it was busy.
// Slow work has other threads.
class RequestQueue {
 public:
  using Done = std::function<void(Response)>;  // called on another thread

  explicit RequestQueue(Operator& host);
  ~RequestQueue();  // once everything is answered

  void Add(Request request, bool onlyHead, Done done);

 private:
  struct Waiting {
    Operator::Exchange exchange;
    Done done;
  };
  using WaitingPtr = std::shared_ptr<Waiting>;

  Operator& host;
  std::mutex mutex;
  std::condition_variable changed;
  std::vector<WaitingPtr> queue;
  size_t working = 0;  // slow work under way
  bool ending = false;
  boost::asio::thread_pool slowThreads;
  std::thread thread;

  void Run();
  void Answer(const std::vector<WaitingPtr>& batch);
  void Work(const WaitingPtr& waiting);
};
