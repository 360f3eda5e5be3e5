#pragma once
#include "engine/core/Object.h"

// Answers the phone's back key while it is shown. One does so for each press: the popup opened last, else the
// navigation bar, else the screen itself, else a banner, which goes by itself and holds nobody up. It also
// owns the sequence of its showing: what derives from it has nothing to call.
class BackHandler : public Component {
 public:
  enum class Rank { Banner, Screen, NavigationBar, Popup };

  explicit BackHandler(Rank rank) : rank(rank) {}
  virtual void BackPressed() = 0;

  // On the overlay: it stays when another screen comes, for what the player has to know or to answer.
  bool outlivesScreen = false;

  // At each showing, once whoever made it has set its fields; and at each hiding.
  virtual void Opened() {}
  virtual void Hidden() {}

  void OnEnable() final;
  void Start() final { Opened(); }
  void OnDisable() final;

 protected:
  virtual void Appear() {}  // for bases that come in with a movement; before Opened
  void StopHandlingBack();  // also for a popup on its way out: the next press is for what lies behind

 private:
  friend class BackKey;
  const Rank rank;
};
