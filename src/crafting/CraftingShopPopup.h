#pragma once
#include "engine/ui/ListView.h"
#include "store/products/RWProduct.h"
#include "ui/popups/Popup.h"

class Image;
class LoadedList;
class ShopCellV2;
class Text;

// The generators: those that the player has can be used, others are bought for it.
class CraftingShopPopup : public Popup, public ListSource {
 public:
  Event<int> chosen;  // a generator that the player owns by now

  void UseGeneratorButtonPressed(int generator);
  void ShowBuyPopup(const RWProduct& product);

  int GetNumberOfCells(ListView&) override { return static_cast<int>(productsList.size()); }
  float GetCellViewSize(ListView&, int) override { return 236; }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;
  void Bind(Binder& bind) override;
  void Opened() override;

 private:
  std::vector<RWProduct> productsList;
  Ref<LoadedList> list;
  void SortShopData();
  Routine Buy(RWProduct product);
  void Bought(const RWPurchase& purchase);
};

// A generator as the shop sells it, with those that the player has.
class CraftingShopCell : public CellView {
 public:
  void SetData(CraftingShopPopup& shop, const RWProduct& newProduct);
  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  Ref<CraftingShopPopup> popup;
  Ref<ShopCellV2> product;
  Ref<Image> generatorIcon;
  Ref<Text> speedLabel, generatorCountLabel;
  Ref<Object> useGeneratorButton;
  int Generator() const;
};
