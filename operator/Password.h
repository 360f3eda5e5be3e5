#pragma once
#include <functional>
#include <map>
#include <string>

// Work that would hold up everybody else, such as hashing a password. An endpoint asks for the result where
// it needs it. The first time, that ends the request; the operator then has the work done beside its lock and
// starts the request afresh.
class SlowWork {
 public:
  struct Wanted {};  // thrown

  const std::string& Result(const std::string& name, std::function<std::string()> work);
  bool IsWanted() const { return work != nullptr; }
  bool HasBegun() const { return !results.empty(); }
  // Does what is wanted. Returns false when there is nothing.
  bool Run();

 private:
  std::map<std::string, std::string> results;
  std::string wanted;
  std::function<std::string()> work;
};

enum class PasswordCost { Sound, Least };  // Least is for tests, where nothing is protected

// What a player typed.
class Password {
 public:
  Password(std::string text, SlowWork& slow) : text(std::move(text)), slow(slow) {}

  // Refuses one that is too short or too long.
  std::string Hash(PasswordCost cost) const;
  bool Fits(const std::string& hash) const;

 private:
  const std::string text;
  SlowWork& slow;
};
