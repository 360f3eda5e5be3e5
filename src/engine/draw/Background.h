#pragma once
#include <condition_variable>
#include <deque>
#include <functional>
#include <future>
#include <mutex>
#include <thread>
#include <vector>

// A few threads for what takes longer than a frame has time. Work gets copies, never live objects, and is
// begun in the order in which it came:
//
//   std::future<TexturePtr> sharp = Background::Begin([file, width] { return LoadPicture(file, width); });
class Background {
 public:
  template <class Work>
  static auto Begin(Work work) {
    auto task = std::make_shared<std::packaged_task<std::invoke_result_t<Work>()>>(std::move(work));
    auto result = task->get_future();
    Shared().Add([task = std::move(task)] { (*task)(); });
    return result;
  }

  ~Background();  // what hasn't begun by then never does

 private:
  Background();
  static Background& Shared();
  void Add(std::function<void()> task);
  void Run();

  std::mutex mutex;
  std::condition_variable wake;
  std::deque<std::function<void()>> tasks;
  bool ending = false;
  std::vector<std::thread> threads;
};
