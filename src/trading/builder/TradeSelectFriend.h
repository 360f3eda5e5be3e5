#pragma once
#include <map>
#include <optional>

#include "engine/ui/ListView.h"
#include "social/friends/RWFriend.h"
#include "trading/TradeRecords.h"

class LoadedList;
class SearchContainerController;

// Whom to trade with: the player's friends, those seen last first. With a card wanted, only its
// owners, as the backend orders them.
class TradeSelectFriend : public Component, public ListSource {
 public:
  void FriendSelectedForTrade(const RWFriend& other);

  int GetNumberOfCells(ListView&) override { return static_cast<int>(mutualFriends.size()); }
  float GetCellViewSize(ListView&, int) override { return 176; }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<LoadedList> list;
  Ref<SearchContainerController> search;
  TradeCards want, give;                       // the card that led here
  std::optional<std::vector<int64_t>> owners;  // of the wanted one; empty: all friends are listed
  std::vector<RWFriend> unfilteredMutualFriends, mutualFriends;
  std::map<std::string, double> seen;  // last, when first listed: nobody changes places under a finger

  Routine LoadData();
  void ListFriends();
  void SearchFriends();
  void CloseScene();
};
