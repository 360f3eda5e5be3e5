#pragma once
#include "engine/draw/Color.h"
#include "engine/ui/CellPool.h"
#include "social/alerts/RWAlert.h"

class AlertsController;
class AvatarHelper;
class Text;

// One alert, with the buttons that answer it. Its layout gives the sign, the colours and the words of its
// type; a read one has lost the colours.
class AlertsCell : public CellView {
 public:
  static const char* LayoutFor(int type);
  void SetData(AlertsController& list, const RWAlert& shown);
  void Bind(Binder& bind) override;

 private:
  Ref<AlertsController> controller;
  RWAlert alert;
  Ref<AvatarHelper> avatar;
  Ref<Text> nicknameLabel, descriptionLabel, timeLabel;
  Ref<Object> newColours, newSign, viewTradeButton, acceptButton, declineButton, clearButton;
  Color newInk;
  Timer ageing;

  void ShowAge();
  void AcceptButtonPressed();
  void DeclineButtonPressed();
  void ViewTradeButtonPressed();
  void ClearButtonPressed();
};
