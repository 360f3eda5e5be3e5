#pragma once
#include "cards/model/TQNonCon.h"

class Button;

// What the battle and the end screen share of taunts. Both have a TauntsPopupController to choose from, and a
// TauntBubble for each player.
struct TauntHelper {
  // To the opponent of a finished match, who may have left it: a banner comes up wherever that player is.
  static void SendTauntViaFirebase(const TQNonCon& taunt, const std::string& opponentCustId);
  // For a while after a taunt. The button's part "avatarCircle" fills up until it can be pressed again.
  static void DisableTauntsButton(Button& button);
};
