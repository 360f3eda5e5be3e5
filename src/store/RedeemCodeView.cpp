#include "store/RedeemCodeView.h"

#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "store/RewardRequests.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

Registered<RedeemCodeView> registered;

}  // namespace

void RedeemCodeView::Bind(Binder& bind) {
  bind("codeField", codeField)("redeemButton", redeemButton)("messageLabel", messageLabel);
  bind.Action("RedeemPressed", &RedeemCodeView::RedeemPressed);
}

void RedeemCodeView::Open(const std::string& code) {
  CanvasOverlay::Instance()->Open<RedeemCodeView>("RedeemCodeView").codeField->SetText(code);
}

void RedeemCodeView::RedeemPressed() {
  if (codeField->GetText().empty() || !redeemButton->Interactable()) return;
  redeemButton->SetInteractable(false);
  Tell("");
  Send<ClaimPromoCodeRequest>(codeField->GetText()).Then(this, [this](const auto& request) {
    redeemButton->SetInteractable(true);
    if (!request->succeeded) return Tell(request->GetErrorMessage(request->error));
    redeemed(request->answer);
    Close();
  });
}

void RedeemCodeView::Tell(const std::string& problem) {
  messageLabel->SetText(problem);
  messageLabel->object().SetActive(!problem.empty());
}
