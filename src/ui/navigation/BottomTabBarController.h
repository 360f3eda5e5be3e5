#pragma once
#include "ui/navigation/TabRow.h"

// Whoever owns a bottom bar hears which of its tabs was pressed, counted from 0.
class BottomTabBarDelegate {
 public:
  virtual ~BottomTabBarDelegate() = default;
  virtual void BottomTabBarButtonPressed(int tab) = 0;
};

// The bar of up to four pictured tabs at the bottom of a screen. Each shows another view, which comes as a
// scene does; with `scrolls="true"` they are places in one view.
class BottomTabBarController : public TabRow {
 public:
  BottomTabBarController() : TabRow("Parts/BottomTab") {}
  void SelectTabUpdateUI(int tabNumber) { Highlight(tabNumber - 1); }  // counted from 1; only the looks

  void Bind(Binder& bind) override;

 protected:
  void Report(int index) override;

 private:
  bool scrolls = false;
};
