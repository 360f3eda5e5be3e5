#pragma once
#include "engine/core/Object.h"

// Answers the phone's back key while it is shown. One does so for each press: the popup opened last, else the
// banner that slid in, else the navigation bar, else the screen itself.
class BackHandler : public Component {
 public:
  enum class Rank { Screen, NavigationBar, Banner, Popup };

  explicit BackHandler(Rank rank) : rank(rank) {}
  virtual void BackPressed() = 0;

  void OnEnable() override;
  void OnDisable() override { StopHandlingBack(); }

 protected:
  void StopHandlingBack();  // also for a popup on its way out: the next press is for what lies behind

 private:
  friend class BackKey;
  const Rank rank;
};
