#pragma once
#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Event.h"

// The share sheet saves what is shared to a folder and tells where.
class ShareSheet {
 public:
  explicit ShareSheet(std::filesystem::path folder) : folder(std::move(folder)) {}
  // A PNG file's bytes, or none. Returns where the text went, the picture lies beside it; empty after a
  // failure, which is logged.
  std::filesystem::path Share(const std::string& text, std::string_view picture = {});
  Event<std::filesystem::path> shared;

 private:
  const std::filesystem::path folder;
};

class Clipboard {
 public:
  std::function<void(const std::string&)> copied;  // the window passes it on to the system
  void SetText(std::string newText) {
    text = std::move(newText);
    if (copied) copied(text);
  }
  const std::string& Text() const { return text; }

 private:
  std::string text;
};

// Opens web addresses in the system's browser and messages in its mail app.
class Browser {
 public:
  // Refuses, with false, whatever is not http or https.
  bool Open(const std::string& address);
  bool WriteMail(const std::string& recipient, const std::string& subject, const std::string& body);

  // Hands the address to the system. Runs without a player leave it empty.
  std::function<void(const std::string& address)> launch;
  // Starts the desktop's opener, directly and not through a shell.
  static void LaunchOnDesktop(const std::string& address);

 private:
  void Launch(const std::string& address) const;
};
