#pragma once
#include <functional>
#include <string>

#include "ui/popups/Popup.h"

class Text;

// Tells or asks something. Other popups of a title, a text and a button derive from it.
//
//   BasicPopupController::Open(Localised::Of("Delete deck"), text, [](bool yes) { ... }).Ask();
class BasicPopupController : public Popup {
 public:
  // On the overlay. Texts are shown as they are.
  static BasicPopupController& Open(const std::string& title, const std::string& text,
                                    std::function<void(bool)> doneBlock = {});
  BasicPopupController& Ask(const std::string& doneText = {});  // offers to cancel, too

  // The same for what can't be undone: the button is red, and the way back is the one that shines.
  BasicPopupController& Warn(const std::string& doneText);

  std::function<void(bool)> doneBlock;  // true: the button was pressed; false: it was cancelled
  void SetTexts(const std::string& title, const std::string& text);

  void Bind(Binder& bind) override;

 private:
  Ref<Text> titleLabel, messageLabel, doneLabel;
  Ref<Object> cancelButton, question, warning;

  void DonePressed() { Finish(true); }
  void CancelPressed() { Finish(false); }
  void Finish(bool done);
};
