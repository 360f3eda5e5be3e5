#pragma once
#include <array>
#include <boost/asio/thread_pool.hpp>
#include <chrono>
#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <queue>
#include <thread>
#include <vector>

#include "operator/Operator.h"
#include "operator/Turns.h"

// Brings requests to the operator from a thread of its own, all those at once that came while it was busy,
// and lets it go on with what needs none. Whoever has taken much of its time lately lets others go first, and
// what takes long of theirs gets a twentieth of the time. Another thread sees to it that changes are on the
// disk before anybody is told of success, so that the rest needn't wait for that. Slow work has threads too.
// Wherever requests have to wait, each address has its turn, and there each player, however much they bring.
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
  struct OfOne : std::queue<WaitingPtr> {
    bool IsEmpty() const { return empty(); }
    WaitingPtr Take();
  };
  using InTurn = Turns<Turns<OfOne>>;  // by line, and there by account
  // Those who let others go first. No neighbour's moves wait for what takes longer.
  enum Kind { Moves, Short, Long, kinds };
  struct Last {
    InTurn waiting;
    std::chrono::steady_clock::time_point next;
  };
  std::array<Last, kinds> last;
  size_t working = 0;  // slow work under way
  bool ending = false;
  boost::asio::thread_pool slowThreads;
  InTurn slowWork;
  int journal = -1;  // the file that the store's changes go to first
  std::mutex keepingMutex;
  std::condition_variable keepingChanged;
  std::vector<WaitingPtr> toKeep;
  bool keepingEnds = false;
  std::thread thread, keeper;

  void Run();
  void Answer(std::vector<WaitingPtr> batch);
  void Answer(const std::vector<WaitingPtr>& batch, bool changes);
  // These three return false when too many of the same player wait there.
  static bool Add(InTurn& others, const WaitingPtr& waiting);
  bool LetOthersGoFirst(const WaitingPtr& waiting);
  bool Work(const WaitingPtr& waiting);
  void AnswerOneOf(Last& kind);
  void Keep();
  void WorkOnNext();
};
