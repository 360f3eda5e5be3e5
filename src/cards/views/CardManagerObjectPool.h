#pragma once
#include "cards/views/CardManagerView.h"

// Card views that wait for their next use.
class CardManagerObjectPool : public Component {
 public:
  static CardManagerView* GetCardManager();  // null when none waits
  static void AddCardManagerToPool(CardManagerView& view);
  static void ClearCards();

  CardManagerObjectPool() { instance = this; }

 private:
  static inline Ref<CardManagerObjectPool> instance;  // the one made last
  std::vector<Ref<CardManagerView>> cardManagers;
};
