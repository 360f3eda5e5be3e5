#include "crafting/ingredients/ProtectedCardPopup.h"

#include "app/Localised.h"
#include "cards/ownership/OwnershipRequests.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "ui/overlay/LoadingView.h"

namespace {
Registered<ProtectedCardPopup> registered;
}

void ProtectedCardPopup::Bind(Binder& bind) {
  bind("protectedCardInfoText", protectedCardInfoText);
  bind.Action("ReleaseButtonPressed", &ProtectedCardPopup::ReleaseButtonPressed);
  bind.Action("NoButtonPressed", &ProtectedCardPopup::NoButtonPressed);
}

Answer<bool> ProtectedCardPopup::AskToRelease(const std::string& text, OrderedMap<int, int> cards) {
  auto& popup = CanvasOverlay::Instance()->Open<ProtectedCardPopup>("Crafting/ProtectedCardPopup");
  popup.protectedCardInfoText->SetText(Localised::Of(text));
  popup.cardsDictionary = std::move(cards);
  return popup.answer;
}

void ProtectedCardPopup::NoButtonPressed() {
  answer(false);
  Close();
}

Routine ProtectedCardPopup::Release() {
  const LoadingView loading;
  std::vector<std::pair<int, Sent<UnprotectCardRequest>>> requests;
  for (const auto& [card, copies] : cardsDictionary)
    requests.emplace_back(card, Send<UnprotectCardRequest>(card, copies));
  for (const auto& [card, sent] : requests) {
    const auto request = co_await sent;
    if (request->succeeded) cardsDictionary.erase(cardsDictionary.find(card));
  }
  if (!cardsDictionary.empty()) co_return;  // the rest can be tried again
  answer(true);
  Close();
}
