#include "collection/decks/DeckCodeViewController.h"

#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "app/ShownName.h"
#include "cards/decks/DeckSharingRequests.h"
#include "collection/decks/DeckSceneMasterController.h"
#include "collection/decks/SharedDeckView.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/TextField.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/overlay/LoadingView.h"

namespace {
Registered<DeckCodeViewController> registered;
}

void DeckCodeViewController::Bind(Binder& bind) {
  bind("inputField", inputField)("sendButton", sendButton);
  bind.Action("InputFieldValueChanged", &DeckCodeViewController::InputFieldValueChanged);
  bind.Action("SendDeckCode", &DeckCodeViewController::SendDeckCode);
}

void DeckCodeViewController::OnEnable() {
  inputField->SetText(std::exchange(AppStaticData::Get().deckCode, {}));
  InputFieldValueChanged();
  if (!inputField->GetText().empty()) SendDeckCode();
}

void DeckCodeViewController::InputFieldValueChanged() {
  sendButton->SetInteractable(GetCommunityDeckRequest::IsCode(inputField->GetText()));
}

void DeckCodeViewController::SendDeckCode() {
  Send<GetCommunityDeckRequest>(inputField->GetText())
      .Then(this, [this, loading = LoadingView()](const auto& request) {
        if (!request->succeeded) return CanvasOverlay::ShowErrorMessage(request->ErrorText());
        const SharedDeck& deck = request->answer;
        const RWDeck copy = RWDeck::CopyOf(Localised::Of("UNTITLED DECK"), deck.card_models);
        SharedDeckView::Open(object().GetInParent<DeckSceneMasterController>(), copy)
            .ShowMaker(ShownName(deck.nickname), deck.customerId);
      });
}
