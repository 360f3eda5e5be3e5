#include "gallery/CardsPage.h"

#include "account/Currency.h"
#include "cards/views/CurrencyCardManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"

namespace {

Registered<CardsPage> registered;

// Every rarity, then every album and several ways to get a card.
constexpr const char* codes[] = {"CLOWNFISH",
                                 "BLUETANG",
                                 "HUBBLETELESCOPE",
                                 "BLUEWHALE",
                                 "RAINFOREST",
                                 "SOLARSYSTEM",
                                 "TYRANNOSAURUS",
                                 "SEAANEMONE",
                                 "THEGREATWAVE",
                                 "STATUEOFLIBERTY",
                                 "MONALISA",
                                 "TUTANKHAMUN",
                                 "MOUNTEVEREST",
                                 "TIGER",
                                 "RELATIVITY",
                                 "BLACKHOLE",
                                 "ONETHOUSANDANDONENIGHTS",
                                 "SATURN",
                                 "MARIECURIE",
                                 "FRANKENSTEIN"};

}  // namespace

void CardsPage::Bind(Binder& bind) {
  bind("largeCard", largeCard)("shelf", shelf);
  bind.Action("FlipPressed", &CardsPage::FlipPressed);
}

void CardsPage::Start() {
  if (!DatabaseManager::Instance()) return;  // shown outside a game
  largeCard->forceOwned = true;
  largeCard->LoadCardModel(DatabaseManager::GetCardModelWithCode(codes[0]));
  for (const char* code : codes) {
    auto& card = Templates::Create<CardManagerView>("Gallery/ShelfCard", *shelf);
    card.forceOwned = shelf->ChildCount() <= std::size(codes) - 4;  // the last ones as the player has them
    card.LoadCardModel(DatabaseManager::GetCardModelWithCode(code));
    card.object().GetInParent<Button>()->clicked.Add(this, [this, shown = card.cardModel] {
      largeCard->LoadCardModel(shown);
      largeCard->ShowCardRarityEffect(shown->rarityTier());
    });
  }
  for (const auto& [currency, amount] : {std::pair(Currency::coins, "250"),
                                         {Currency::gems, "50"},
                                         {Currency::seasonPoints, "120"},
                                         {Currency::experience, "75"},
                                         {Currency::tradeTokens, "5"},
                                         {"6000", "1"},
                                         {"6002", "1"},
                                         {"6003", "3"}}) {
    Templates::Create<CurrencyCardManager>("Cards/CurrencyCardManager", *shelf)
        .SetCurrencyAndQuantity(currency, amount);
  }
}

void CardsPage::FlipPressed() { largeCard->flippableObject->Flip(); }
