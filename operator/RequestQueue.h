#pragma once
#include <boost/asio/thread_pool.hpp>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

#include "operator/Operator.h"

// Brings requests to the operator from a thread of its own, all those at once that came while it was busy,
// and lets it go on with what needs none. Whoever has taken much of its time lately lets others go first, and
// what takes long of theirs gets a twentieth of the time. Another thread sees to it that changes are on the
// disk before anybody is told of success, so that the rest needn't wait for that. Slow work has threads too,
// on which each address has its turn, however much it brings.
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
  // Who let others go first, by the time that they have taken.
  struct Last {
    std::multimap<double, WaitingPtr> waiting;
    std::chrono::steady_clock::time_point next;
  };
  Last shortOnes, longOnes;  // no neighbour with a short request waits for long ones
  size_t working = 0;        // slow work under way
  bool ending = false;
  boost::asio::thread_pool slowThreads;
  std::map<std::string, std::deque<WaitingPtr>> slowWork;  // by line or account
  std::string lastLine;                                    // whose turn it was
  int journal = -1;                                        // the file that the store's changes go to first
  std::mutex keepingMutex;
  std::condition_variable keepingChanged;
  std::vector<WaitingPtr> toKeep;
  bool keepingEnds = false;
  std::thread thread, keeper;

  void Run();
  void Answer(std::vector<WaitingPtr> batch);
  void Answer(const std::vector<WaitingPtr>& batch, bool changes);
  void AnswerOneOf(Last& last);
  void Keep();
  void Work(const WaitingPtr& waiting);
  WaitingPtr TakeSlowWork();
  void WorkOnNext();
};
