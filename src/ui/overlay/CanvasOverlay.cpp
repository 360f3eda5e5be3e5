#include "ui/overlay/CanvasOverlay.h"

#include "app/Backend.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/SceneChange.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Text.h"
#include "ui/overlay/ErrorView.h"
#include "ui/overlay/LeagueRoomNotification.h"
#include "ui/overlay/ListingView.h"
#include "ui/overlay/NotificationController.h"
#include "ui/popups/BasicPopupController.h"

namespace {
bool ComesWithOthers(const Object& view) {
  const auto* banner = view.Get<NotificationController>();
  return banner && banner->comesWithOthers;
}
}  // namespace

void CanvasOverlay::Awake() {
  object().rect.Stretch();
  Templates::Create("Overlay", object());
  Binder bind(*this);
  bind("popups", popups)("loadingView", loadingView)("leagueNotifications", leagueNotifications);
  bind("banners", banners)("waitingBanners", waitingBanners);
  bind("waitingView", waitingView)("waitingLabel", waitingLabel);
  if (!Backend::Current().overlay) Backend::Current().overlay = this;
  world().scenes.opening.Add(this, &CanvasOverlay::LeavePopupsBehind);
  world().scenes.activeChanged.Add(
      this, [this](const std::string&, const std::string& to) { ShowPopupsAgain(to); });
}

void CanvasOverlay::OnDestroy() {
  if (Backend::Current().overlay == this) Backend::Current().overlay = nullptr;
  Singleton::OnDestroy();
}

// --- Popups ---

// Over all of the screen.
void CanvasOverlay::Settle(Object& view) {
  view.rect.SetScale(1);
  view.rect.Stretch();
}

void CanvasOverlay::InsertViewOntoCanvas(Object& view, bool isNotification) {
  if (view.Get<LeagueRoomNotification>()) {
    view.SetParent(*leagueNotifications, false);
    Settle(view);
  } else if (isNotification) {
    view.SetParent(*waitingBanners, false);
    queue.push_back(view);
  } else {
    view.SetParent(*popups, false);
    view.SetAsLastSibling();
    Settle(view);
  }
}

// Whatever leads to another screen, and what lies below it, stays with the one before.
void CanvasOverlay::LeavePopupsBehind(const SceneLoad& load) {
  std::vector<Ref<Object>> open;
  for (const auto& view : popups->Children()) open.insert(open.begin(), Ref<Object>(*view));
  for (const Ref<Object>& view : open) {
    if (!view || !view->ActiveSelf() || view == loadingView || view->ShownSince() >= load.askedAt) continue;
    if (const auto* handler = view->Get<BackHandler>(); handler && handler->outlivesScreen) continue;
    auto* popup = view->Get<Popup>();
    if (!popup) {
      view->Destroy();
    } else if (popup->comesBack && popup->IsOpen() && load.mode == SceneMode::Add) {
      waitingPopups.insert(waitingPopups.begin(), {*popup, world().scenes.Active()});
      view->SetActive(false);
    } else {
      popup->LeaveBehind();
    }
  }
  if (load.mode == SceneMode::Add) return;
  for (const WaitingPopup& one : std::exchange(waitingPopups, {}))
    if (one.popup) one.popup->LeaveBehind();
}

void CanvasOverlay::ShowPopupsAgain(const std::string& scene) {
  for (const WaitingPopup& one : waitingPopups)
    if (one.popup && one.scene == scene) one.popup->object().SetActive(true);
  std::erase_if(waitingPopups, [&](const WaitingPopup& one) { return one.scene == scene; });
}

// Said once, however many ask.
void CanvasOverlay::ShowErrorMessage(const std::string& message) {
  CanvasOverlay* overlay = Instance();
  if (!overlay) return;
  const auto open = overlay->popups->GetAllInChildren<ErrorView>(false);
  if (std::ranges::none_of(open, [&](auto* error) { return error->IsOpen() && error->Message() == message; }))
    overlay->Open<ErrorView>("ErrorView").SetMessage(message);
}

void CanvasOverlay::ShowTradeSummaryView(const std::string& listingID) {
  RemoveTradeSummaryView();
  auto& summary = Open<ListingView>("Trades/TradeSummaryView");
  tradeSummary = summary.object();
  summary.ShowOnOverlay(listingID);
}

void CanvasOverlay::RemoveTradeSummaryView() {
  if (!tradeSummary) return;
  tradeSummary->SetActive(false);
  tradeSummary->Destroy();
  tradeSummary = nullptr;
}

// At once: there may be another frame before they are gone, and nobody whom they could ask for.
void CanvasOverlay::ForgetPlayer() {
  std::vector<Ref<Object>> open;
  for (const auto& layer : {popups, leagueNotifications, banners, waitingBanners})
    for (const auto& view : layer->Children())
      if (view.get() != loadingView.Get() && !view->Get<ErrorView>()) open.emplace_back(*view);
  for (const Ref<Object>& view : open) {
    view->SetActive(false);
    view->Destroy();
  }
}

// --- Loading ---

void CanvasOverlay::CountLoadingViews(int change) {
  loading += change;
  if (!loadingView) return;
  if (change > 0) loadingView->SetAsLastSibling();  // over the popup that waits; an error still comes on top
  loadingView->SetActive(loading > 0);
}

void CanvasOverlay::ShowWaitingView(const std::string& text) {
  waitingLabel->SetText(text);
  waitingView->SetActive(true);
  constexpr double moment = 1;  // the screen doesn't move for less
  After(moment, [this] {
    if (waitingView->ActiveSelf()) world().Get<Screen>().KeepStripFree(waitingView->rect.Height());
  });
}

void CanvasOverlay::HideWaitingView() {
  waitingView->SetActive(false);
  world().Get<Screen>().KeepStripFree(0);
}

// --- Banners ---

bool CanvasOverlay::IsScreenInSight() {
  World& world = World::Current();
  return !world.Get<SceneChange>().Covers() && !world.Find<NotificationController>(true);
}

bool CanvasOverlay::HasRoomFor(const Object& banner) const {
  constexpr size_t mostTogether = 3;
  const auto& shown = banners->Children();
  return shown.empty() || (shown.size() < mostTogether && ComesWithOthers(banner) &&
                           std::ranges::all_of(shown, [](const auto& one) { return ComesWithOthers(*one); }));
}

// Those that are there already come once more afterwards.
void CanvasOverlay::KeepTopFree(Object& view) {
  atTheTop = view;
  while (banners->ChildCount() > 0) {
    Object& shown = *banners->Children().back();
    shown.SetParent(*waitingBanners, false);
    queue.emplace_front(shown);
  }
}

void CanvasOverlay::Update() {
  // The screen of packs counts up there what they bring.
  const bool isTaken = loading > 0 || leagueNotifications->ChildCount() > 0 ||
                       world().scenes.Active() == "OpenPack" || (atTheTop && atTheTop->ActiveSelf());
  while (!isTaken && !queue.empty()) {
    const Ref<Object> next = queue.front();
    if (next && !HasRoomFor(*next)) return;
    queue.pop_front();
    if (next) next->SetParent(*banners, false);  // else it was given up while it waited
  }
}

void CanvasOverlay::IncreaseNotificationBlockCount() {
  if (blocks++ > 0) return;
  if (Object* shown = world().FindTagged(LeagueRoomNotification::tag)) shown->Destroy();
}

void CanvasOverlay::ClearLeagueNotification() {
  for (auto* notification : leagueNotifications->GetAllInChildren<LeagueRoomNotification>())
    notification->CloseNotification();
}
