#pragma once
#include "cards/views/CardManagerView.h"
#include "ui/popups/Popup.h"

// One card from close up.
class ShowcasePopup : public Popup {
 public:
  void Show(const CardModel& card);
  void Bind(Binder& bind) override;

 private:
  Ref<CardManagerView> view;
};
