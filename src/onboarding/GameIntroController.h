#pragma once
#include "engine/core/Object.h"

// The road of a new player: the intro, scripted games in the scenes "OnboardingGame1" to "OnboardingGame5",
// the choice of a starter pack before the last one, and home. How far somebody has come stands in the
// player's preferences, so it goes on there after a restart and on another device.
//
// It is also the intro's own screen, which leads to the first game.
class GameIntroController : public Component {
 public:
  // Whether the player is still on that road. Old accounts never were.
  static bool IsDue();
  // Wherever the road leads from here; home when it has ended. For whoever has finished a part of it.
  static void LoadNextScene();
  // The game that is due, with its hand-over record in GameStaticData. The last one is played with the
  // player's deck.
  static void SetupNextGame();
  // For the scripted games, as soon as one is won: it doesn't come again. Loads nothing.
  static void GameWon(int game);
  // The reveal of the starter pack has been seen.
  static void StarterPackSeen();
  // Whether the last game is over, too. It counts as the player's first match.
  static bool IsTaught();
  // For whatever leads to matches: true, and the game that is due begins, while the player has played none.
  static bool TeachesFirst();

  static void LoadTutorial();  // from the intro to the first game
  void Bind(Binder& bind) override;
};
