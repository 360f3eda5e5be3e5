#pragma once
#include <condition_variable>
#include <deque>
#include <filesystem>
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <thread>

#include "engine/draw/Texture.h"

// Files that are on their way to the disk. The game's thread and the image thread share the list, and every
// access holds its lock.
class SavingFiles {
 public:
  void Add(const std::filesystem::path& file);
  void Remove(const std::filesystem::path& file);
  bool Contains(const std::filesystem::path& file) const;
  // Harmless while files are being written: each appears whole, under its name, or not at all.
  void Clear();

 private:
  mutable std::mutex mutex;
  std::set<std::filesystem::path> files;
};

// Reads, decodes and writes pictures beside the game's thread. It gets copies and gives back finished
// textures.
class ImageThread {
 public:
  struct Work {
    std::filesystem::path file;
    std::filesystem::file_time_type date;  // that it keeps
    std::string bytes;                     // empty: those of the file
    bool decodes = true;                   // else it only saves
    bool isNew = false;                    // to be saved, unless it is no picture
    bool isVector = false;                 // found out when decoding: what is kept is the drawn picture
    TexturePtr texture;                    // the result
    std::string error;                     // or why there is none
    bool finished = false;                 // of decoding; guarded by the thread's mutex
  };
  using WorkPtr = std::shared_ptr<Work>;

  explicit ImageThread(SavingFiles& saving);
  ~ImageThread();  // what isn't written yet is fetched again another day

  WorkPtr Begin(Work work);
  bool Finished(const Work& work) const;
  void WaitFor(const Work& work);
  void WaitUntilIdle();

 private:
  void Run();
  static void Decode(Work& work);
  void Save(Work& work);

  SavingFiles& saving;
  mutable std::mutex mutex;
  std::condition_variable wake, progress;
  std::deque<WorkPtr> toDecode, toSave;  // pictures that somebody waits for come first
  bool ending = false, busy = false;
  std::thread thread;
};
