#include "collection/viewer/ShiniesModal.h"

#include "app/Localised.h"
#include "cards/ownership/CardSummaryManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"

namespace {

Registered<ShiniesModal> registered;

// What a player can do for a card that is missing.
std::string WayTo(const RWCardModel& card) {
  static const std::map<std::string, const char*> ways = {
      {"limited", "Win it with many points in an event, or craft it from your rarest duplicates."},
      {"crafted", "Crafting brings it."},
      {"level", "New ranks bring it."},
      {"referral", "Bring friends into the game to get it."}};
  const auto way = ways.find(card.acquireType);
  return Localised::Of(way != ways.end() ? way->second
                       : card.IsFusion() ? "Fuse it from other cards."
                                         : "Find it in packs.");
}

}  // namespace

void ShiniesModal::Bind(Binder& bind) {
  CardInfoModal::Bind(bind);
  bind("countText", countText);
}

void ShiniesModal::LoadContent() {
  const auto manager = CardSummaryManager::Instance();
  const int copies = manager ? manager->CardsOwnedForCardModel(cardModel->id) : 0;
  std::string text =
      Localised::Count(copies, "You have {0} copy of this card.", "You have {0} copies of this card.");
  if (copies == 0) text += "\n" + WayTo(*cardModel);
  countText->SetText(text);
}
