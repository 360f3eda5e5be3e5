#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "operator/catalogue/Catalogue.h"

class Alerts;
class Customers;
class Ownership;
class RealtimeDatabase;
class Robots;
class Store;
class Trades;
class TradingBoard;

// The operator's players beside their matches. They come online, answer offers within seconds, make their
// friends some, post on the trading board and answer what is posted there, so that all this is alive for
// somebody who plays alone. They trade fairly and give nothing away.
class Traders {
 public:
  Traders(Store& store, RealtimeDatabase& database, Customers& customers, Ownership& ownership,
          const Robots& robots, Alerts& alerts, TradingBoard& board, Trades& trades,
          std::shared_ptr<const Catalogue> catalogue, bool isShared);

  // Every second or so.
  void Act(int64_t now);

 private:
  Store& store;
  RealtimeDatabase& database;
  Customers& customers;
  Ownership& ownership;
  Alerts& alerts;
  TradingBoard& board;
  Trades& trades;
  const std::shared_ptr<const Catalogue> catalogue;
  const int64_t first, last;           // their ids
  const int64_t patience;              // what is posted, other people may answer first
  std::map<int64_t, int> presence;     // as last told
  std::pair<int64_t, int64_t> looked;  // the trader and the friend whose turn was last

  void Stock(int64_t trader, int64_t now);
  void Appear(int64_t trader, int64_t now);
  void Post(int64_t trader, int64_t now);
  int AnswerTo(const std::string& trader, const std::vector<int>& gets, const std::vector<int>& gives) const;
  void Answer(const std::string& trader, int64_t now);
  void EndWishes(int64_t now);
  void AnswerPost(int64_t now);
  void AskToBeFriends(const std::string& trader, const std::string& customer, int64_t now);
  void OfferToNext(int64_t now);
  // Any cards that serve the player, unless one is given.
  void Offer(const std::string& trader, const std::string& customer, int64_t now, int given = 0,
             int wanted = 0);
};
