#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "engine/data/Random.h"
#include "operator/catalogue/Catalogue.h"

class Customers;
class RealtimeDatabase;
class Store;

// Players that the operator plays itself: opponents for whoever finds nobody else, and company on the boards.
// They have customer ids below those of people.
class Robots {
 public:
  struct Robot {
    int64_t id;
    std::string nickname;
    double skill;  // 0 to 1
    int64_t Elo() const { return 700 + static_cast<int64_t>(skill * 900); }
    // In each channel, as many as its level takes.
    int Played() const { return 3 + static_cast<int>(skill * skill * 900); }
    int Won() const { return static_cast<int>(Played() * (0.4 + 0.25 * skill)); }
    // Of so many that there are.
    int64_t Cards(int64_t all) const {
      return static_cast<int64_t>(static_cast<double>(all) * (0.98 - 0.85 * (1 - skill) * (1 - skill)));
    }
  };

  Robots(Store& store, RealtimeDatabase& database, std::shared_ptr<const Catalogue> catalogue);

  // Gives each an account and a profile that others can look at.
  void Enter(int64_t now);
  const std::vector<Robot>& All() const { return robots; }
  const Robot* Find(const std::string& customer) const;
  // An opponent for the player; one whom they have blocked only when hardly anybody else is left.
  const Robot& Near(int64_t elo, const std::string& customer) const;
  // Card codes, worth about so much together.
  std::vector<std::string> DeckWorth(int64_t strength, Random& random = Chance()) const;
  int64_t StrengthOf(const std::vector<std::string>& deck) const;
  // The keys of those that everybody has or a level gives.
  std::vector<std::string> CosmeticsAt(int level, const char* type) const;

 private:
  Store& store;
  RealtimeDatabase& database;
  const std::shared_ptr<const Catalogue> catalogue;
  std::vector<Robot> robots;
};
