#pragma once
#include <atomic>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

// A few threads that share out the turns of a loop; the caller works along.
class Workers {
 public:
  static Workers& Shared();

  ~Workers();
  // Calls work(0) to work(count - 1), in any order and at once, and returns when all are done.
  void ForEach(int count, const std::function<void(int)>& work);
  bool resting = false;  // the caller works alone: to measure how much work there is

 private:
  Workers();
  void Run();
  void TakeTurns();

  std::mutex callers;  // one loop at a time
  std::mutex mutex;
  std::condition_variable started, finished;
  const std::function<void(int)>* work = nullptr;
  std::atomic<int> next{0};
  int count = 0;
  int busy = 0;
  uint64_t round = 0;
  bool ending = false;
  std::vector<std::thread> threads;
};
