#pragma once
#include "ui/navigation/BackHandler.h"

class Button;

// A panel that slides in from the right over a dimmed screen. Its layout has a button "background" over the
// whole screen and an object "panel" at its right edge:
//
//   <Object components="BluePrintSlideViewController">
//     <Button id="background" components="Panel" fill="#000000" click="SlideView"/>
//     <Panel id="panel" style="sheet" anchor="tallRight" width="860">...
class BluePrintSlideViewController : public BackHandler {
 public:
  BluePrintSlideViewController() : BackHandler(Rank::Popup) {}

  // In, or out again. One that its layout hides waits there for the next time; others are then destroyed.
  void SlideView();
  void CloseAtOnce();
  void DestroySlideView();
  bool IsOpen() const { return open; }

  void Bind(Binder& bind) override;
  void BackPressed() override;

 protected:
  Ref<Button> background;
  Ref<Object> panel;

 private:
  bool open = false, returns = false;
  void SlidTo(bool in);
};
