#pragma once
#include "gallery/showcase/ShowcaseCard.h"
#include "ui/popups/Popup.h"

// One card from close up.
class ShowcasePopup : public Popup {
 public:
  void Show(const ShownCard& card) { large->Show(card); }
  void Bind(Binder& bind) override;

 private:
  Ref<ShowcaseCard> large;
};
