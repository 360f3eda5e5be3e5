#include "store/adverts/AdConsent.h"

#include "app/Localised.h"
#include "app/RemoteConfigVariablesManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "services/Services.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/popups/SingleSelectPopup.h"

namespace {
Registered<AdConsent> registered;
constexpr const char* chosen = "advert_consent";  // 0: adverts may know the player, 1: they may not
}  // namespace

bool AdConsent::IsRequired() {
  return RemoteConfigVariablesManager::GetBoolVariable("advertConsentRequired");
}

bool AdConsent::IsGiven(std::function<void()> then) {
  if (!IsRequired() || Services::Current().preferences.Has(chosen)) return true;
  CanvasOverlay::Instance()->Open<AdConsent>("Adverts/ConsentPopup").then = std::move(then);
  return false;
}

void AdConsent::ShowForm(std::function<void()> then) {
  auto& form = CanvasOverlay::Instance()->Open<SingleSelectPopup>("SingleSelectPopup");
  form.SetTitle(Localised::Of("Your data, your choice"));
  form.SetOptions({Localised::Of("Adverts that suit me"), Localised::Of("Adverts without my data")});
  form.selectedIndex = Services::Current().preferences.GetInt(chosen, 1);
  form.closed.Add([form = Ref(form), then = std::move(then)] {
    Services::Current().preferences.SetInt(chosen, form->selectedIndex);
    if (then) then();
  });
}

void AdConsent::Bind(Binder& bind) {
  bind.Action("CancelPressed", &AdConsent::Close);
  bind.Action("DonePressed", [this](Object&) {
    ShowForm(std::move(then));
    Close();
  });
}
