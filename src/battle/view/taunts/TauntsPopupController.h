#pragma once
#include "battle/view/taunts/TauntBubble.h"

// The player's taunts, to choose one from: pictures first, everybody's before those that were won.
class TauntsPopupController : public Component {
 public:
  Event<const TQNonCon&> chosen;

  void LoadTauntsPopup();
  void CloseButtonPressed() { object().SetActive(false); }

  void Bind(Binder& bind) override;

 private:
  Ref<Object> imageTauntsPanel, textTauntsPanel;

  void Add(const TQNonCon& taunt);
};
