#include "ui/widgets/EmptyStateHelper.h"

#include "app/LocalisationManager.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Focus.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"

namespace {

Registered<EmptyStateHelper> registered;

// A text that players read, and the key of its translations where that is shorter.
struct Words {
  const char* text = "";
  const char* key = nullptr;
  std::string Translated() const {
    if (!*text) return "";
    return LocalisationManager::GetLocalisedText("LK_" + std::string(key ? key : text), text);
  }
};
struct EmptyState {
  EmptyStateEnum state;
  const char* picture;
  Words header, below, hint;
};

using enum EmptyStateEnum;
constexpr Words changeFilters{"Try other filters."};
constexpr Words changeSearch{"Check the spelling, or search for less."};
constexpr Words checkBack{"Try checking back later"};
constexpr Words quiet{"It's suspiciously quiet in here"};

const EmptyState states[] = {
    {NONE, "Empty/Cards", {}, {}, {}},
    {COLLECTION_GOT,
     "Empty/Cards",
     {"You don't have any cards yet"},
     {"Open a pack to begin your collection."},
     {}},
    {COLLECTION_WANT, "Empty/Cards", {"You have every card"}, {"What a collection!"}, {}},
    {COLLECTION_ALL,
     "Empty/Cards",
     {"We can't find any cards right now", "We can't find any cards right no"},
     checkBack,
     {}},
    {COLLECTION_FUSION_GOT,
     "Empty/Cards",
     {"You don't have any fusion cards yet"},
     {"Fuse cards that belong together."},
     {}},
    {COLLECTION_FUSION_WANT, "Empty/Cards", {"You have every fusion card"}, {"What a collection!"}, {}},
    {COLLECTION_FUSION,
     "Empty/Cards",
     {"We can't find the fusion cards right now", "We can't find the fusion cards r"},
     checkBack,
     {}},
    {COLLECTION_FILTER, "Empty/Search", {"There are no cards matching filters"}, changeFilters, {}},
    {COLLECTION_SEARCH, "Empty/Search", {"There are no cards matching search"}, changeSearch, {}},
    {TRADE_YOUR_CARDS_NEED,
     "Empty/Trades",
     {"You have no cards that they need"},
     {"See all your cards instead."},
     {}},
    {TRADE_YOUR_CARDS_ALL,
     "Empty/Trades",
     {"You have no cards to trade with"},
     {"Cards in decks and protected cards stay with you."},
     {}},
    {TRADE_OTHER_PLAYER_CARDS_NEED,
     "Empty/Trades",
     {"They have no cards that you need"},
     {"See all their cards instead."},
     {}},
    {TRADE_OTHER_PLAYER_CARDS_ALL, "Empty/Trades", {"They have no cards to trade with"}, checkBack, {}},
    {TRADE_FRIEND_SELECT,
     "Empty/Friends",
     {"There is nobody to trade with yet"},
     {"Add friends to trade cards with them."},
     {}},
    {TRADE_FRIEND_SELECT_CARD,
     "Empty/Friends",
     {"None of your friends has this card"},
     {"Ask for it on the trading post."},
     {}},
    {TRADING_POST_WANTED, "Empty/Messages", quiet, checkBack, {"Post the card you are looking for."}},
    {TRADING_POST_OFFERED, "Empty/Messages", quiet, checkBack, {"Post a card that you have twice."}},
    {TRADING_POST_SEARCH, "Empty/Search", {"There are no posts matching search"}, changeSearch, {}},
    {TRADING_POST_FILTER, "Empty/Search", {"There are no posts matching filters"}, changeFilters, {}},
    {TRADES_SENT, "Empty/Trades", {"You haven't sent any trades"}, {"Offer a friend something good."}, {}},
    {TRADES_RECEIVED, "Empty/Trades", {"You haven't received any trades"}, checkBack, {}},
    {TRADES_COMPLETED,
     "Empty/Trades",
     {"You haven't completed any trades"},
     {"Offer a friend something good."},
     {}},
    {TRADES_SEARCH, "Empty/Search", {"There are no trades matching search"}, changeSearch, {}},
    {FRIENDS, "Empty/Friends", {"You haven't added any friends yet"}, {"Cards are more fun together."}, {}},
    {FRIENDS_SEARCH, "Empty/Search", {"There are no players matching search"}, changeSearch, {}},
    {FRIENDS_SENT, "Empty/Friends", {"You have no open requests"}, {"Invite somebody to play."}, {}},
    {FRIENDS_WANTED, "Empty/Friends", {"Nobody is looking for friends right now"}, checkBack, {}},
    {BLOCKED, "Empty/Friends", {"You haven't blocked anybody"}, {"Let's keep it that way."}, {}},
    {ALERTS, "Empty/Messages", {"You're all caught up!"}, {}, {}},
    {ALERTS_FILTER, "Empty/Search", {"There are no alerts matching filters"}, changeFilters, {}},
    {ALERTS_SEARCH, "Empty/Search", {"There are no alerts matching search"}, changeSearch, {}},
    {QUESTS,
     "Empty/Offline",
     {"We can't seem to load your quests", "We can't seem to load your quest"},
     {"Try again later"},
     {}},
    {QUESTS_COMPLETE,
     "Empty/Cards",
     {"You've completed all of your quests", "You've completed all of your que"},
     {"Way to go!"},
     {"Check back tomorrow for a new set", "Check back tomorrow for a new se"}},
    {SEASON_QUESTS_COMPLETE,
     "Empty/Cards",
     {"You've completed all of your quests", "You've completed all of your que"},
     {"Way to go!"},
     {"New ones come with the next season."}},
    {ACHIEVEMENTS_DONE,
     "Achievements/Cup",
     {"You haven't finished any achievement yet"},
     {"Once you have, you can show it to others."},
     {}},
    {ACHIEVEMENTS_SEARCH,
     "Empty/Search",
     {"There are no Achievements matching search", "There are no Achievements search"},
     changeSearch,
     {}},
    {ACHIEVEMENTS_FILTER,
     "Empty/Search",
     {"There are no Achievements matching filters", "There are no Achievements filters"},
     changeFilters,
     {}},
    {CRAFTING,
     "Empty/Cards",
     {"You have no cards to craft with"},
     {"Crafting takes duplicates: open more packs."},
     {}},
    {TRADE_POST_NO_CARDS,
     "Empty/Cards",
     {"You don't have any cards to offer", "You don't have any cards to offe"},
     {"Open packs to find duplicates."},
     {}},
    {DECKS_CURATED, "Empty/Decks", {"There are no recommended decks at the moment."}, checkBack, {}},
    {PURCHASES, "Empty/Cards", {"You haven't bought anything yet."}, {}, {}},
    {STANDINGS, "Empty/Friends", {"Nobody has played in this season yet."}, {}, {}},
    {NOT_LOADED, "Empty/Offline", {"This couldn't be loaded"}, {"Are you connected to the internet?"}, {}},
};

const EmptyState& Find(EmptyStateEnum state) {
  const auto found = std::find_if(std::begin(states), std::end(states),
                                  [&](const EmptyState& one) { return one.state == state; });
  return found == std::end(states) ? states[0] : *found;
}

void Show(Text& label, const std::string& text) {
  label.SetText(text);
  label.object().SetActive(!text.empty());
}

}  // namespace

void EmptyStateHelper::Bind(Binder& bind) {
  bind("headerLabel", headerLabel)("subLabel", subLabel)("hintLabel", hintLabel)("hint", hint);
  bind("picture", picture)("wayOnButton", wayOnButton);
  bind.Action("WayOnPressed", [this](Object&) {
    const auto pressed = wayOn;  // it may show another state
    pressed();
  });
}

void EmptyStateHelper::Awake() {
  LocalisationManager::Get().languageChanged.Add(this, &EmptyStateHelper::Refresh);
}

void EmptyStateHelper::ShowEmptyState(EmptyStateEnum state) { ShowEmptyState(state, ""); }

void EmptyStateHelper::ShowEmptyState(EmptyStateEnum state, const std::string& header) {
  shown = state;
  ownHeader = header;
  wayOnButton->SetActive(false);
  Refresh();
  object().SetActive(true);
  StandAboveKeyboard();
}

void EmptyStateHelper::Update() {
  if (typing != (world().Get<Focus>().Current() != nullptr)) StandAboveKeyboard();
}

// Who searches in vain is still typing. Where there is no room for the picture, the words are enough.
void EmptyStateHelper::StandAboveKeyboard() {
  constexpr float covered = 0.4f, gap = 30;  // a part of the screen
  typing = world().Get<Focus>().Current() != nullptr;
  RectTransform& rect = object().rect;
  rect.SetAnchoredPosition({});
  picture->object().SetActive(true);
  if (!typing) return;
  Layout::RebuildNow(object());
  const float lowest = world().ScreenSize().y * covered + gap;
  if (lowest + rect.WorldRect().height > object().Parent()->rect.WorldRect().Bottom()) {
    picture->object().SetActive(false);
    Layout::RebuildNow(object());
  }
  rect.SetAnchoredPosition({0, std::max(lowest - rect.WorldRect().y, 0.0f)});
}

void EmptyStateHelper::OfferWayOn(const std::string& text, std::function<void()> pressed) {
  wayOn = std::move(pressed);
  wayOnButton->GetInChildren<Localised>()->Show(text);
  wayOnButton->SetActive(true);
}

void EmptyStateHelper::HideEmptyState() { object().SetActive(false); }

void EmptyStateHelper::Refresh() {
  const EmptyState& state = Find(shown);
  Show(*headerLabel, ownHeader.empty() ? state.header.Translated() : ownHeader);
  Show(*subLabel, state.below.Translated());
  const std::string tip = state.hint.Translated();
  hintLabel->SetText(tip);
  hint->SetActive(!tip.empty());
  picture->SetSprite(state.picture);
}
