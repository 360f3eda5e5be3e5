#include "services/Sharing.h"

#include <spawn.h>
#include <sys/wait.h>

#include <thread>

#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "services/WebAddress.h"

extern char** environ;

std::filesystem::path ShareSheet::Share(const std::string& text, std::string_view picture) {
  try {
    int number = 1;
    const auto file = [&](const char* ending) { return folder / fmt::format("share-{}{}", number, ending); };
    while (std::filesystem::exists(file(".txt"))) ++number;
    if (!picture.empty()) WriteFile(file(".png"), picture);
    WriteFile(file(".txt"), text);
    shared(file(".txt"));
    return file(".txt");
  } catch (const std::exception& error) {
    LogError("Sharing failed: {}", error.what());
    return {};
  }
}

bool Browser::Open(const std::string& address) {
  if (!WebAddress::Parse(address)) {
    LogWarning("Not opened, because it is no web address: {}", address.substr(0, address.find('?')));
    return false;
  }
  Launch(address);
  return true;
}

bool Browser::WriteMail(const std::string& recipient, const std::string& subject, const std::string& body) {
  if (recipient.find('@') == recipient.npos) return false;
  Launch("mailto:" + EncodeAddressPart(recipient) + "?subject=" + EncodeAddressPart(subject) +
         "&body=" + EncodeAddressPart(body));
  return true;
}

void Browser::Launch(const std::string& address) const {
  if (launch) launch(address);
}

void Browser::LaunchOnDesktop(const std::string& address) {
  std::string program = "xdg-open", argument = address;
  char* arguments[] = {program.data(), argument.data(), nullptr};
  pid_t process = 0;
  if (posix_spawnp(&process, program.c_str(), nullptr, nullptr, arguments, environ) != 0) {
    LogWarning("This system has no xdg-open");
    return;
  }
  std::thread([process] { waitpid(process, nullptr, 0); }).detach();
}
