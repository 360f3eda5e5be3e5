#include "matches/challenges/FriendChallengeRecievedPopup.h"

#include "account/CustomerManager.h"
#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "cards/decks/DeckFirebaseManager.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "matches/MatchmakingManager.h"
#include "matches/challenges/FriendChallengeManager.h"
#include "matches/challenges/FriendChallengePopup.h"
#include "matches/challenges/NoDecksPopup.h"
#include "services/Services.h"
#include "ui/audio/Sounds.h"
#include "ui/overlay/LoadingView.h"

namespace {
Registered<FriendChallengeRecievedPopup> registered;
constexpr double transitionTime = 0.25;
}  // namespace

void FriendChallengeRecievedPopup::Bind(Binder& bind) {
  bind("avatar", avatarHelper)("titleLabel", titleLabel)("usernameLabel", usernameLabel);
  bind("timerLabel", timerLabel)("challengeView", challengeView)("answerButtons", answerButtons);
  bind("loadingSpinner", loadingSpinner);
  bind.Action("AcceptButtonPressed", &FriendChallengeRecievedPopup::AcceptButtonPressed);
  bind.Action("DeclineButtonPressed", &FriendChallengeRecievedPopup::DeclineButtonPressed);
  bind.Action("RulesButtonPressed", &FriendChallengeRecievedPopup::RulesButtonPressed);
}

void FriendChallengeRecievedPopup::Open(const TQFriendChallenge& challenge) {
  FriendChallengeManager::Instance()->receivedInvite = true;
  CanvasOverlay::Instance()
      ->Open<FriendChallengeRecievedPopup>("Game/FriendChallengeRecievedPopup")
      .challengeRequest = challenge;
}

void FriendChallengeRecievedPopup::Opened() {
  Sounds::Play("Notification");
  CanvasOverlay::Instance()->KeepTopFree(object());
  avatarHelper->LoadAvatarForUser(challengeRequest.custId);
  titleLabel->SetText(Localised::Of(challengeRequest.Title()));
  usernameLabel->SetText(challengeRequest.nickname);
  FriendChallengeManager::NodeOf(challengeRequest.opponentCustId)
      .Child(challengeRequest.id)
      .On(DataEvent::Value, this, [this](const DataSnapshot& invitation) {
        // Taken back. It also goes when the friend has seen the player come.
        if (!invitation.Exists() && invitation.error.empty() && !joining) Close();
      });
  challengeView->rect.SetAnchoredPosition({0, challengeView->rect.Height()});
  TweenTo(*challengeView, Property::AnchoredY, 0, transitionTime).Ease(Easing::OutQuad);
  CustomerManager::Instance()->presenceChanged.Add(this, [this](OnlineStatus status) {
    if (status == OnlineStatus::Offline) Close();  // signed out
  });
  timer = StartRoutine(DeclineBattleRequestTimer());
}

// It stands still while the player reads the rules, or waits for what was asked for before, for a minute at
// most.
Routine FriendChallengeRecievedPopup::DeclineBattleRequestTimer() {
  co_await Seconds(transitionTime);
  int still = 60;
  for (int seconds = 14; seconds >= 0;) {
    timerLabel->SetText(std::to_string(seconds));
    co_await Seconds(1);
    const bool reads = rulesSlideViewController && rulesSlideViewController->IsOpen();
    if ((reads || CanvasOverlay::Instance()->LoadingViewActive()) && --still > 0) continue;
    if (reads) {
      rulesSlideViewController->CloseButtonPressed();
    } else {
      --seconds;
    }
  }
  co_await TweenTo(*challengeView, Property::AnchoredY, challengeView->rect.Height(), transitionTime);
  DeclineButtonPressed();
}

void FriendChallengeRecievedPopup::BackPressed() {
  if (answerButtons->ActiveSelf()) DeclineButtonPressed();
}

// Closing tells the challenger.
void FriendChallengeRecievedPopup::DeclineButtonPressed() { Close(); }

void FriendChallengeRecievedPopup::RulesButtonPressed() {
  rulesSlideViewController = CustomRulesSlideViewController::View(challengeRequest.customRules);
}

void FriendChallengeRecievedPopup::AcceptButtonPressed() {
  answerButtons->SetActive(false);
  loadingSpinner->SetActive(true);
  timer.Stop();
  StartRoutine(Accept());
}

Routine FriendChallengeRecievedPopup::Accept() {
  const LoadingView loading;
  const Answer<LoadedDecks> decks;
  DeckFirebaseManager::FetchFirebaseDecks(decks);
  co_await loading.For(decks);
  if (!decks.Ready() || decks.Value().failed) {
    CanvasOverlay::ShowErrorMessage(Localised::Of("Error joining the game."));
    co_return Close();
  }
  if (std::ranges::none_of(decks.Value().decks, &RWDeck::DeckIsComplete)) {
    NoDecksPopup::Open();
    co_return Close();
  }
  // Nobody can wait for another friend meanwhile.
  const Ref<FriendChallengePopup> own = FriendChallengeManager::Instance()->friendChallengePopup;
  if (own) own->CancelRequestButtonPressed();
  co_await Until([own] { return !own; });
  joining = true;
  const Answer<std::string> problem =
      MatchmakingManager::Instance()->JoinFriendRoom(challengeRequest.id, challengeRequest.customRules);
  co_await loading.For(problem);
  joined = problem.Ready() && problem.Value().empty();
  if (joined) {
    MatchmakingManager::Instance()->GoToDecks();
  } else if (problem.Ready()) {
    CanvasOverlay::ShowErrorMessage(problem.Value());
  }
  Close();
}

void FriendChallengeRecievedPopup::Hidden() {
  if (rulesSlideViewController) rulesSlideViewController->CloseButtonPressed();
  FriendChallengeManager* manager = FriendChallengeManager::Instance();
  if (!manager || world().HasQuit()) return;
  manager->receivedInvite = false;
  if (joined) return;
  manager->RemoveChallengeAlert(challengeRequest);
  const MatchRoom* room = Services::Current().rooms->Room();
  const bool meetsAnother = room && room->players.size() > 1;  // who was faster
  if (joining) {
    MatchmakingManager::Instance()->AbandonGame();
  } else if (AppStaticData::Get().appLoaded && !meetsAnother) {
    CustomerManager::Instance()->SetOnlineStatus(OnlineStatus::Online);
  }
}
