#include "trading/TradePopups.h"

#include <fmt/chrono.h>

#include "account/CustomerManager.h"
#include "app/Localised.h"
#include "cards/decks/DeckFirebaseManager.h"
#include "cards/ownership/CardSummaryManager.h"
#include "crafting/ingredients/ProtectedCardPopup.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "store/adverts/AdvertRequests.h"
#include "store/adverts/IAdHandler.h"
#include "ui/overlay/LoadingView.h"
#include "ui/popups/BasicPopupController.h"

namespace {

Registered<TradeLimitReachedPopup> registeredLimit;
Registered<TradeMessagesPopup> registeredMessages;

// "Whale, Lion and Snail", each card once.
std::string Named(const TradeCards& cards) {
  std::vector<std::string> names;
  for (const int id : cards)
    if (const CardModel card = DatabaseManager::GetCardModel(id);
        card && !std::ranges::count(names, card->name))
      names.push_back(card->name);
  if (names.empty()) return {};
  const std::string last = names.back();
  names.pop_back();
  return names.empty() ? last : Localised::Of("{0} and {1}", fmt::format("{}", fmt::join(names, ", ")), last);
}

}  // namespace

// --- Bans and missing cards ---

bool TradePopups::IsBanned() {
  CustomerManager* manager = CustomerManager::Instance();
  if (!manager->CheckIfStillTradeBanned()) return false;
  ShowBanned(manager->customer->tradeBanEndTimestamp);
  return true;
}

void TradePopups::ShowBanned(int64_t until, const std::string& message) {
  // The backend's own message holds the date at a fixed place.
  constexpr size_t place = 40, length = 24;
  std::string date = message.size() >= place + length ? message.substr(place, length) : "";
  if (until) date = fmt::format("{:%Y-%m-%d %H:%M:%S} UTC", fmt::gmtime(static_cast<time_t>(until / 1000)));
  BasicPopupController::Tell(Localised::Of("You can't trade at the moment."),
                             Localised::Of("The YOL system has detected an i", date));
}

bool TradePopups::IsShortOf(const TradeCards& given, bool creating) {
  const auto owned = CardSummaryManager::Instance();
  TradeCards missing, busy;
  for (const int card : given) {
    const auto wanted = std::ranges::count(given, card);
    if (owned->CardsOwnedForCardModel(card) < wanted) {
      missing.push_back(card);
    } else if (owned->UnlockedCountForCardModel(card) < wanted) {
      busy.push_back(card);
    }
  }
  if (missing.empty() && busy.empty()) return false;
  const char* text =
      missing.empty() ? "These cards can't be traded pending" : "These cards can't be traded own";
  BasicPopupController::Tell(Localised::Of(creating ? "UNABLE TO CREATE TRADE" : "UNABLE TO ACCEPT TRADE"),
                             Localised::Of(text) + Named(missing.empty() ? busy : missing));
  return true;
}

void TradePopups::TellLocked(const TradeCards& cards, const std::string& otherName) {
  if (cards.empty()) return;
  BasicPopupController::Tell(
      Named(cards), otherName.empty() ? Localised::Of("Sorry, you have no more unlocked")
                                      : Localised::Of("[Name] has no more unlocked copi", otherName));
}

// --- Dear cards ---

Routine TradePopups::AskToGive(TradeCards given, TradeCards received, bool creating, Answer<bool> yes) {
  const auto owned = CardSummaryManager::Instance();
  TradeCards last = owned->LastAmong(given);
  std::erase_if(last, [&](int card) { return std::ranges::count(received, card) > 0; });
  if (!last.empty()) {
    const Answer<LoadedDecks> loaded;
    DeckFirebaseManager::FetchFirebaseDecks(loaded);
    {
      const LoadingView loading;
      co_await loading.For(loaded);
    }
    if (!loaded.Ready()) co_return;
    TradeCards played = last;
    std::erase_if(played, [&](int card) {
      return std::ranges::none_of(
          loaded.Value().decks, [card](const RWDeck& deck) { return std::ranges::count(deck.cards, card); });
    });
    std::string question = Localised::Of(creating ? "CONFIRM_PROPOSE_TRADE" : "CONFIRM_ACCEPT_TRADE");
    const char* text = "CONFIRM_ACCEPT_TRADE_MESSAGE";
    if (played == last) {
      text = "You will have no more of these cards, and a deck of yours needs them: {0}. {1}";
    } else if (!played.empty()) {
      question = Localised::Of("A deck of yours needs: {0}. {1}", Named(played), question);
    }
    if (!co_await BasicPopupController::Warn(Localised::Of(creating ? "MAKE TRADE?" : "ACCEPT TRADE?"),
                                             Localised::Of(text, Named(last), question),
                                             creating ? "MAKE TRADE" : "ACCEPT TRADE"))
      co_return;
  }
  if (const auto kept = owned->ProtectedAmong(given); !kept.empty()) {
    const char* text = creating
                           ? "One or more of your cards are protected. Would you like to create the trade"
                           : "One or more of your cards are protected. Would you like to accept the trade";
    if (!co_await ProtectedCardPopup::AskToRelease(text, kept)) co_return;
  }
  yes(true);
}

// --- Tokens ---

void TradeLimitReachedPopup::Bind(Binder& bind) {
  bind("limitText", limitText)("adButton", adButton)("loadingSpinner", loadingSpinner);
}

Answer<bool> TradeLimitReachedPopup::AskForToken(bool creating) {
  auto& popup = CanvasOverlay::Instance()->Open<TradeLimitReachedPopup>("Trades/TradeLimitReachedPopup");
  popup.limitText->SetText(
      Localised::Of(creating ? "Sorry, you don't have any free t" : "Sorry, you don't have any free accept"));
  return popup.paid;
}

void TradeLimitReachedPopup::Opened() {
  IAdHandler& adverts = IAdHandler::Current();
  adverts.AdCurrencyUpdated.Add(this, [this] {
    paid(true);
    Close();
  });
  adverts.AdCurrencyUpdateTimedOut.Add(this, &TradeLimitReachedPopup::OfferAdvert);
  OfferAdvert();
}

void TradeLimitReachedPopup::OfferAdvert() {
  adButton->SetInteractable(false);
  Send<ChannelStatusRequest>(static_cast<int>(AdPlacement::TRADE)).Then(this, [this](const auto& status) {
    const bool isLeft = status->answer.HasMore();
    adButton->object().SetActive(isLeft);
    if (isLeft) IAdHandler::Current().SetAdButton(*adButton, *loadingSpinner, AdPlacement::TRADE, "");
  });
}

// --- Messages ---

void TradeMessagesPopup::Bind(Binder& bind) {
  bind("titleLabel", titleLabel)("options", options);
  bind.Action("SkipPressed", &TradeMessagesPopup::SkipPressed);
}

Answer<int> TradeMessagesPopup::Ask(const std::vector<TQTradeMessage>& messages, const std::string& type) {
  const auto sorted = [&](const std::string& word) {
    std::vector<TQTradeMessage> fitting;
    std::ranges::copy_if(messages, std::back_inserter(fitting),
                         [&](const TQTradeMessage& message) { return message.type == word; });
    return fitting;
  };
  auto fitting = sorted(Localised::Of(type));
  if (fitting.empty()) fitting = sorted(type);
  if (fitting.empty()) {
    const Answer<int> none;
    none(0);
    return none;
  }
  auto& popup = CanvasOverlay::Instance()->Open<TradeMessagesPopup>("Trades/TradeMessagesPopup");
  for (const TQTradeMessage& message : fitting) {
    Object& bubble = Templates::Create("Trades/TradeMessageBubble", *popup.options);
    bubble.Find("messageText")->Get<Text>()->SetText(message.message);
    bubble.Get<Button>()->clicked.Add(&popup, [&popup, id = message.id] { popup.Choose(id); });
  }
  return popup.chosen;
}

void TradeMessagesPopup::Choose(int id) {
  chosen(id);
  Close();
}
