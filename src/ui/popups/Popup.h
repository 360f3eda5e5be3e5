#pragma once
#include "ui/navigation/BackHandler.h"

// What all popups do: they pop in, and fade out when they close. Write it on the root of the layout, which
// covers the screen, and name the card in the middle "panel". A class of its own may derive from it: it binds
// its parts and fills in Opened().
//
//   <Backdrop components="Popup">
//     <Panel id="panel" style="popup" anchor="center" ...>
//       <Button id="closeButton" click="Close"/>
//
// The back key presses its closeButton, cancelButton or doneButton; without any, it closes.
class Popup : public BackHandler {
 public:
  Popup() : BackHandler(Rank::Popup) {}

  bool keep = false;  // hidden when it closes, to be shown again; otherwise it is destroyed
  // On the overlay: whoever goes on to a screen that is added finds it again on the way back.
  bool comesBack = false;
  Event<> closed;  // once it is gone from the screen

  void Show();
  bool IsOpen() const { return object().ActiveInHierarchy() && !closing; }
  virtual void Close();
  void LeaveBehind();  // gone at once, with the screen that it lay over

  void BindBase(Binder& bind) final;
  void BackPressed() override;

 protected:
  Ref<Object> panel;    // may be missing
  bool BeginClosing();  // no more input; false when it is closing already
  void Gone();          // ends what BeginClosing began

 private:
  bool closing = false;
  Timer leaving;
  void Appear() final;
  void FadeOut();
};
