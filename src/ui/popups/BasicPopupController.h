#pragma once
#include "engine/core/Answer.h"
#include "ui/popups/Popup.h"

class Text;

// Tells or asks something. Other popups of a title, a text and a button derive from it.
//
//   if (co_await BasicPopupController::Warn(Localised::Of("Delete deck?"), deck.name, "Delete")) ...
//   BasicPopupController::Ask(title, text, "Leave").Then(this, [this](bool leave) { ... });
//
// Title and text are shown as they are, those of the buttons are translated. A question ends with the screen
// it was asked on, as if it had been cancelled.
class BasicPopupController : public Popup {
 public:
  BasicPopupController() { outlivesScreen = true; }
  // Answers true once it was read. Of one matter only the latest news are shown.
  static Answer<bool> Tell(const std::string& title, const std::string& text);
  static Answer<bool> Ask(const std::string& title, const std::string& text, const std::string& done,
                          const std::string& cancel = "Cancel");
  // The same for what can't be undone: the button is red, and the way back is the one that shines.
  static Answer<bool> Warn(const std::string& title, const std::string& text, const std::string& done);
  // With the picture of a file key, if there is one.
  static Answer<bool> WarnWithPicture(const std::string& picture, const std::string& title,
                                      const std::string& text, const std::string& done);

  void Bind(Binder& bind) override;
  void OnDestroy() override { answered(false); }

 protected:
  const Answer<bool> answered;
  void SetTexts(const std::string& title, const std::string& text);
  const Answer<bool>& OfferChoice(const std::string& done, const std::string& cancel = "Cancel");
  const Answer<bool>& OfferWarned(const std::string& done, const std::string& cancel = "Cancel");

 private:
  Ref<Text> titleLabel, messageLabel, doneLabel;
  Ref<Object> cancelButton, question, warning;

  static BasicPopupController& Open(const std::string& title, const std::string& text);
  void EndWithScreen();
  void DonePressed() { Finish(true); }
  void CancelPressed() { Finish(false); }
  void Finish(bool done);
};
