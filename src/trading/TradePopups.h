#pragma once
#include <string>

#include "engine/core/Answer.h"
#include "trading/TradeRecords.h"
#include "ui/popups/Popup.h"

class Button;
class Text;

// What may stand in the way of a trade.
struct TradePopups {
  // True, and the player reads why, while trading is forbidden to them.
  static bool IsBanned();
  static void ShowBanned(int64_t until, const std::string& message = {});
  // True, and the player reads which, when there aren't enough free copies of the cards to give.
  static bool IsShortOf(const TradeCards& given, bool creating);
  // No copy of them is free, of the player's or, with a name, of the other one's.
  static void TellLocked(const TradeCards& cards, const std::string& otherName = {});
  // Asks about cards that are dear: one of a deck, the last copies, and those that are protected, which it
  // releases. Answers only when they may go.
  static Routine AskToGive(TradeCards given, TradeCards received, bool creating, Answer<bool> yes);
};

// Out of trade tokens: an advert pays one.
class TradeLimitReachedPopup : public Popup {
 public:
  static Answer<bool> AskForToken(bool creating);  // true: there is one now
  void Bind(Binder& bind) override;
  void Opened() override;
  void Hidden() override { paid(false); }

 private:
  Ref<Text> limitText;
  Ref<Button> adButton;
  Ref<Object> loadingSpinner;
  Answer<bool> paid;
  void OfferAdvert();
};

// Words that go with an answer to an offer.
class TradeMessagesPopup : public Popup {
 public:
  // `type`: "ACCEPT" or "REJECT". Answers with a message's id, 0 for none, -1 when the player thinks again.
  static Answer<int> Ask(const std::vector<TQTradeMessage>& messages, const std::string& type);
  void Bind(Binder& bind) override;
  void Hidden() override { chosen(-1); }

 private:
  Ref<Text> titleLabel;
  Ref<Object> options;
  Answer<int> chosen;
  void Choose(int id);
  void SkipPressed() { Choose(0); }
};
