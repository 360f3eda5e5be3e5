#include "ui/images/ImageThread.h"

#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "engine/draw/Pictures.h"

void SavingFiles::Add(const std::filesystem::path& file) {
  std::lock_guard lock(mutex);
  files.insert(file);
}

void SavingFiles::Remove(const std::filesystem::path& file) {
  std::lock_guard lock(mutex);
  files.erase(file);
}

bool SavingFiles::Contains(const std::filesystem::path& file) const {
  std::lock_guard lock(mutex);
  return files.contains(file);
}

void SavingFiles::Clear() {
  std::lock_guard lock(mutex);
  files.clear();
}

ImageThread::ImageThread(SavingFiles& saving) : saving(saving), thread([this] { Run(); }) {}

ImageThread::~ImageThread() {
  {
    std::lock_guard lock(mutex);
    ending = true;
  }
  wake.notify_one();
  thread.join();
  for (const WorkPtr& work : toDecode) saving.Remove(work->file);
  for (const WorkPtr& work : toSave) saving.Remove(work->file);
}

ImageThread::WorkPtr ImageThread::Begin(Work work) {
  auto begun = std::make_shared<Work>(std::move(work));
  {
    std::lock_guard lock(mutex);
    (begun->decodes ? toDecode : toSave).push_back(begun);
  }
  wake.notify_one();
  return begun;
}

bool ImageThread::Finished(const Work& work) const {
  std::lock_guard lock(mutex);
  return work.finished;
}

void ImageThread::WaitFor(const Work& work) {
  std::unique_lock lock(mutex);
  progress.wait(lock, [&] { return work.finished; });
}

void ImageThread::WaitUntilIdle() {
  std::unique_lock lock(mutex);
  progress.wait(lock, [this] { return !busy && toDecode.empty() && toSave.empty(); });
}

void ImageThread::Run() {
  std::unique_lock lock(mutex);
  while (true) {
    wake.wait(lock, [this] { return ending || !toDecode.empty() || !toSave.empty(); });
    if (ending) return;
    const bool decodes = !toDecode.empty();
    auto& queue = decodes ? toDecode : toSave;
    const WorkPtr work = queue.front();
    queue.pop_front();
    busy = true;
    lock.unlock();
    decodes ? Decode(*work) : Save(*work);
    lock.lock();
    busy = false;
    if (decodes) {
      work->finished = true;
      if ((work->isNew || work->isVector) && work->texture) {
        toSave.push_back(std::make_shared<Work>(*work));  // who waits takes the texture out of this one
      } else if (work->isNew) {
        saving.Remove(work->file);
      }
    }
    progress.notify_all();
  }
}

void ImageThread::Decode(Work& work) {
  try {
    const std::string read = work.bytes.empty() ? ReadFile(work.file) : "";
    const std::string& bytes = work.bytes.empty() ? read : work.bytes;
    work.isVector = bytes.starts_with('<');
    work.texture = PictureCodec::Get().Decode({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()},
                                              work.file.filename().string());
    work.texture->Prepare();
  } catch (const std::exception& error) {
    work.error = error.what();
  }
}

// A vector picture takes 20 times as long to draw as its pixels take to read.
void ImageThread::Save(Work& work) {
  try {
    if (!work.decodes) Decode(work);
    WriteFile(work.file, work.isVector && work.texture ? EncodePng(*work.texture) : work.bytes);
    std::filesystem::last_write_time(work.file, work.date);
  } catch (const std::exception& error) {
    LogWarning("A picture can't be kept: {}", error.what());
  }
  saving.Remove(work.file);
}
