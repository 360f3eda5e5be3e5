#pragma once
#include <set>

#include "cards/lists/CardCollectionViewController.h"
#include "cards/views/CurrencyCardManager.h"
#include "store/packs/PackRequests.h"

class Button;
class Image;
class Text;
struct RWProduct;

// All that a pack gave, three side by side: currencies first, then the cards. From here the player goes on to
// the next pack, or home.
class OpenPackCardController : public CardCollectionViewController {
 public:
  void SetCardModels(const std::vector<CardModel>& cards, const std::vector<OpenPackCardModel>& currencies);

  void Setup() override;
  void ZoomInOnCardModel(const CardModel& card) override;
  int GetNumberOfCells(ListView&) override { return static_cast<int>(dataList.size()); }
  float GetCellViewSize(ListView& list, int dataIndex) override;
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  void Bind(Binder& bind) override;

 private:
  using Row = std::variant<std::vector<TQCurrencyCardOld>, CardList>;
  static constexpr size_t itemsInRow = 3;

  Ref<Object> continueButton, nextPack;
  Ref<Button> buyAgainButton;
  Ref<Image> buyAgainIcon;
  Ref<Text> openNextLabel, buyAgainCostLabel;
  CardList cardModels;
  std::vector<Row> dataList;
  std::set<int> appeared;  // rows that have played their entrance

  void RowShown(CellView& cell);
  void ChooseButtons();
  void ShowNext();
  void ShowBuyAgain();
  Routine BuyAgain(RWProduct product);
};
