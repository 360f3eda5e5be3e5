#include "store/RedeemCodeView.h"

#include "account/Currency.h"
#include "app/Localised.h"
#include "app/Numbers.h"
#include "engine/core/Binder.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "store/RewardRequests.h"
#include "store/packs/OpenPackData.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/overlay/LoadingView.h"
#include "ui/popups/BasicPopupController.h"

namespace {

Registered<RedeemCodeView> registered;

// The packs are opened; without any, the player reads what has come.
void ShowReward(const CodeReward& reward, const std::function<void()>& afterPacks) {
  std::vector<OpenPackData::Pack> packs;
  for (const CodeReward::Pack& pack : reward.packs)
    for (const std::string& id : pack.ids) packs.push_back({.packModelID = pack.mid, .id = id});
  std::string amounts;
  for (const auto& [currency, text] : {std::pair{Currency::coins, "{0} coins"}, {Currency::gems, "{0} gems"}})
    if (const Json* amount = reward.currency.Find(currency); amount && amount->is_number())
      amounts +=
          (amounts.empty() ? "" : "\n") + Localised::Of(text, Numbers::Grouped(amount->get<int64_t>()));
  const auto open = [packs, afterPacks] {
    OpenPackData::Get().closed = afterPacks;
    OpenPackData::Open(packs, "code");
  };
  if (amounts.empty() && !packs.empty()) return open();
  BasicPopupController::Tell(Localised::Of("Code redeemed"),
                             amounts.empty() ? Localised::Of("It is yours now.") : amounts)
      .Then(CanvasOverlay::Instance(), [open](bool read) {
        if (read) open();
      });
}

}  // namespace

void RedeemCodeView::Bind(Binder& bind) {
  bind("codeField", codeField)("redeemButton", redeemButton)("messageLabel", messageLabel);
  bind.Action("RedeemPressed", &RedeemCodeView::RedeemPressed);
}

void RedeemCodeView::Awake() {
  Backend::Current().answeredLate.Add(this, [this](const std::string& path) {
    if (path.starts_with("rewards/redeem/")) Close();
  });
}

RedeemCodeView& RedeemCodeView::Open(const std::string& code) {
  auto& view = CanvasOverlay::Instance()->Open<RedeemCodeView>("RedeemCodeView");
  view.codeField->SetText(code);
  return view;
}

void RedeemCodeView::RedeemPressed() {
  if (!redeemButton->Interactable()) return;
  const std::string code = TypedCode(codeField->GetText());
  if (code.empty()) return Tell(Localised::Of("Enter a code"));
  redeemButton->SetInteractable(false);
  Tell("");
  Send<ClaimPromoCodeRequest>(code).Then(this, [this, loading = LoadingView()](const auto& request) {
    redeemButton->SetInteractable(true);
    if (!request->HasAnswer()) return;  // told already
    if (!request->succeeded) return Tell(request->GetErrorMessage(request->error));
    ShowReward(request->answer, afterPacks);
    Close();
  });
}

void RedeemCodeView::Tell(const std::string& problem) {
  messageLabel->SetText(problem);
  messageLabel->object().SetActive(!problem.empty());
}
