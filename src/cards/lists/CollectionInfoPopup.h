#pragma once
#include "ui/popups/Popup.h"

class Text;

// What a collection is about.
class CollectionInfoPopup : public Popup {
 public:
  Ref<Text> collectionNameLabel, collectionInfoLabel;
  void Bind(Binder& bind) override;
};
