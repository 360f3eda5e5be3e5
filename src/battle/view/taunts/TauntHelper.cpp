#include "battle/view/taunts/TauntHelper.h"

#include "account/Customer.h"
#include "app/AppStaticData.h"
#include "engine/core/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "matches/TQTauntToShow.h"
#include "services/Services.h"
#include "social/friends/FriendRequests.h"

bool TauntHelper::IsHeard(const std::string& opponentCustId) {
  return !AppStaticData::Get().disabledTaunts &&
         !Customer::Instance()->Get<BlockedUsers>().Holds(opponentCustId);
}

void TauntHelper::SendPostGameTaunt(const TQNonCon& taunt, const std::string& opponentCustId) {
  MatchRooms& rooms = *Services::Current().rooms;
  const bool isThere =
      rooms.Room() && std::ranges::any_of(rooms.Room()->players, [&](const RoomPlayer& player) {
        return player.userId == opponentCustId && !player.isInactive;
      });
  isThere ? void(rooms.SetProperties({{postGameTaunt, taunt.key}}))
          : SendTauntViaFirebase(taunt, opponentCustId);
}

void TauntHelper::SendTauntViaFirebase(const TQNonCon& taunt, const std::string& opponentCustId) {
  const Customer* me = Customer::Instance();
  if (!me || opponentCustId.empty()) return;
  const DataReference place =
      Services::Current().database.Reference("friend_challenges").Child(opponentCustId).Push();
  Json record = ToJson(TQTauntToShow{.id = place.Key(),
                                     .nickname = me->nickname(),
                                     .custId = me->custId,
                                     .tauntID = taunt.key,
                                     .type = taunt.tauntType});
  record["timestamp"] = ServerTimestamp();
  place.Set(std::move(record), [](bool) { LogInfo("taunt sent"); });
}

void TauntHelper::DisableTauntsButton(Button& button) {
  constexpr double coolDown = 15;
  Object& sign = *button.object().Child("tauntSign");
  const bool isShown = sign.ActiveSelf();
  sign.SetActive(false);
  button.SetInteractable(false);
  auto* ring = button.object().Child("avatarCircle")->Get<Image>();
  ring->fillAmount = 0;
  TweenTo(ring, Property::Fill, 1, coolDown).Ease(Easing::Linear).OnComplete([&button, &sign, isShown] {
    button.SetInteractable(true);
    sign.SetActive(isShown);
  });
}
