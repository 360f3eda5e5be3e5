#include "gallery/CollectorsGallery.h"

#include "account/Customer.h"
#include "app/AppStaticData.h"
#include "cards/ownership/RWDeck.h"
#include "cards/views/CardManagerView.h"
#include "collection/decks/DeckImagesCellView.h"
#include "crafting/reveal/FloatingCardStackContainerAnimation.h"
#include "crafting/reveal/VFXFusion.h"
#include "crafting/reveal/VFXFusionV2.h"
#include "engine/core/Tweens.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "gallery/FilterListPopup.h"
#include "store/shop/NotEnoughCurrencyView.h"
#include "store/shop/ShopCellV2.h"
#include "store/shop/ShopImageCell.h"
#include "trading/TradeConfirmPopupView.h"
#include "trading/board/PitlaneCardCellView.h"
#include "trading/summary/TradeBlockViewController.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

Registered<CollectorsGallery> registered;

int IdOf(const char* code) {
  const CardModel card = DatabaseManager::GetCardModelWithCode(code);
  return card ? card->id : 0;
}

}  // namespace

void CollectorsGallery::Bind(Binder& bind) {
  bind("page", pages)("shopPage", shopPage)("decksPage", decksPage)("tradesPage", tradesPage);
  bind("fusion", fusion)("stacks", stacks);
  using Stack = FloatingCardStackContainerAnimation;
  bind.Action("OptionsPressed", [](Object&) { FilterListPopup::Open(); });
  bind.Action("FusionPressed", [this](Object&) { fusion->PlayEffect(); });
  bind.Action("StacksPressed", &CollectorsGallery::StacksPressed);
  bind.Action("SpreadPressed", [this](Object&) { MoveStacks(&Stack::spreadInfluence); });
  bind.Action("LinePressed", [this](Object&) { MoveStacks(&Stack::cloudModeToLineModeLerp); });
  bind.Action("GatherPressed", [this](Object&) { MoveStacks(&Stack::masterProgressTowardsTarget); });
  bind.Action("CostPressed", [](Object&) { TradeConfirmPopupView::Ask(true); });
  bind.Action("TokensPressed", [](Object&) {
    CanvasOverlay::Instance()
        ->Open<NotEnoughCurrencyView>("Shop/NotEnoughCurrencyView")
        .SetupViewForNotEnoughTokensForTrade("Trade tokens come with new days, and gems bring more.");
  });
  bind.Action("StoppedPressed", [](Object&) {
    TradeBlockViewController::AskToSend({.zone = 0, .text = "You get far more than you give."});
  });
}

void CollectorsGallery::Start() {
  if (Customer::Instance()) ShowShop();  // there is none when it is shown outside a game
}

void CollectorsGallery::TabBarButtonPressed(int tab) {
  for (int i = 0; i < static_cast<int>(pages.size()); ++i) pages[i]->SetActive(i == tab);
  if (!Customer::Instance()) return;
  if (tab == 1) ShowSleeves();
  if (tab == 2) {
    auto& card = *fusion->object().GetInChildren<CardManagerView>();
    card.forceOwned = true;
    card.LoadCardModel(DatabaseManager::GetCardModelWithCode("SATURN"));
  }
  if (tab == 3) ShowPosts();
}

void CollectorsGallery::ShowShop() {
  const int64_t now = world().clock.UtcSeconds();
  shopPage->GetInChildren<ShopHeaderCellView>()->SetData("Ocean week", now + 200'000);
  shopPage->Find("picture")->Get<ShopImageCell>()->SetData("gems4");
  const auto cells = shopPage->GetAllInChildren<ShopCellV2>();
  RWProduct offer{.title = "Ocean Pack", .currencyDescription = "Gems", .currentPrice = 40};
  offer.album = "SEA";
  offer.offerEnd = now + 90'000;
  offer.assets = {{"store_image", "Sprites/Packs/SEA"}};
  cells[0]->hasRoom = true;
  cells[0]->SetData(offer);
  cells[1]->SetText("More packs tomorrow");
}

void CollectorsGallery::ShowSleeves() {
  const std::vector<std::string> pictures = {DeckCosmetics::SleevePicture("sleeve_velvet"),
                                             DeckCosmetics::SleevePicture("sleeve_sharkskin")};
  auto& row = *decksPage->GetInChildren<DeckImagesCellView>();
  row.SetData(pictures, sleeve, [this](const std::string& picture) {
    sleeve = picture;
    ShowSleeves();
  });
  row.LoadDeckImage();
}

void CollectorsGallery::ShowPosts() {
  std::vector<RWPitlaneMessage> posts;
  for (const char* code : {"CLOWNFISH", "SATURN", "TYRANNOSAURUS"})
    posts.push_back({.custId = std::to_string(posts.size() + 1),
                     .nickname = "Marie",
                     .message = posts.size() == 1 ? RWPitlaneMessage::Offer : RWPitlaneMessage::Want,
                     .timestamp = world().clock.UtcNow(),
                     .cmid = IdOf(code)});
  tradesPage->GetInChildren<PitlaneCardCellView>()->SetMessageData(posts);
}

void CollectorsGallery::StacksPressed() {
  AppStaticData::Get().fusionIngredients = {
      {IdOf("CLOWNFISH"), 3}, {IdOf("SATURN"), 4}, {IdOf("TYRANNOSAURUS"), 5}};
  StartRoutine(stacks->LoadCardsTest());
}

// There and back.
void CollectorsGallery::MoveStacks(float FloatingCardStackContainerAnimation::*motion) {
  for (auto* stack : stacks->object().GetAllInChildren<FloatingCardStackContainerAnimation>())
    TweenTo(stack, motion, 1, 1).Ease(Easing::InOutSine).Loops(2, Loop::ThereAndBack);
}
