#pragma once
#include "cards/model/TQNonCon.h"

class Button;

// What the battle and the end screen share of taunts. Both have a TauntsPopupController to choose from, and a
// TauntBubble for each player.
struct TauntHelper {
  static constexpr const char* postGameTaunt = "postGameTaunt";  // of the player's properties in the room

  // Whoever is blocked, or muted with all others, says nothing.
  static bool IsHeard(const std::string& opponentCustId);
  // To the opponent of a finished match: over the picture there, too, while that player looks at the result.
  static void SendPostGameTaunt(const TQNonCon& taunt, const std::string& opponentCustId);
  // To one who has left: a banner comes up wherever that player is.
  static void SendTauntViaFirebase(const TQNonCon& taunt, const std::string& opponentCustId);
  // For a while after a taunt. The button's part "avatarCircle" fills up until it can be pressed again.
  static void DisableTauntsButton(Button& button);
};
