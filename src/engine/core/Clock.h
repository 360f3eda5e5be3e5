#pragma once
#include <cstdint>

// The game's time. Only this class reads a real clock; a test or a headless run moves it by hand.
class Clock {
 public:
  double time = 0;    // seconds of game time since the start
  double delta = 0;   // seconds of game time since the frame before
  int64_t frame = 0;  // number of the current frame
  double scale = 1;   // game seconds for each real second

  void Advance(double seconds);

  // Since 1970: in milliseconds, and in seconds.
  int64_t UtcNow() const;
  int64_t UtcSeconds() const { return UtcNow() / 1000; }
  int64_t LocalNow() const { return UtcNow() + LocalOffset() * 1000; }
  // Seconds by which the player's wall clock is ahead of UTC.
  int LocalOffset() const;

  // From now on UTC moves only with Advance, starting at the given moment.
  void DriveByHand(int64_t utcMilliseconds, int localOffsetSeconds = 0);
  bool DrivenByHand() const { return byHand; }

  // Seconds of real time, for measuring how long something took. They go on while the device sleeps.
  static double RealSeconds();

 private:
  bool byHand = false;
  double handUtc = 0;
  int handOffset = 0;
};
