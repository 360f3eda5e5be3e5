#pragma once
#include "ui/navigation/TabRow.h"

// Whoever owns a row of tabs hears which one was pressed.
class TabBarDelegate {
 public:
  virtual ~TabBarDelegate() = default;
  virtual void TabBarButtonPressed(int tab) = 0;
};

// The row of tabs at the top of a screen.
class TabBarController : public TabRow {
 public:
  TabBarController() : TabRow("Parts/TopTab") {}

  void ButtonOnePressed() { ButtonPressedForIndex(0); }
  void ButtonTwoPressed() { ButtonPressedForIndex(1); }
  void ButtonThreePressed() { ButtonPressedForIndex(2); }
  // Only the looks, without telling the delegate.
  void ButtonOneUpdateUI() { Highlight(0); }
  void ButtonThreeUpdateUI() { Highlight(2); }

 protected:
  void Report(int index) override;
};

// Also finds its tabs by title.
class TabBarControllerV2 : public TabBarController {
 public:
  void SelectTabByName(const std::string& name);  // in any letter case; an unknown one changes nothing
};
