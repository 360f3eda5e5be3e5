#pragma once
#include <cstddef>
#include <cstdint>

// Fills up with what somebody takes, and empties by itself.
struct Limit {
  const char* what;  // tells it from the others of the same player or address
  double most;
  double back;  // a second
};

// What there isn't for all without end, and how much of it one may take. docs/shared-operator.md explains it
// to whoever runs an operator, in the same order.
namespace limits {

constexpr double minute = 60, hour = 60 * minute, day = 24 * hour;

// --- Connections ---
constexpr size_t connections = 20'000;
constexpr size_t connectionsAtOne = 2'000;  // a school's, or a whole town's phones
constexpr size_t linesOfOne = 10;           // a game has two, and may have left some behind
constexpr size_t linesKept = 4;             // of them, while there are too many connections
constexpr size_t listenersOfOne = 200;      // over all of them: all wait while each is told of a change
constexpr size_t listenersOfStranger = 20;  // over one line, before signing in

// --- Requests, in bytes ---
constexpr uint32_t longestHead = 4 << 10;  // ten times what the game needs: all wait while one is read
constexpr ptrdiff_t mostFields = 50;
constexpr uint64_t longestOfStranger = 8 << 10;  // or their neighbours would wait for it
constexpr uint64_t longestBody = 1 << 20;
constexpr size_t bytesAtOne = 300 << 20;  // on their way from and to one address

// --- Signing in ---
constexpr Limit newPlayers{"new", 200, 0.1};                  // at one address
constexpr Limit signIns{"sign-ins", 60, 0.1};                 // to one account
constexpr Limit guessesHere{"guesses here", 10, 1 / minute};  // at one account's password, from one address
constexpr Limit guesses{"guesses", 100, 1};                   // the same, from everywhere
constexpr Limit guessesAtOne{"guesses at one", 200, 0.1};     // from one address, at accounts not known there
constexpr Limit isKnownHere{"known here", 1, 1 / (7 * day)};
constexpr int mailsAnHour = 5;  // of a kind, to one person

// --- Time, in seconds: an evening of play takes a tenth of one ---
constexpr Limit timeOfOne{"time", 0.25, 0.05};
constexpr Limit timeAtOne{"time", 0.5, 0.1};
constexpr size_t waitingOfOne = 20;  // requests; games bring what is too much again

// --- Writing, in bytes: live matches without a pause write a quarter of what comes back ---
constexpr Limit writingOfOne{"writing", 2e6, 3000};
constexpr Limit writingAtOne{"writing", 1e8, 50'000};
constexpr Limit littleWritingAtOne{"writing", 1e9, 50'000};  // the same, for whoever has written little
constexpr double little = 2e5;
constexpr int64_t belongingsOfOne = 1 << 20, postsOfOne = 64 << 10, diagnosticsOfOne = 16 << 20;  // kept

// --- What reaches another player: newcomers, who may be an army, share one, and all others one ---
constexpr Limit friendRequests{"friend requests", 60, 1 / hour};
constexpr Limit friendRequestsOfOne{"friend requests of one", 5, 1 / minute};  // taken back and sent again
constexpr int mostFriends = 1000;                                              // whom one player follows
constexpr Limit messagesFromFriend{"messages", 10, 0.2};
constexpr Limit messagesFromOthers{"messages from others", 5, 1 / minute};
constexpr Limit profileChanges{"profile changes", 60, 1};  // of one player: all who look at them hear of each
constexpr Limit newNames{"new names", 10, 1 / minute};     // and whoever reads the trading board, of these
constexpr Limit roomsListed{"rooms", 5, 0.2};              // of one player: the whole lobby hears of each
constexpr Limit saidAfterMatch{"after match", 64e3, 8e3};  // in bytes, to whoever still reads the result
constexpr int mostWaiting = 50, mostFromOthers = 20, mostFromNewcomers = 10, mostFromOne = 3;
constexpr int mostPostsOfOne = 10, mostPostsOfNewcomers = 300, mostPostsOfOthers = 2000;

// --- Keeping another one waiting before a match, in milliseconds ---
constexpr int64_t silence = 13'000;
constexpr int64_t silenceInLeague = 20'000;    // where whoever was invited chooses a deck first
constexpr int64_t absence = 10'000;            // without a line
constexpr int64_t pauseAfterSilence = 10'000;  // in which others meet
constexpr int vainMeetings = 2;
constexpr int64_t keptApart = 300'000;

}  // namespace limits
