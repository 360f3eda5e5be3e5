#include "trading/summary/TradeSummaryView.h"

#include "account/AccountRequests.h"
#include "account/CreateAccountPopup.h"
#include "account/Currency.h"
#include "account/CustomerManager.h"
#include "app/AppStaticData.h"
#include "app/Backend.h"
#include "app/Localised.h"
#include "app/Numbers.h"
#include "app/RemoteConfigVariablesManager.h"
#include "app/ShownName.h"
#include "cards/db/DatabaseUpdater.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "onboarding/tutorials/OnboardingTutorialPopup.h"
#include "progression/levels/XPLevelRanksHelper.h"
#include "services/Services.h"
#include "social/alerts/AlertsManager.h"
#include "social/avatars/AvatarHelper.h"
#include "social/sharing/ShareViewController.h"
#include "trading/TradeRequests.h"
#include "trading/UnlockTradingPopupController.h"
#include "trading/builder/TradeBuildingScene.h"
#include "trading/summary/ShareTradeController.h"
#include "trading/summary/TradeBalanceMeter.h"
#include "trading/summary/TradeSummaryCardCell.h"
#include "ui/navigation/GenericNavBarController.h"
#include "ui/navigation/HomeScreenSceneLoader.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<TradeSummaryView> registered;
constexpr const char* layout = "Trades/TradeSummaryView";
}  // namespace

// --- Opening ---

TradeSummaryView& TradeSummaryView::ShowOffer(const Offer& offer,
                                              const CardManager::OtherPlayersCards& theirs) {
  auto& summary = CanvasOverlay::Instance()->Open<TradeSummaryView>(layout);
  summary.offer = offer;
  summary.usersOwnedCardModels = theirs;
  return summary;
}

TradeSummaryView& TradeSummaryView::Show(const std::string& listingID) {
  auto& summary = CanvasOverlay::Instance()->Open<TradeSummaryView>(layout);
  summary.ShowOnOverlay(listingID);
  return summary;
}

void TradeSummaryView::ShowOnOverlay(const std::string& listingID) { StartRoutine(Load(listingID)); }

void TradeSummaryView::Bind(Binder& bind) {
  bind("navBar", navBar)("avatar", avatar)("usernameLabel", usernameLabel)("content", content);
  bind("countdownLabel", countdownLabel)("clock", clock)("balanceMeter", balanceMeter);
  bind("verdictLabel", verdictLabel)("descriptionLabel", descriptionLabel)("spinner", spinner);
  bind("getTitle", getTitle)("giveTitle", giveTitle)("getCards", getCards)("giveCards", giveCards)("zoomView",
                                                                                                   zoomView);
  bind("threeButtonRow", threeButtonRow)("twoButtonRow", twoButtonRow)("withdrawButton", withdrawRow);
  bind("unlockRow", unlockRow)("unlockLabel", unlockLabel)("createAccountButton", createAccountButton);
  bind("xpBar", xpBar)("xpFill", xpFill)("xpLabel", xpLabel);
  bind("costLabel", costLabels)("messageBubble", messageBubble)("messageLabel", messageLabel);
  bind("speaker", speaker)("speakerLabel", speakerLabel);
  bind.Action("SendPressed", &TradeSummaryView::SendPressed);
  bind.Action("AcceptPressed", &TradeSummaryView::AcceptPressed);
  bind.Action("RejectPressed", &TradeSummaryView::RejectPressed);
  bind.Action("WithdrawPressed", &TradeSummaryView::WithdrawPressed);
  bind.Action("CounterTrade", &TradeSummaryView::CounterTrade);
  bind.Action("UnlockPressed", [](Object&) {
    UnlockTradingPopupController::Open([] { HomeScreenSceneLoader::LoadHomeScreen(); });
  });
  bind.Action("CreateAccountPressed",
              [](Object&) { CreateAccountPopup::Open({}, "REGISTER TO UNLOCK TRADING!"); });
  bind.Action("SharePressed", &TradeSummaryView::SharePressed);
  bind.Action("MessagePressed", &TradeSummaryView::MessagePressed);
  bind.Action("GoBack", &TradeSummaryView::GoBack);
}

void TradeSummaryView::Start() {
  navBar->ShowCurrencyContainer(true);
  balanceMeter->weighed.Add(this, [this] {
    verdictLabel->SetText(balanceMeter->Verdict());
    descriptionLabel->SetText(balanceMeter->index ? balanceMeter->index->text : "");
  });
  Backend::Current().answeredLate.Add(this, [this](const std::string& path) {
    if (!path.starts_with("trades/listings/direct/") || !std::exchange(maybeSent, false)) return;
    sent();
    GoBack();
  });
  // Trading may be unlocked from here.
  CustomerManager::Instance()->CustomerUpdatedDelegate.Add(this, [this] {
    if (unlockRow->ActiveSelf()) SetupButtons();
  });
  Send<CurrencyRequest>(Currency::tradeTokens);  // a new day has brought some
  Send<TradeMessagesRequest>().Then(this,
                                    [this](const auto& request) { tradeMessagesList = request->answer; });
  if (!offer.other.custId.empty()) return SetupSummaryView();  // it is still to be sent
  Customer::Instance()->Get<AlertsManager>().alertsUpdated.Add(this, &TradeSummaryView::LookForAnswer);
  Customer::Instance()->possessionsChanged.Add(this, &TradeSummaryView::LookForAnswer);
}

Routine TradeSummaryView::Load(std::string listingID) {
  content->SetActive(false);
  spinner->SetActive(true);
  const Answer<bool> updated;
  DatabaseUpdater().FetchCardModels(updated, false);  // they may be offered a card of today
  const auto asked = Send<GetListingInfoRequest>(listingID);
  co_await updated;
  const auto request = co_await asked;
  spinner->SetActive(false);
  if (!request->succeeded) {
    GoBack();
    co_return;
  }
  vtListing = request->answer;
  offer = {.other = {.nickname = vtListing->IsMine() ? vtListing->recNickname : vtListing->nickname,
                     .custId = vtListing->OtherId()},
           .gets = vtListing->Gets(),
           .gives = vtListing->Gives()};
  usersOwnedCardModels.reset();
  SetupSummaryView();
  if (vtListing->completed) co_return;
  const auto theirs = co_await Send<GetOwnedCardsRequest>(offer.other.custId);
  if (!theirs->succeeded) co_return;
  usersOwnedCardModels = theirs->answer;
  SetCardsInSlots(offer.gets, *getCards);
  SetCardsInSlots(offer.gives, *giveCards);
}

// The other player may have answered, or taken the offer back; or this one did, on another device.
void TradeSummaryView::LookForAnswer() {
  if (!vtListing || acting.Running()) {  // the player may still think better of it
    looking = After(1, [this] { LookForAnswer(); });
    return;
  }
  if (vtListing->completed) return;
  Send<GetListingInfoRequest>(vtListing->listingId).Then(this, [this](const auto& request) {
    if (!request->answer.completed || vtListing->completed) return;
    acting.Running() ? LookForAnswer() : ShowOnOverlay(request->answer.listingId);
  });
}

// --- Showing ---

void TradeSummaryView::SetupSummaryView() {
  content->SetActive(true);
  usernameLabel->SetText(ShownName(offer.other.nickname));
  avatar->LoadAvatarForUser(offer.other.custId);
  SetCardsInSlots(offer.gets, *getCards);
  SetCardsInSlots(offer.gives, *giveCards);
  if (const auto& verdict = vtListing ? vtListing->tradeIndex : offer.verdict) {
    balanceMeter->Show(*verdict);
  } else {
    balanceMeter->GetTradeBalance(offer.gets, offer.gives);
  }
  SetupButtons();
  CountDown();
  if (!std::exchange(explained, true))  // not again when the other player answers
    OnboardingTutorialPopup::CheckToShow(OnboardingTutorialPopup::TUTORIAL::TRADING);
}

void TradeSummaryView::CountDown() {
  countdown = {};
  const RWListing* waiting = vtListing ? &*vtListing : offer.answered.get();
  if (!waiting) return countdownLabel->SetText(Localised::Of("[Name] will have 48 hours to res"));
  if (waiting->completed) return ShowOutcome();
  ShowTimeLeft(waiting->endTime);
  const int64_t over = waiting->endTime + RWListing::timeToEnd;
  if (over <= world().clock.UtcNow()) return;  // by a clock that is wrong
  countdown = Every(1, [this, endTime = waiting->endTime, over] {
    if (over > world().clock.UtcNow()) return ShowTimeLeft(endTime);
    countdown = {};
    if (vtListing) return ShowOnOverlay(vtListing->listingId);
    offer.answered = nullptr;  // this one is an offer of its own now
    CountDown();
  });
}

void TradeSummaryView::SetCardsInSlots(const TradeCards& cards, Object& row) {
  row.DestroyChildren();
  for (const int id : cards) {
    auto& cell = Templates::Create<TradeSummaryCardCell>("Trades/TradeCard", row);
    cell.zoomView = zoomView;
    const CardSummaryObject* theirs = usersOwnedCardModels ? usersOwnedCardModels->Find(id) : nullptr;
    cell.Show(DatabaseManager::GetCardModel(id), usersOwnedCardModels ? theirs ? theirs->c : 0 : -1);
  }
}

void TradeSummaryView::SetupButtons() {
  Customer* player = Customer::Instance();
  player->CheckProTraderStatus();
  for (const auto& label : costLabels) label->SetText(player->proTrader ? "0" : "1");
  const bool unlocked = player->HasUnlockedTrading(), open = !vtListing || !vtListing->completed;
  twoButtonRow->SetActive(unlocked && !vtListing);
  threeButtonRow->SetActive(unlocked && open && vtListing && !vtListing->IsMine());
  withdrawRow->SetActive(open && vtListing && vtListing->IsMine());
  unlockRow->SetActive(!unlocked && open && !withdrawRow->ActiveSelf());
  if (unlockRow->ActiveSelf()) ShowUnlocking();
}

void TradeSummaryView::ShowUnlocking() {
  const CustProfile& profile = Customer::Instance()->custProfile;
  const int level = AppStaticData::Get().tradeUnlockLevel();
  const bool reached = profile.level >= level;
  createAccountButton->SetActive(reached && CustomerManager::Instance()->IsGuest());
  xpBar->SetActive(!reached);
  const int64_t threshold = XPLevelRanksHelper::GetRWRankForLevel(level).xp_threshold;
  unlockLabel->SetText(UnlockTradingPopupController::NextStep());
  xpLabel->SetText(fmt::format("{}/{} XP", Numbers::Grouped(std::min(profile.xp, threshold)),
                               Numbers::Grouped(threshold)));
  const auto part = static_cast<float>(profile.xp) / static_cast<float>(std::max<int64_t>(threshold, 1));
  xpFill->rect.SetAnchors({0, 0}, {std::clamp(part, 0.04f, 1.0f), 1});
}

void TradeSummaryView::ShowTimeLeft(int64_t endTime) {
  const auto words = [](int64_t seconds) {
    const int64_t minutes = seconds / 60, hours = minutes / 60;
    return hours ? Localised::Of("Offer will expire in [NUMBER]h [NUMBER]m", hours, minutes % 60)
                 : Localised::Of("Offer will expire in [NUMBER]m [NUMBER]s", minutes, seconds % 60);
  };
  countdownLabel->SetText({std::max<int64_t>(endTime - world().clock.UtcNow(), 0) / 1000, words});
}

void TradeSummaryView::ShowOutcome() {
  countdownLabel->SetText(Localised::Of(vtListing->Outcome()));
  clock->SetActive(false);
  const bool said = vtListing->message && !vtListing->message->message.empty();
  messageBubble->SetActive(said);
  if (!said) return;
  messageLabel->SetText(vtListing->message->message);
  speakerLabel->SetText(ShownName(vtListing->recNickname));  // whoever answered
  speaker->LoadAvatarForUser(vtListing->recCustId);
  messageBubble->Get<Button>()->SetInteractable(!vtListing->message->link.empty());
}

// --- Leaving ---

void TradeSummaryView::SharePressed() {
  ShareViewController::Open<ShareTradeController>("Sharing/TradeShareView")
      .Show(offer.other, offer.gets, offer.gives, balanceMeter->index);
}

void TradeSummaryView::MessagePressed() {
  std::string link = vtListing && vtListing->message ? vtListing->message->link : "";
  if (link.empty()) link = RemoteConfigVariablesManager::GetStringVariable("communityAddress");
  if (!link.empty()) Services::Current().browser.Open(link);
}

void TradeSummaryView::GoBack() {
  object().SetActive(false);
  object().Destroy();
}

void TradeSummaryView::OnDestroy() {
  if (World::Exists() && zoomView) zoomView->SetActive(false);
}
