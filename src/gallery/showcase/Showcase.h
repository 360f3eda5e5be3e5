#pragma once
#include "engine/ui/ListView.h"

class Carry;
class CarryTarget;
class Image;

// A small screen made the way all are: sections, a carousel, rows of cards, a popup, and a shelf that cards
// are dragged to. ./play --scene Showcase
class Showcase : public Component, public ListSource {
 public:
  void Bind(Binder& bind) override;
  void Start() override;

  // The carousel: a page is as wide as the list.
  int GetNumberOfCells(ListView&) override;
  float GetCellViewSize(ListView& list, int) override { return list.object().rect.Width(); }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

 private:
  void ShowDot(int page);
  void NextPage();
  void Dropped(CarryTarget& slot, Carry& thing);

  Ref<ListView> carousel;
  std::vector<Ref<Image>> dots;
  std::vector<Ref<CarryTarget>> slots;
};
