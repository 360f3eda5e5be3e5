#pragma once
#include <cstddef>
#include <cstdint>

// Fills up with what somebody takes, and empties by itself.
struct Limit {
  const char* what;  // tells it from the others of the same player or address
  double most;
  double back;  // a second
};

// What there isn't for all without end, and how much of it one may take. docs/sharing.md tells the same to
// whoever runs an operator, line by line.
namespace limits {

constexpr double minute = 60, hour = 60 * minute, day = 24 * hour;

// --- Connections ---
constexpr size_t connections = 20'000;
constexpr size_t connectionsAtOne = 2'000;  // address: a school's, or a whole town's phones
constexpr int linesOfOne = 10;              // player: a game has two, and may have left some behind

// --- Requests ---
constexpr uint32_t longestHead = 4 << 10;  // ten times what the game needs: all wait while one is read
constexpr ptrdiff_t mostFields = 50;       // of a head
constexpr uint64_t longestBody = 1 << 20;
constexpr uint64_t longestOfStranger = 64 << 10;

// --- Signing in ---
constexpr Limit newPlayers{"new", 200, 0.1};                  // at one address: a school may begin at once
constexpr Limit signIns{"sign-ins", 60, 0.1};                 // of one player
constexpr Limit guessesHere{"guesses here", 10, 1 / minute};  // at one account, from one address
constexpr Limit guesses{"guesses", 100, 1};                   // at one account, from everywhere
constexpr Limit guessesAtOne{"guesses at all", 200, 0.1};     // from one address, at those who are new there
constexpr Limit isKnownHere{"known", 1, 1 / (7 * day)};       // who has signed in from an address
constexpr int mailsAnHour = 5;                                // of a kind, to one address

// --- The operator's time, in seconds: an evening of play takes it a tenth of one ---
constexpr Limit timeOfOne{"time", 0.25, 0.05};  // player
constexpr Limit timeAtOne{"time", 0.5, 0.1};    // address

// --- What is written to the disk, in bytes: an evening of live matches writes a quarter of what comes back
// ---
constexpr Limit writingOfOne{"writing", 2e6, 3000};          // player
constexpr Limit writingAtOne{"writing", 1e8, 50'000};        // address
constexpr Limit littleWritingAtOne{"writing", 1e9, 50'000};  // the same, for those who have written little
constexpr double little = 2e5;

// --- What is kept, in bytes of a player ---
constexpr int64_t belongingsOfOne = 1 << 20, postsOfOne = 64 << 10, diagnosticsOfOne = 16 << 20;

// --- What reaches another player ---
// Newcomers, who may be an army, share one of these, and those who may trade another one.
constexpr Limit friendRequests{"friend requests", 60, 1 / hour};
constexpr Limit messagesFromFriend{"messages", 10, 0.2};
constexpr Limit messagesFromOthers{"messages from others", 5, 1 / minute};
constexpr int mostWaiting = 50, mostFromOthers = 20, mostFromNewcomers = 10, mostFromOne = 3;

// --- The trading board ---
constexpr int mostPostsOfOne = 10, mostPostsOfNewcomers = 300, mostPostsOfOthers = 2000;

// --- Looking for a match: how long one may keep another waiting, in milliseconds ---
constexpr int64_t silence = 5'000;           // until the deck shows
constexpr int64_t silenceInLeague = 20'000;  // where whoever was invited chooses one first
constexpr int64_t silenceBeforeStart = 10'000;
constexpr int vainMeetings = 2;  // then these two, or who is silent and all others, are kept apart
constexpr int64_t keptApart = 300'000;

}  // namespace limits
