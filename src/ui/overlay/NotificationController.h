#pragma once
#include <string>

#include "engine/ui/Pointer.h"
#include "ui/navigation/BackHandler.h"

class TarvoRawImage;
class Text;

// Base of the banners that slide in below the navigation bar, stay a moment and go. A tap or a swipe upwards
// sends one away early. Those of a feature bind their parts and fill in Opened().
class NotificationController : public BackHandler, public ClickHandler, public DragHandler {
 public:
  NotificationController() : BackHandler(Rank::Banner) {}

  // What became of something between the player and another one.
  static void ShowPlayer(const std::string& custId, const std::string& title, const std::string& name);

  float closeDelay = 2;          // seconds
  bool comesWithOthers = false;  // at the same time, one below the other

  void SetText(const std::string& text,
               bool isTopText);               // the title, or the line below; empty changes nothing
  void SetAvatar(const std::string& custId);  // of a player; empty hides it
  void Close();

  void BindBase(Binder& bind) final;
  void BackPressed() override { Close(); }
  void OnPointerClick(Pointer&) override { Close(); }
  void OnDrag(Pointer& pointer) override;

 protected:
  virtual void CleanUp() { object().Destroy(); }  // once it has slid out

 private:
  Ref<Text> titleLabel, subtitleLabel;
  Ref<Object> avatar;
  RoutineHandle stay;  // only while it is shown: one that waits for its turn has all its time left
  bool closing = false;
  float place = 0;
  void Appear() final;
  float FreePlace() const;
  void TakeTouches(bool takes);
  Routine Stay();
};
