#include "matches/RoomCallbacksListener.h"

#include "battle/engine/records/GameStaticData.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "services/Services.h"
#include "ui/navigation/GenericNavBarController.h"
#include "ui/navigation/SceneUtilities.h"

namespace {
Registered<RoomCallbacksListener> registered;
}

void RoomCallbacksListener::Bind(Binder& bind) { bind("navBar", navBarController); }

void RoomCallbacksListener::OnEnable() {
  Services::Current().rooms->playerLeft.Add(this, [this](const RoomPlayer& player) {
    if (player.isInactive) return;  // may come back
    ClearRoom();
    SceneUtilities::LoadHomeScreen();
  });
}

void RoomCallbacksListener::OnDisable() { Services::Current().rooms->playerLeft.RemoveOwner(this); }

// The lobby stays within reach after an invitation to a league match.
void RoomCallbacksListener::ClearRoom() {
  MatchRooms& rooms = *Services::Current().rooms;
  rooms.LeaveRoom();
  const auto& config = GameStaticData::gameConfig;
  if (!config || !config->acceptedGameNotification) rooms.Disconnect();
}

void RoomCallbacksListener::GoBack() {
  ClearRoom();
  navBarController->BackButtonPressed();
}
