#pragma once
#include <deque>
#include <string>

#include "app/RequestOverlay.h"
#include "engine/core/Singleton.h"
#include "engine/ui/Templates.h"

class ErrorView;
class Popup;
class Text;

// What lies over every screen and stays when the screen changes: popups, the loading view, errors, and the
// banners that slide in one at a time, those of quests together.
//
//   auto& popup = CanvasOverlay::Instance()->Open<BuyPopup>("Prefabs/BuyPopup");
//   CanvasOverlay::Instance()->Notify<TaskNotification>("Notifications/TaskNotification").updatedTask = task;
class CanvasOverlay : public Singleton<CanvasOverlay>, public RequestOverlay {
 public:
  // --- Popups ---
  template <class T>
  T& Open(const std::string& path) {
    T& made = Templates::Create<T>(path, *popups);
    Settle(made.object());
    return made;
  }
  // Takes over a view made elsewhere; as a notification it waits for its turn.
  void InsertViewOntoCanvas(Object& view, bool isNotification = false);
  static void ShowErrorMessage(const std::string& message);
  void ShowTradeSummaryView(const std::string& listingID);  // in place of one already there
  void RemoveTradeSummaryView();
  // Takes away what was open for a player who has signed out. An error stays: it may tell why.
  void ForgetPlayer();

  // --- Loading, shown by holding a LoadingView ---
  bool LoadingViewActive() const { return loadingView->ActiveSelf(); }

  // --- Banners ---
  template <class T>
  T& Notify(const std::string& path) {
    T& made = Templates::Create<T>(path, *waitingBanners);
    InsertViewOntoCanvas(made.object(), true);
    return made;
  }
  static bool IsScreenInSight();  // neither the one before it nor a banner lies over it
  void InsertTaskNotificationOntoCanvas(Object& view) { InsertViewOntoCanvas(view, true); }

  // --- Invitations to league games ---
  bool CanShowLeagueNotifications() const { return blocks == 0; }
  void IncreaseNotificationBlockCount();
  void DecreaseNotificationBlockCount() { blocks = std::max(0, blocks - 1); }
  void ResetNotificationBlockCount() { blocks = 0; }
  void ClearLeagueNotification();
  void ClearAllNotifications() { ClearLeagueNotification(); }

  // --- For the request layer ---
  void ShowErrorView(const std::string& text) override { ShowErrorMessage(text); }
  void ShowWaitingView(const std::string& text) override;
  void HideWaitingView() override;

  // Banners wait for as long as this is shown, since it lies where they come.
  void KeepTopFree(Object& view);

  void Awake() override;
  void Update() override;
  void OnDestroy() override;

 private:
  friend class LoadingView;
  void CountLoadingViews(int change);

  Ref<Object> popups, loadingView, leagueNotifications, banners, waitingBanners, waitingView, tradeSummary;
  Ref<Text> waitingLabel;
  std::deque<Ref<Object>> queue;
  int loading = 0;  // how many wait
  Ref<Object> atTheTop;
  int blocks = 0;  // screens on which no league game may interrupt the player

  static void Settle(Object& view);
  bool HasRoomFor(const Object& banner) const;

  struct WaitingPopup {
    Ref<Popup> popup;
    std::string scene;  // that it lies over
  };
  std::vector<WaitingPopup> waitingPopups;  // from below, for the player to come back
  void LeavePopupsBehind(const SceneLoad& load);
  void ShowPopupsAgain(const std::string& scene);
};
