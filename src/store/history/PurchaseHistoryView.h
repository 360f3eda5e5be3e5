#pragma once
#include "app/BackendRequest.h"
#include "cards/db/DatabaseManager.h"
#include "cards/views/CurrencyCardManager.h"
#include "engine/ui/ListView.h"

class Button;
class Image;
class LoadedList;
class Text;

// One purchase, and all that was in it. Comes as a list of values, not of names.
struct PurchaseHistoryObject {
  int64_t timestamp = 0;  // epoch seconds
  std::string packName;
  std::vector<std::string> cardsFullDetailList, codes;  // of the cards
  OrderedMap<std::string, int64_t> currency;            // amounts by id
  std::string picture;                                  // of the product

  explicit PurchaseHistoryObject(const Json& entry);
};

struct PurchaseHistoryRequest : BackendRequest<std::vector<Json>> {
  PurchaseHistoryRequest() : BackendRequest(WebRequest::Get("store/packPurchaseHistory")) {}
};

// What the player has bought, the last first: a page of the settings.
class PurchaseHistoryView : public Component, public ListSource {
 public:
  void Load();

  int GetNumberOfCells(ListView&) override { return static_cast<int>(rows.size()); }
  float GetCellViewSize(ListView& list, int dataIndex) override;
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;
  void Bind(Binder& bind) override;

 private:
  using Currencies = std::vector<std::pair<std::string, int64_t>>;
  using Row = std::variant<PurchaseHistoryObject, CardList, Currencies>;

  Ref<LoadedList> list;
  std::vector<Row> rows;
  void Take(const std::vector<Json>& purchases);
};

class PurchaseHistoryHeaderCellView : public CellView {
 public:
  void SetData(const PurchaseHistoryObject& purchase);
  void Bind(Binder& bind) override;

 private:
  Ref<Image> packImage;
  Ref<Text> packNameLabel, dateLabel;
};

class PurchaseCardsRow : public CellView {
 public:
  void SetData(CardList cards);
  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  CardList cards;
  std::vector<Ref<Button>> buttons;
  RoutineHandle loading;
  Routine LoadCards();  // one a frame, so that the list scrolls smoothly
};

class PurchaseCurrencyRow : public CellView {
 public:
  void SetData(const std::vector<std::pair<std::string, int64_t>>& amounts);
  void Bind(Binder& bind) override;

 private:
  std::vector<Ref<Object>> cells;
};
