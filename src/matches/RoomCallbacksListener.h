#pragma once
#include "engine/core/Component.h"

class GenericNavBarController;

// For a deck choice that two players make in a room of theirs: when the other one leaves, the match is off.
class RoomCallbacksListener : public Component {
 public:
  void GoBack();  // leaves the room, too
  void ClearRoom();

  void Bind(Binder& bind) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  Ref<GenericNavBarController> navBarController;
};
