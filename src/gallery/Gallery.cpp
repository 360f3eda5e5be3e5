#include "gallery/Gallery.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "progression/tasks/TaskNotification.h"
#include "settings/LanguagePopup.h"
#include "store/RedeemCodeView.h"
#include "ui/navigation/BluePrintSlideViewController.h"
#include "ui/overlay/LoadingView.h"
#include "ui/overlay/NotificationController.h"
#include "ui/popups/BasicPopupController.h"
#include "ui/popups/HelpPopupController.h"
#include "ui/popups/SingleSelectPopup.h"
#include "ui/widgets/EmptyStateHelper.h"

namespace {
Registered<Gallery> registered;
CanvasOverlay& Overlay() { return *CanvasOverlay::Instance(); }
}  // namespace

void Gallery::Bind(Binder& bind) {
  bind("page", pages)("emptyState", emptyState);
  bind.Action("HelpPressed", &Gallery::HelpPressed);
  bind.Action("AskPressed", &Gallery::AskPressed);
  bind.Action("ErrorPressed", &Gallery::ErrorPressed);
  bind.Action("BannerPressed", &Gallery::BannerPressed);
  bind.Action("TaskPressed", &Gallery::TaskPressed);
  bind.Action("OptionsPressed", &Gallery::OptionsPressed);
  bind.Action("LoadingPressed", &Gallery::LoadingPressed);
  bind.Action("LanguagePressed", &Gallery::LanguagePressed);
  bind.Action("CodePressed", &Gallery::CodePressed);
  bind.Action("PanelPressed", &Gallery::PanelPressed);
  bind.Action("SettingsPressed", &Gallery::SettingsPressed);
  bind.Action("ScenePressed", [this](Object& tile) { world().scenes.Load(tile.name); });
  bind.Action("BattleEffectsPressed", [this](Object&) { world().scenes.Load("BattleEffects"); });
}

void Gallery::Start() { emptyState->ShowEmptyState(EmptyStateEnum::QUESTS_COMPLETE); }

void Gallery::TabBarButtonPressed(int tab) {
  for (int i = 0; i < static_cast<int>(pages.size()); ++i) pages[i]->SetActive(i == tab);
}

void Gallery::BottomTabBarButtonPressed(int tab) {
  constexpr EmptyStateEnum states[] = {EmptyStateEnum::QUESTS_COMPLETE, EmptyStateEnum::FRIENDS,
                                       EmptyStateEnum::TRADING_POST_WANTED,
                                       EmptyStateEnum::COLLECTION_SEARCH};
  emptyState->ShowEmptyState(states[tab]);
}

void Gallery::AskPressed() {
  BasicPopupController::Ask("Sell this card?", "You have three of it. This one brings 120 coins.", "Sell");
}

void Gallery::ErrorPressed() {
  CanvasOverlay::ShowErrorMessage("The trade could not be sent. Please try again.");
}

void Gallery::BannerPressed() {
  auto& banner = Overlay().Notify<NotificationController>("Notifications/GenericNotification");
  banner.SetText("Trade accepted", true);
  banner.SetText("Two new cards are in your collection.", false);
}

void Gallery::TaskPressed() {
  auto& banner = Overlay().Notify<TaskNotification>("Notifications/TaskNotification");
  banner.updatedTask.name = "Win five rounds with sea cards";
  banner.updatedTask.type = "daily";
  banner.updatedTask.progress = 3;
  banner.updatedTask.threshold = 5;
}

void Gallery::HelpPressed() { HelpPopupController::Open(HelpPopupController::Decks); }

void Gallery::OptionsPressed() {
  auto& popup = Overlay().Open<SingleSelectPopup>("SingleSelectPopup");
  popup.SetTitle("Sort by");
  popup.SetOptions({"Newest first", "Power", "Energy", "Rarity", "Name"});
}

void Gallery::LoadingPressed() {
  After(2, [loading = LoadingView()] {});
}

void Gallery::LanguagePressed() { LanguagePopup::Open(); }
void Gallery::CodePressed() { RedeemCodeView::Open("SUMMER"); }

void Gallery::PanelPressed() {
  Overlay().Open<BluePrintSlideViewController>("Gallery/SidePanel").SlideView();
}

void Gallery::SettingsPressed() { Templates::Create("SettingsScreenController", object()); }
