#include "trading/summary/ShareTradeController.h"

#include "account/Customer.h"
#include "app/ShownName.h"
#include "cards/views/CardManagerView.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "social/avatars/AvatarHelper.h"
#include "trading/summary/TradeBalanceMeter.h"

namespace {

Registered<ShareTradeController> registered;

// As large as the row allows.
void ShowCards(const TradeCards& cards, Object& row) {
  constexpr float widths[RWListing::mostCards] = {316, 316, 290, 222};
  const float width = widths[std::clamp<size_t>(cards.size(), 1, RWListing::mostCards) - 1];
  for (const int id : cards) {
    auto& card = Templates::Create<CardManagerView>("Cards/SmallCardView", row);
    card.object().rect.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    card.object().rect.SetSize(Vec2{1, CardManagerView::design.y / CardManagerView::design.x} * width);
    card.forceOwned = true;
    card.LoadCardModel(DatabaseManager::GetCardModel(id));
  }
}

}  // namespace

void ShareTradeController::Bind(Binder& bind) {
  bind("ownAvatar", ownAvatar)("otherAvatar", otherAvatar)("ownNameLabel", ownNameLabel);
  bind("userNameLabel", userNameLabel)("getCards", getCards)("giveCards", giveCards);
  bind("verdict", verdict)("verdictLabel", verdictLabel)("tradeBalanceMeter", tradeBalanceMeter);
  bind("otherPlayer", otherPlayer)("ownNameLabel", ownName);
}

void ShareTradeController::Show(const RWFriend& other, const TradeCards& gets, const TradeCards& gives,
                                const std::optional<TradeIndex>& index) {
  const Customer& player = *Customer::Instance();
  ownAvatar->LoadAvatarForUser(player.custId);
  ownNameLabel->SetText(player.ShownNickname());
  otherAvatar->LoadAvatarForUser(other.custId);
  userNameLabel->SetText(ShownName(other.nickname));
  ShowCards(gets, *getCards);
  ShowCards(gives, *giveCards);
  constexpr int64_t fair = 3;
  verdict->SetActive(index && index->zone <= fair);
  if (!verdict->ActiveSelf()) return;
  tradeBalanceMeter->Show(*index);
  verdictLabel->SetText(tradeBalanceMeter->Verdict());
}
