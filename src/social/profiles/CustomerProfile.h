#pragma once
#include "app/BackendRequest.h"
#include "progression/tasks/AchievementRecords.h"

// What a player shows of themselves, and the requests that change it.

struct ProfileStat {
  std::string name, value;  // as they are shown
  std::string type;
  template <class V>
  void Members(V&& v) {
    v("name", name);
    v("value", value);
    v("type", type);
  }
};

struct FavouriteAvatar {
  std::string code, name;
  Json attributes = Json::object();  // with its "assets"
  template <class V>
  void Members(V&& v) {
    v("code", code);
    v("name", name);
    v("attributes", attributes);
  }
};

struct CustomerProfile {
  static constexpr const char* usualColour = "FFD45E";  // of names

  std::string username;  // empty for a guest
  std::string rank;
  int level = 0;
  std::string nameColor;                    // RRGGBB; empty: the usual one
  std::string background;                   // a key for PlayerNonconImageLoader; empty: unknown
  std::vector<std::string> lastPlayedDeck;  // card codes; none when it is hidden
  bool deckVisible = true;                  // to others
  std::vector<std::string> favoriteCards;   // card codes
  std::vector<FavouriteAvatar> favoriteAvatars;
  std::vector<TQAchievementTask> favoriteAchievements, recentAchievements;
  std::vector<ProfileStat> stats;

  template <class V>
  void Members(V&& v) {
    v("username", username);
    v("rank", rank);
    v("level", level);
    v("nameColor", nameColor);
    v("background", background);
    v("lastPlayedDeck", lastPlayedDeck);
    v("deckVisible", deckVisible);
    v("favoriteCards", favoriteCards);
    v("favoriteAvatars", favoriteAvatars);
    v("favoriteAchievements", favoriteAchievements);
    v("recentAchievements", recentAchievements);
    v("stats", stats);
  }
};

struct CustomerProfileRequest : BackendRequest<CustomerProfile> {
  explicit CustomerProfileRequest(const std::string& customerId)
      : BackendRequest(WebRequest::Get("customers/{}/profile", customerId)) {}
};

// Whether others see the deck that the player has last played.
struct CustomerProfileDeckVisibilityRequest : BackendRequest<> {
  explicit CustomerProfileDeckVisibilityRequest(bool visible)
      : BackendRequest(WebRequest::Put("customers/deckVisibility").Body(visible)) {}
};

// `hexCode` is RRGGBB.
struct CustomerProfileNicknameColourRequest : BackendRequest<> {
  CustomerProfileNicknameColourRequest(const std::string& customerId, const std::string& hexCode)
      : BackendRequest(WebRequest::Put("customers/{}/nickname/color", customerId).Body(hexCode)) {}
};

// Which are favourites from now on and which no longer: {code: bool}. One that takes the place of another
// goes with it in one request, behind it. The answer has the codes in their places.
struct SetFavouriteCardsRequest : BackendRequest<std::vector<std::string>> {
  explicit SetFavouriteCardsRequest(const Json& cards)
      : BackendRequest(WebRequest::Post("cards/starred").Body(cards)) {}
};
