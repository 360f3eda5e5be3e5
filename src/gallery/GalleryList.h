#pragma once
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"

class GalleryRow : public CellView {
 public:
  void Bind(Binder& bind) override;
  void Show(int number);

 private:
  Ref<Text> label;
};

// Ten thousand rows, of which only those in view exist.
class GalleryList : public Component, public ListSource {
 public:
  void Start() override;
  int GetNumberOfCells(ListView&) override { return 10'000; }
  float GetCellViewSize(ListView&, int) override { return 150; }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;
};
