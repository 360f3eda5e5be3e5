#include "operator/FolderLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

#include "engine/data/Files.h"
#include "engine/data/Json.h"

FolderLock::FolderLock(const std::filesystem::path& folder) {
  if (folder.empty()) return;
  MakeFolder(folder);
  const std::filesystem::path file = folder / "lock";
  descriptor = open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  if (descriptor < 0) throw DataError(std::strerror(errno), file.string());
  if (flock(descriptor, LOCK_EX | LOCK_NB) == 0) return;
  const int error = errno;
  close(descriptor);
  throw DataError(
      error == EWOULDBLOCK ? "another game or operator is using this folder" : std::strerror(error),
      folder.string());
}

FolderLock::~FolderLock() {
  if (descriptor >= 0) close(descriptor);
}
