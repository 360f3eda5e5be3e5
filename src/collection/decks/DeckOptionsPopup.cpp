#include "collection/decks/DeckOptionsPopup.h"

#include "app/AnalyticsManager.h"
#include "app/AppStaticData.h"
#include "links/DynamicLinkHandler.h"
#include "app/Localised.h"
#include "collection/decks/DeckSceneController.h"
#include "collection/decks/DeckSharingRequests.h"
#include "collection/decks/DeckStatsView.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "services/Services.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<DeckOptionsPopup> registered;
Registered<DeckCodePopup> code;
}  // namespace

void DeckOptionsPopup::Bind(Binder& bind) {
  bind("nameLabel", nameLabel)("duplicateButton", duplicateButton);
  const auto action = [&](const char* name, std::function<void(DeckSceneController&)> work) {
    bind.Action(name, std::function([this, work = std::move(work)](Object&) { Do(work); }));
  };
  action("EditDeckButtonPressed", [](DeckSceneController& scene) { scene.EditDeckButtonPressed(); });
  action("CustomisePressed", [](DeckSceneController& scene) { scene.EditDeckCustomisation(); });
  action("DuplicatePressed", [this](DeckSceneController& scene) { scene.CopyDeck(deck); });
  action("DeletePressed", [this](DeckSceneController& scene) { scene.DeleteDeck(deck); });
  action("StatisticsPressed", [this](DeckSceneController&) { DeckStatsView::Open(deck.DeckCardModels()); });
  action("SharePressed", [this](DeckSceneController&) { DeckCodePopup::Open(deck); });
}

void DeckOptionsPopup::SetupPopup(DeckSceneController& scene, const RWDeck& newDeck) {
  deckSceneController = scene;
  deck = newDeck;
  nameLabel->SetText(deck.name);
  duplicateButton->SetActive(scene.HasRoom());
}

void DeckOptionsPopup::Do(const std::function<void(DeckSceneController&)>& action) {
  if (deckSceneController) action(*deckSceneController);
  Close();
}

// --- Sharing ---

void DeckCodePopup::Bind(Binder& bind) {
  bind("codeLabel", codeLabel)("copyLabel", copyLabel)("loadingSpinner", loadingSpinner)("buttons", buttons);
  bind.Action("CopyPressed", &DeckCodePopup::CopyPressed);
  bind.Action("SendPressed", &DeckCodePopup::SendPressed);
}

void DeckCodePopup::Open(const RWDeck& deck) {
  std::vector<int> cards;
  for (const CardModel& card : deck.DeckCardModels())
    if (card) cards.push_back(card->id);
  if (!cards.empty()) CanvasOverlay::Instance()->Open<DeckCodePopup>("DeckBuilding/DeckCodePopup").Ask(cards);
}

void DeckCodePopup::Ask(const std::vector<int>& cards) {
  buttons->SetActive(false);
  Send<SendDeckCodeRequest>(cards).Then(this, [this](const auto& request) {
    if (!request->succeeded) return Close();
    code = AppStaticData::Get().sharedDeckCode = request->answer;
    codeLabel->SetText(code);
    loadingSpinner->SetActive(false);
    buttons->SetActive(true);
  });
}

void DeckCodePopup::CopyPressed() {
  Services::Current().clipboard.SetText(code);
  copyLabel->SetText(Localised::Of("Copied"));
}

void DeckCodePopup::SendPressed() {
  DynamicLinkHandler::ShareDynamicLink(DynamicLinkHandler::Deck, [code = code](const std::string& link) {
    if (link.empty()) return;
    AnalyticsManager::ContentShared("deck", code);
    Services::Current().shareSheet.Share(fmt::format("{} {}\n{}", Localised::Of("My deck:"), code, link));
  });
}
