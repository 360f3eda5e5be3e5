#pragma once

// How long the moments on the table last, in seconds. The pauses between a match's steps are battle/engine's.
namespace BattlePace {

// Cards on their way.
constexpr double toHand = 0.5;
constexpr double toTable = 0.3;
constexpr double toDeck = 0.5;
constexpr double settle = 0.2;  // let go by the player
constexpr double preview = 0.25;

// A turn resolves.
constexpr double reveal = 0.5;        // a card turns over ...
constexpr double afterReveal = 0.35;  // ... and is read
constexpr double ability = 0.8;       // it shows that it acts, before it does
constexpr double numberAfterRing = 0.3;
constexpr double arenaAbilities = 1.2;
constexpr double combo = 1.2;
constexpr double countNumber = 0.5;
constexpr double impact = 0.4;  // of a turn's score, before the shield moves

// Rounds.
constexpr double changeScenery = 0.8;
constexpr double bannerFlight = 0.35;
constexpr double roundIntro = 1.6;
constexpr double signDrops = 0.8;  // of a featured collection, onto the banner
constexpr double shieldIn = 0.4;
constexpr double shieldStays = 1.1;
constexpr double shieldOut = 0.3;

}  // namespace BattlePace
