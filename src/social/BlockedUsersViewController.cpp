#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "social/FriendsCell.h"
#include "social/friends/FriendRequests.h"
#include "ui/lists/LoadedList.h"

namespace {

// Whom the player has blocked, as a list of its own.
class BlockedUsersViewController : public Component, public ListSource {
 public:
  void Bind(Binder& bind) override { bind("list", list); }
  void Start() override {
    if (!Customer::Instance()) return;
    list->whenEmpty.state = EmptyStateEnum::BLOCKED;
    list->SetSource(*this);
    Customer::Instance()->Get<BlockedUsers>().changed.Add(this, [this] { list->ShowRows(); });
    list->Load<BlockedUsersRequest>([](const auto&) {});
  }
  int GetNumberOfCells(ListView&) override { return static_cast<int>(Users().size()); }
  float GetCellViewSize(ListView&, int) override { return 180; }
  CellView* GetCellView(ListView& scroller, int dataIndex, int) override {
    const TQBlockedUser& user = Users()[static_cast<size_t>(dataIndex)];
    auto& cell = scroller.TakeCell<FriendsCell>("Friends/FriendsCell");
    cell.key = std::to_string(user.blocked);
    cell.SetData(nullptr, {.nickname = user.nickname, .custId = cell.key, .isBlocked = true});
    return &cell;
  }

 private:
  Ref<LoadedList> list;
  static const std::vector<TQBlockedUser>& Users() { return Customer::Instance()->Get<BlockedUsers>().users; }
};
Registered<BlockedUsersViewController> registered;

}  // namespace
