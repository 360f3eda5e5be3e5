/*
 * Splits a loop's turns between the caller and up to seven sleeping threads. ForEach publishes the
 * loop under the mutex and raises the round; the woken threads and the caller then draw turn
 * numbers from one atomic counter until it passes the count. ForEach returns only after each
 * thread has checked in, so the borrowed function outlives its use.
 */
#include "engine/draw/Workers.h"

Workers& Workers::Shared() {
  static Workers workers;
  return workers;
}

Workers::Workers() {
  // An unknown core count is 0 and gives no threads, so the caller does it all; 8 cores give 7.
  int others = std::clamp(static_cast<int>(std::thread::hardware_concurrency()) - 1, 0, 7);
  for (int i = 0; i < others; i++) threads.emplace_back([this] { Run(); });
}

Workers::~Workers() {
  {
    std::lock_guard lock(mutex);
    ending = true;
  }
  started.notify_all();
  for (std::thread& thread : threads) thread.join();
}

void Workers::ForEach(int turns, const std::function<void(int)>& turn) {
  constexpr int WorthWaking = 3;
  if (turns < WorthWaking || threads.empty() || resting) {
    for (int i = 0; i < turns; i++) turn(i);
    return;
  }
  std::lock_guard oneLoop(callers);
  {
    std::lock_guard lock(mutex);
    work = &turn;
    count = turns;
    next = 0;
    // Even a thread that finds no turn left must check in, or a late one could still be reading
    // work and count when the next loop replaces them.
    busy = static_cast<int>(threads.size());
    round++;
  }
  started.notify_all();
  TakeTurns();
  std::unique_lock lock(mutex);
  finished.wait(lock, [this] { return busy == 0; });
}

void Workers::TakeTurns() {
  for (int turn = next++; turn < count; turn = next++) (*work)(turn);
}

void Workers::Run() {
  uint64_t seen = 0;
  std::unique_lock lock(mutex);
  while (true) {
    started.wait(lock, [&] { return ending || round != seen; });
    if (ending) return;
    seen = round;
    lock.unlock();
    TakeTurns();
    lock.lock();
    if (--busy == 0) finished.notify_one();
  }
}
