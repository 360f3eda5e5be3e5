#include "engine/draw/Background.h"

Background& Background::Shared() {
  static Background background;
  return background;
}

Background::Background() {
  const int count = std::clamp(static_cast<int>(std::thread::hardware_concurrency()) - 1, 1, 7);
  for (int i = 0; i < count; i++) threads.emplace_back([this] { Run(); });
}

Background::~Background() {
  {
    std::lock_guard lock(mutex);
    ending = true;
  }
  wake.notify_all();
  for (std::thread& thread : threads) thread.join();
}

void Background::Add(std::function<void()> task) {
  {
    std::lock_guard lock(mutex);
    tasks.push_back(std::move(task));
  }
  wake.notify_one();
}

void Background::Run() {
  std::unique_lock lock(mutex);
  while (true) {
    wake.wait(lock, [this] { return ending || !tasks.empty(); });
    if (ending) return;
    const auto task = std::move(tasks.front());
    tasks.pop_front();
    lock.unlock();
    task();
    lock.lock();
  }
}
