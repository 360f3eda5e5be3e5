#pragma once
#include "engine/ui/ListView.h"
#include "store/products/RWProduct.h"
#include "ui/navigation/BottomTabBarController.h"
#include "ui/overlay/NotificationBlock.h"

class CollectingEffectController;
class EmptyStateHelper;

// The shop: the operator's offers first, then packs, gems, coins and themes.
class ShopManager : public Component, public ListSource, public BottomTabBarDelegate {
 public:
  // At a part of it, by the code of its ShopCategory, or where the player left it for a pack.
  static void Open(const std::string& category = {});

  int GetNumberOfCells(ListView&) override { return static_cast<int>(dataList.size()); }
  float GetCellViewSize(ListView& list, int dataIndex) override;
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;
  void BottomTabBarButtonPressed(int tab) override;

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  const NotificationBlock undisturbed;
  struct Visit {  // the next one
    std::string category;
    float position = 0;
  };
  struct Row {
    const ShopCategory* category = nullptr;  // null for the banners and the daily reward
    bool dailyReward = false;
    std::vector<RWProduct> products;  // none in the heading
  };

  Ref<ListView> scroller;
  Ref<Object> waiting, interstitialBanner;
  Ref<EmptyStateHelper> emptyState;
  Ref<BottomTabBarController> tabBar;
  Ref<CollectingEffectController> coinsEffect, gemsEffect;
  std::vector<ShopCategory> shopCategoriesList;
  std::vector<Row> dataList;

  Routine BeginShopSetup();
  void SortShopData();
  void Collect(const RWPurchase& purchase);        // coins and gems fly to their balances
  int IndexOf(const std::string& category) const;  // of its heading; -1 when it isn't there
  std::string CardsInPacks() const;
  void FollowScrolling();
  void ScrollTo(const std::string& category, double seconds);
};
