#include "ui/popups/BasicPopupController.h"

#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<BasicPopupController> registered;
}

BasicPopupController& BasicPopupController::Open(const std::string& title, const std::string& text) {
  auto& popup = CanvasOverlay::Instance()->Open<BasicPopupController>("BasicPopupController");
  popup.SetTexts(title, text);
  return popup;
}

Answer<bool> BasicPopupController::Tell(const std::string& title, const std::string& text) {
  for (auto* told : World::Current().FindAll<BasicPopupController>())
    if (told->outlivesScreen && !title.empty() && told->titleLabel->GetText() == title) told->Finish(true);
  return Open(title, text).answered;
}

Answer<bool> BasicPopupController::Ask(const std::string& title, const std::string& text,
                                       const std::string& done, const std::string& cancel) {
  return Open(title, text).OfferChoice(done, cancel);
}

Answer<bool> BasicPopupController::Warn(const std::string& title, const std::string& text,
                                        const std::string& done) {
  return Open(title, text).OfferWarned(done);
}

Answer<bool> BasicPopupController::WarnWithPicture(const std::string& picture, const std::string& title,
                                                   const std::string& text, const std::string& done) {
  auto& popup = Open(title, text);
  Object& shown = *popup.object().Find("picture");
  shown.Parent()->SetActive(!picture.empty());
  ImageManager::LoadImageForKey(picture, shown.Get<TarvoRawImage>());
  return popup.OfferWarned(done);
}

const Answer<bool>& BasicPopupController::OfferChoice(const std::string& done, const std::string& cancel) {
  cancelButton->SetActive(true);
  cancelButton->GetInChildren<Localised>()->Show(cancel);
  doneLabel->SetText(Localised::Of(done));
  EndWithScreen();
  return answered;
}

const Answer<bool>& BasicPopupController::OfferWarned(const std::string& done, const std::string& cancel) {
  question->SetActive(false);
  warning->SetActive(true);
  warning->Find("warnedLabel")->Get<Text>()->SetText(Localised::Of(done));
  warning->Find("closeButton")->GetInChildren<Localised>()->Show(cancel);
  EndWithScreen();
  return answered;
}

void BasicPopupController::EndWithScreen() {
  outlivesScreen = false;
  world().scenes.activeChanged.Add(this, [this](const std::string&, const std::string&) { Finish(false); });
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
  answered(done);
  Close();
}
