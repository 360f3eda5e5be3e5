#include "engine/data/Files.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <signal.h>
#include <sodium.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <mutex>
#include <set>

#include "engine/data/Json.h"

namespace {

[[noreturn]] void Fail(const char* what, const std::filesystem::path& file, int error) {
  throw DataError(fmt::format("{}: {}", what, std::strerror(error)), file.string());
}

struct Descriptor {
  int number;
  explicit Descriptor(int number) : number(number) {}
  Descriptor(const Descriptor&) = delete;
  ~Descriptor() {
    if (number >= 0) close(number);
  }
};

bool WriteAll(int descriptor, std::string_view content) {
  while (!content.empty()) {
    const ssize_t written = write(descriptor, content.data(), content.size());
    if (written < 0 && errno == EINTR) continue;
    if (written < 0) return false;
    content.remove_prefix(static_cast<size_t>(written));
  }
  return fsync(descriptor) == 0;
}

// What processes that were killed had begun to write in this folder.
void RemoveUnfinished(const std::filesystem::path& folder) {
  std::error_code ignored;
  std::filesystem::directory_iterator file(folder, ignored), end;
  for (; file != end; file.increment(ignored)) {
    pid_t writer = 0;
    const bool isUnfinished = std::sscanf(file->path().filename().c_str(), ".writing-%d-", &writer) == 1;
    if (isUnfinished && kill(writer, 0) != 0 && errno == ESRCH) unlink(file->path().c_str());
  }
}

bool IsFirstWriteIn(const std::filesystem::path& folder) {
  static std::mutex one;
  static std::set<std::filesystem::path> known;
  const std::lock_guard lock(one);
  return known.insert(folder).second;
}

}  // namespace

const std::filesystem::path& ProjectRoot() {
  static const std::filesystem::path root = [] {
    const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe");
    for (auto folder = program.parent_path(); folder != folder.root_path(); folder = folder.parent_path()) {
      if (std::filesystem::exists(folder / "assets")) return folder;
    }
    throw DataError("no assets folder above " + program.string());
  }();
  return root;
}

void MakeFolder(const std::filesystem::path& folder) {
  if (std::filesystem::create_directories(folder))
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
}

bool HasRoom(const std::filesystem::path& folder) {
  constexpr uintmax_t least = 10'000'000;
  std::error_code unknown;
  const auto space = std::filesystem::space(folder, unknown);
  return unknown || space.available >= least;
}

std::string ReadFile(const std::filesystem::path& file) {
  const Descriptor descriptor(open(file.c_str(), O_RDONLY | O_CLOEXEC));
  if (descriptor.number < 0) Fail("can't be opened", file, errno);
  std::string content;
  std::error_code ignored;
  const auto expected = std::filesystem::file_size(file, ignored);
  size_t size = 0;
  content.resize(ignored ? 4096 : expected + 1);  // one more, so that the end shows without growing
  while (true) {
    const ssize_t count = read(descriptor.number, content.data() + size, content.size() - size);
    if (count < 0 && errno == EINTR) continue;
    if (count < 0) Fail("can't be read", file, errno);
    if (count == 0) break;
    size += static_cast<size_t>(count);
    if (size == content.size()) content.resize(size * 2);
  }
  content.resize(size);
  return content;
}

void WriteFile(const std::filesystem::path& file, std::string_view content) {
  static std::atomic<int> number = 0;
  const std::filesystem::path folder = file.has_parent_path() ? file.parent_path() : ".";
  std::error_code error;
  std::filesystem::create_directories(folder, error);
  if (error) Fail("folder can't be made", folder, error.value());
  if (IsFirstWriteIn(folder)) RemoveUnfinished(folder);

  const auto written = folder / fmt::format(".writing-{}-{}", getpid(), ++number);
  int failure = 0;
  {
    const Descriptor descriptor(open(written.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600));
    if (descriptor.number < 0 || !WriteAll(descriptor.number, content)) failure = errno;
  }
  if (!failure && rename(written.c_str(), file.c_str()) != 0) failure = errno;
  if (failure) {
    unlink(written.c_str());
    Fail("can't be written", file, failure);
  }
  const Descriptor directory(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
  if (directory.number >= 0) fsync(directory.number);  // the new name lasts through a power cut
}

std::filesystem::path SetAside(const std::filesystem::path& file) {
  std::filesystem::path aside;
  int number = 0;
  do {
    aside = file.string() + fmt::format(".damaged-{}", ++number);
  } while (std::filesystem::exists(aside));
  std::error_code error;
  std::filesystem::rename(file, aside, error);
  if (error) Fail("can't be set aside", file, error.value());
  return aside;
}

std::string EncodeFileName(std::string_view text) {
  constexpr size_t longest = 200;  // leaves room for an ending in the 255 bytes that file systems take
  std::string name;
  for (const char c : text) {
    const bool plain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') ||
                       c == '-' || c == '_' || (c == '.' && !name.empty());
    if (plain) {
      name += c;
    } else {
      name += fmt::format("%{:02X}", static_cast<unsigned char>(c));
    }
  }
  if (name.empty()) return "%";
  if (name.size() <= longest) return name;
  unsigned char hash[16];
  crypto_generichash(hash, sizeof hash, reinterpret_cast<const unsigned char*>(text.data()), text.size(),
                     nullptr, 0);
  char digits[2 * sizeof hash + 1];
  sodium_bin2hex(digits, sizeof digits, hash, sizeof hash);
  return name.substr(0, longest - sizeof digits - 1) + "%%" + digits;
}
