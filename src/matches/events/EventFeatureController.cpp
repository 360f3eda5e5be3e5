#include "matches/events/EventFeatureController.h"

#include "app/AnalyticsManager.h"
#include "app/Localised.h"
#include "app/Numbers.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "matches/events/EventInfoPoup.h"
#include "matches/events/EventRewardView.h"
#include "matches/events/EventsController.h"
#include "matches/modes/DeckChoice.h"
#include "matches/modes/GameModeCell.h"
#include "services/Services.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/navigation/SceneUtilities.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/widgets/Countdown.h"

namespace {
Registered<EventFeatureController> registered;
}

void EventFeatureController::Bind(Binder& bind) {
  bind("liveView", liveView)("nextEventView", nextEventView)("eventRewardView", eventRewardView);
  bind("banner", banner)("titleLabel", titleLabel)("scoreLabel", scoreLabel)("timeLabel", timeLabel);
  bind("nextEventTitleLabel", nextEventTitleLabel)("nextEventStartLabel", nextEventStartLabel);
  bind("nextEventHint", nextEventHint);
  bind("pages", pages)("selectDeckButton", selectDeckButton);
  bind.Action("SelectDeckButtonPressed", &EventFeatureController::SelectDeckButtonPressed);
}

void EventFeatureController::Awake() {
  timeLabel->over.Add(this, [this] { selectDeckButton->SetInteractable(false); });
  nextEventStartLabel->over.Add(this, [this] { nextEventHint->Show("Coming soon"); });
  for (const auto& countdown : {timeLabel, nextEventStartLabel})
    countdown->askNext.Add(this, [this] { object().GetInParent<EventsController>()->ReloadData(); });
}

void EventFeatureController::Initialise(const LeagueStatusDetail& event) {
  eventDetails = event;
  SetupView();
}

void EventFeatureController::SetupView() {
  const auto& reward = eventDetails.unclaimedReward;
  const bool isLive = eventDetails.rules && !reward;
  eventRewardView->object().SetActive(reward.has_value());
  liveView->SetActive(isLive);
  nextEventView->SetActive(!isLive && !reward);
  timeLabel->Stop();
  nextEventStartLabel->Stop();
  if (reward) {
    AnalyticsManager::SendGenericAnalyticsEvent(
        "event_rank_up", {{"rank_name", reward->tierName}, {"rank_number", reward->tier}});
    return eventRewardView->Initialise(eventDetails);
  }
  if (!isLive) {
    nextEventTitleLabel->SetText(eventDetails.title);
    nextEventHint->Show("starts in");
    return nextEventStartLabel->To(eventDetails.startDate);
  }
  using Page = GameModeCell::Page;
  titleLabel->SetText(eventDetails.attributes.title);
  scoreLabel->SetText(Localised::Of("[NUMBER] points", Numbers::Grouped(eventDetails.currentScore)));
  ImageManager::LoadImageForKey(eventDetails.attributes.Asset("bg"), banner);
  timeLabel->To(eventDetails.endDate);
  selectDeckButton->SetInteractable(true);  // though this device's clock says that it is over
  std::vector<Page> kinds{Page::Rounds, Page::Collections, Page::Power};
  if (eventDetails.rules->featuredCollectionsV3.empty()) std::erase(kinds, Page::Collections);
  pages->Show(kinds, eventDetails);
  ShowInfoOnce();
}

void EventFeatureController::ShowInfoOnce() const {
  const std::string shown = "event_popup_" + eventDetails.title;
  Preferences& preferences = Services::Current().preferences;
  const bool isSeen = SceneUtilities::IsOnTop(object());  // else decks lie over it
  if (eventDetails.rules->abilityPlaintextV2.empty() || preferences.Has(shown) || !isSeen) return;
  preferences.SetInt(shown, 1);
  CanvasOverlay::Instance()->Open<EventInfoPoup>("Events/EventInfoPoup").eventDetails = eventDetails;
}

void EventFeatureController::SelectDeckButtonPressed() {
  DeckChoice::Open(GameStaticData::GameType::EVENT, *eventDetails.rules);
}
