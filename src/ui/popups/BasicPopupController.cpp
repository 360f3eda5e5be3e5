#include "ui/popups/BasicPopupController.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<BasicPopupController> registered;
}

BasicPopupController& BasicPopupController::Open(const std::string& title, const std::string& text,
                                                 std::function<void(bool)> doneBlock) {
  auto& popup = CanvasOverlay::Instance()->Open<BasicPopupController>("BasicPopupController");
  popup.SetTexts(title, text);
  popup.doneBlock = std::move(doneBlock);
  return popup;
}

BasicPopupController& BasicPopupController::Ask(const std::string& doneText) {
  cancelButton->SetActive(true);
  if (!doneText.empty()) doneLabel->SetText(doneText);
  return *this;
}

BasicPopupController& BasicPopupController::Warn(const std::string& doneText) {
  question->SetActive(false);
  warning->SetActive(true);
  warning->Find("warnedLabel")->Get<Text>()->SetText(doneText);
  return *this;
}

void BasicPopupController::Bind(Binder& bind) {
  bind("titleLabel", titleLabel)("messageLabel", messageLabel)("doneLabel", doneLabel);
  bind("cancelButton", cancelButton).Optional("question", question).Optional("warning", warning);
  bind.Action("DonePressed", &BasicPopupController::DonePressed);
  bind.Action("CancelPressed", &BasicPopupController::CancelPressed);
}

void BasicPopupController::SetTexts(const std::string& title, const std::string& text) {
  titleLabel->SetText(title);
  titleLabel->object().SetActive(!title.empty());
  messageLabel->SetText(text);
}

void BasicPopupController::Finish(bool done) {
  if (const auto call = std::exchange(doneBlock, {})) call(done);
  Close();
}
