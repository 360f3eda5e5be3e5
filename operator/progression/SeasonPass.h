#pragma once
#include <filesystem>
#include <string>
#include <vector>

#include "engine/data/Records.h"

class Customers;
class Packs;
class Seasons;
class Store;

// A track of rewards beside each season of the leagues; matches, quests and packs bring its points. Its ten
// steps stand in seasonpass.json. It closes a day before the league ends; the points of that day are the
// first of the next one.
class SeasonPass {
 public:
  SeasonPass(Store& store, Customers& customers, Packs& packs, const Seasons& seasons,
             const std::filesystem::path& file);

  // Before anything else happens at a time: ends the pass that has closed. What players have reached and not
  // claimed they get as packs to open.
  void Turn(int64_t now);

  Json Status(const std::string& customer, const std::string& locale, int64_t now) const;
  Json Claim(const std::string& customer, const std::string& code, int64_t now);
  // Opens the premium track for as long as the pass goes on.
  void GivePremium(const std::string& customer, int64_t now);
  bool HasPremium(const std::string& customer, int64_t now) const;
  int64_t TimeLeft(int64_t now) const;  // until it is closed, in milliseconds; not above 0 from then on
  size_t CountOfSteps() const { return steps.size(); }

 private:
  struct Step {
    int64_t points = 0;
    int free = 0, premium = 0;  // models of packs; 0 stands for the pack of the season's album
    template <class V>
    void Members(V&& v) {
      v("points", points);
      v("free", free);
      v("premium", premium);
    }
  };
  struct Reward {
    std::string code;
    int64_t points;
    bool isPremium;
    int pack;
  };

  Store& store;
  Customers& customers;
  Packs& packs;
  const Seasons& seasons;
  const std::vector<Step> steps;

  int64_t Collecting(int64_t now) const;  // the season whose points are earned
  std::vector<Reward> Rewards(int64_t season) const;
  bool IsPremium(const std::string& customer, int64_t season) const;
  // Not reached, open or claimed, as the game numbers them.
  enum State { NotReached = -1, Open = 0, Claimed = 1 };
  State StateOf(const std::string& customer, const Reward& reward) const;
  bool TakeClaim(const std::string& customer, const Reward& reward);  // false: they have it
  void Finish(const std::string& customer, int64_t season, const std::vector<Reward>& rewards, int64_t now);
};
