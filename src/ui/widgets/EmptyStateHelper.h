#pragma once
#include <string>

#include "engine/core/Object.h"

class Image;
class Text;

// Why a list has nothing to show. The numbers are fixed.
enum class EmptyStateEnum {
  NONE = 0,
  COLLECTION_GOT = 1,
  COLLECTION_WANT = 2,
  COLLECTION_ALL = 3,
  COLLECTION_FUSION_GOT = 4,
  COLLECTION_FUSION_WANT = 5,
  COLLECTION_FUSION = 6,
  COLLECTION_FILTER = 8,
  COLLECTION_SEARCH = 9,
  TRADE_YOUR_CARDS_NEED = 10,
  TRADE_YOUR_CARDS_ALL = 11,
  TRADE_OTHER_PLAYER_CARDS_NEED = 12,
  TRADE_OTHER_PLAYER_CARDS_ALL = 13,
  TRADE_FRIEND_SELECT = 14,
  TRADE_FRIEND_SELECT_CARD = 15,
  TRADING_POST_WANTED = 16,
  TRADING_POST_OFFERED = 17,
  TRADING_POST_SEARCH = 18,
  TRADING_POST_FILTER = 19,
  TRADES_SENT = 20,
  TRADES_RECEIVED = 21,
  TRADES_COMPLETED = 22,
  TRADES_SEARCH = 23,
  FRIENDS = 24,
  FRIENDS_SEARCH = 25,
  FRIENDS_SENT = 26,
  FRIENDS_WANTED = 27,
  BLOCKED = 28,
  ALERTS = 29,
  ALERTS_FILTER = 30,
  ALERTS_SEARCH = 31,
  QUESTS = 32,
  QUESTS_COMPLETE = 33,
  ACHIEVEMENTS_SEARCH = 34,
  ACHIEVEMENTS_FILTER = 35,
  CRAFTING = 37,
  TRADE_POST_NO_CARDS = 42,
  DECKS_CURATED = 101,
  SEASON_QUESTS_COMPLETE = 102,
  ACHIEVEMENTS_DONE = 103,
  PURCHASES = 104,
  STANDINGS = 105,
  NOT_LOADED = 100,
};

// The panel in place of an empty list: a picture, what is missing, what to do, and sometimes a hint.
class EmptyStateHelper : public Component {
 public:
  void ShowEmptyState(EmptyStateEnum state);
  void ShowEmptyState(EmptyStateEnum state, const std::string& header);  // another header, already translated
  // A button below it, until the next state is shown. The text is translated.
  void OfferWayOn(const std::string& text, std::function<void()> pressed);
  void HideEmptyState();

  void Bind(Binder& bind) override;
  void Awake() override;
  void Update() override;

 private:
  Ref<Text> headerLabel, subLabel, hintLabel;
  Ref<Object> hint, wayOnButton;
  std::function<void()> wayOn;
  Ref<Image> picture;
  EmptyStateEnum shown = EmptyStateEnum::NONE;
  std::string ownHeader;
  bool typing = false;  // the keyboard is open
  void Refresh();
  void StandAboveKeyboard();
};
