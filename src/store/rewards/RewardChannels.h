#pragma once
#include "engine/core/Answer.h"
#include "engine/ui/TimedText.h"
#include "store/RewardRequests.h"

class Customer;

// The signed-in player's rewards by time: the wheel of the hour and the track of the days.
//
//   auto& rewards = Customer::Instance()->Get<RewardChannels>();
//   badge->Show(rewards.ReadyCount());
class RewardChannels : public Referable {
 public:
  explicit RewardChannels(const Customer& player) : player(player) {}

  std::optional<RewardChannel> hourly, daily;  // empty until they are loaded
  std::vector<int> levels;                     // reached, with a reward to claim
  Event<> updated;

  Answer<bool> Load();  // also after a claim
  void Take(const std::vector<RewardChannel>& channels);
  bool HourlyReady() const { return IsReady(hourly); }
  bool DailyReady() const { return IsReady(daily); }
  int SpinsReady() const;     // the hour's and the player's own
  int LevelsReady() const;    // whose rewards wait
  int ReadyCount() const;     // of all rewards, with spins and those of new levels
  TimedText Caption() const;  // "Spin!", or how long it is until the next one
  // Called after each claim. Takes its answer for the channel's next reward.
  void Claimed(int channel, const RewardResponse& answer);

 private:
  const Customer& player;
  static bool IsReady(const std::optional<RewardChannel>& channel);
  int HourlyChannel() const;
  void PlanReminders() const;
};
