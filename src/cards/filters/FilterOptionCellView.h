#pragma once
#include "engine/ui/CellPool.h"

class FilterPopup;
class Text;
class Toggle;

// An option of a FilterPopup in a list, for more of them than fit on the screen.
class FilterOptionCellView : public CellView {
 public:
  void SetData(FilterPopup& popup, int index, const std::string& text);
  void RefreshCellView() override;  // as the popup has chosen
  void Bind(Binder& bind) override;

 private:
  Ref<FilterPopup> filterPopup;
  Ref<Text> cellText;
  Ref<Toggle> cellToggle;
  int index = 0;
};
