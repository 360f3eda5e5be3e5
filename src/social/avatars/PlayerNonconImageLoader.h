#pragma once
#include <string>
#include <vector>

#include "engine/core/Event.h"

class TarvoRawImage;
struct PlayerData;

// The home screen's background: one key, which moves on through a list of the player's choice once its time
// is over. Keys are "1" to "9", the game's own picture, or file keys of cosmetics. All of it is remembered by
// the device for each player.
namespace PlayerNonconImageLoader {

inline constexpr int OneHour = 3600, SixHours = 21600, OneDay = 86400;  // seconds between changes

// The current background, or the next one when it is time for that.
void LoadBackgroundImage(TarvoRawImage& target);
void LoadBgImageWithKey(const std::string& bgKey, TarvoRawImage& target, bool willFadeIn = false);
// Another player's. Who has none, as a bot, is always met in the same one.
void LoadHomeOf(const PlayerData& player, TarvoRawImage& target, bool willFadeIn = false);
// Any one of those and of the player's own, from now on.
void SetRandomOwnedOrDefaultBackground(TarvoRawImage& target);

// What a player's deck wears: its sleeve, and the card that shows in it.
void LoadDeckImagesForPlayer(const PlayerData& player, TarvoRawImage& sleeve, TarvoRawImage& cardBack);

// A picture for a picker.
void LoadSmallBackgroundImage(const std::string& bgKey, TarvoRawImage& target);
const std::vector<std::string>& BackgroundsOfEverybody();

std::string GetHomeScreenBackgroundKey();
void SetBackgroundRotationFrequency(int seconds);
int GetBackgroundRotationFrequency();
int64_t GetTimestampFromMidnight();  // of the next one, UTC, in epoch seconds
bool RotatesBackgrounds();
// On: the list begins with the current one. Off: there is none.
void SetRotatesBackgrounds(bool rotates);
// Is it shown at home, now or in its turn?
bool IsChosen(const std::string& key);
// Shows it at home from now on. Where several take turns it joins them, or leaves them when it is one.
void Choose(const std::string& key);
// Told after each of these; lives in the `Customer`.
struct HomeScenery {
  Event<> changed;
};

// --- The list that it moves through ---
std::vector<std::string> GetSelectedRotatingBackgrounds();
bool IsKeyInRotatingList(const std::string& key);
void AddToListOfRotatingBackgrounds(const std::string& key);
void RemoveFromListOfRotatingBackgrounds(const std::string& key);  // the last one stays
// What to show once `oldKey` was taken out.
std::string FindNextBackgroundAfterRemoving(const std::string& oldKey);

}  // namespace PlayerNonconImageLoader
