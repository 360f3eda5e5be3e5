#pragma once
#include "cards/decks/DeckSharingRequests.h"
#include "engine/ui/ListView.h"

class Image;
class LoadedList;
class Text;

// The tab of decks that the operator recommends.
class CuratedDecksViewController : public Component, public ListSource {
 public:
  void DeckSelected(const CuratedDeck& deck);

  int GetNumberOfCells(ListView&) override { return static_cast<int>(curatedDecks.size()); }
  float GetCellViewSize(ListView& list, int) override { return list.object().rect.Width() / 2.4f; }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<LoadedList> list;
  std::vector<CuratedDeck> curatedDecks;
};

class CuratedDeckCellView : public CellView {
 public:
  void SetData(CuratedDecksViewController& list, const CuratedDeck& deck);
  void LoadCover();
  void Bind(Binder& bind) override;

 private:
  Ref<CuratedDecksViewController> curatedDecksViewController;
  Ref<Image> coverImage;
  Ref<Text> titleLabel, creatorLabel;
  Ref<Object> newBadge;
  CuratedDeck deck;
  void ViewDeckButtonPressed();
};
