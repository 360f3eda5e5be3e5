#include "trading/lists/TradeCell.h"

#include "app/Localised.h"
#include "cards/views/CardManagerView.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/Theme.h"
#include "social/avatars/AvatarHelper.h"

namespace {

Registered<TradeCell> registered;

void ShowCards(const TradeCards& cards, const std::vector<Ref<CardManagerView>>& places) {
  for (size_t i = 0; i < places.size(); ++i) {
    const CardModel card = i < cards.size() ? DatabaseManager::GetCardModel(cards[i]) : nullptr;
    places[i]->object().Parent()->SetActive(card != nullptr);
    if (card) places[i]->LoadCardModel(card);
  }
}

std::string TimeLeft(int64_t seconds) {
  return Localised::Of("Pending / Expires [NUMBER]:[NUMBER]:[NUMBER]", fmt::format("{:02}", seconds / 3600),
                       fmt::format("{:02}", seconds / 60 % 60), fmt::format("{:02}", seconds % 60));
}

}  // namespace

void TradeCell::Bind(Binder& bind) {
  bind("avatar", avatar)("usernameLabel", usernameLabel)("countdownLabel", countdownLabel)("sign", sign);
  bind("whole", whole)("open", open)("getCard", getCards)("giveCard", giveCards);
  bind.Action("Pressed", &TradeCell::Pressed);
}

void TradeCell::SetData(const RWListing& trade) {
  avatar->LoadAvatarForUser(trade.OtherId());  // also the same player's: the picture may be a new one
  listing = trade;
  usernameLabel->SetText(trade.OtherName());
  ShowCards(trade.Gets(), getCards);
  ShowCards(trade.Gives(), giveCards);
  ShowState();
  ticking = trade.completed ? Timer() : Every(1, [this] { ShowState(); });
}

void TradeCell::ShowState() {
  const bool done = listing.successful;
  const int64_t left = std::max<int64_t>((listing.endTime - world().clock.UtcNow()) / 1000, 0);
  countdownLabel->SetText(listing.completed ? Localised::Of(listing.Outcome()) : TimedText(left, TimeLeft));
  const ThemeColour light = done                ? ThemeColour("good")
                            : listing.completed ? ThemeColour("quiet")
                            : left < 3600       ? ThemeColour("danger")
                                                : "accent";
  countdownLabel->color = sign->color = Theme::Get().ColorOf(light);
  sign->SetSprite(done ? "Icons/Check" : listing.completed ? "Icons/Close" : "Icons/Clock");
  open->SetActive(!listing.completed && !listing.IsMine());
  whole->opacity = listing.completed && !done ? 0.6f : 1;
}
