#include "cards/views/CardManagerView.h"

#include "cards/ownership/CardSummaryManager.h"
#include "cards/views/RarityEffectController.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"

namespace {
Registered<CardManagerView> registered;

// The catalogue may have changed since, or the language.
bool LooksTheSame(const RWCardModel& one, const RWCardModel& other) {
  const auto look = [](const RWCardModel& card) {
    return std::tie(card.id, card.name, card.abilityTitle, card.abilityText, card.power, card.energy);
  };
  return look(one) == look(other);
}
}  // namespace

void CardManagerView::Bind(Binder& bind) {
  bind("wholeCard", card)("frontFaceObject", frontFaceObject)("frontFaceObject", frontFace);
  bind("overlay", overlay);
  bind.Optional("backFaceObject", backFaceObject).Optional("backFaceObject", backFace);
  flippableObject = card->Get<FlippableObject>();
  bind.Optional("needTag", needTag).Optional("protectedImage", protectedImage);
  bind.Value("card", cardModelCode).Value("fullSize", fullSize).Value("forceOwned", forceOwned);
  bind.Value("showsNeed", showsNeed);
}

void CardManagerView::Awake() {
  OnRectChanged();
  if (cardModelCode.empty()) return;
  cardModel = DatabaseManager::GetCardModelWithCode(std::exchange(cardModelCode, {}));
  ComposeCardModel();
}

void CardManagerView::Fit(Object& content, Vec2 size) {
  content.rect.SetScale(std::min(size.x / design.x, size.y / design.y));
}

void CardManagerView::OnRectChanged() {
  if (card) Fit(*card->Parent(), object().rect.Size());
}

void CardManagerView::LoadCardModel(CardModel newCard) {
  if (newCard && cardModel && LooksTheSame(*newCard, *cardModel) && overlay->owned == ShownAsOwned()) {
    const bool backShown = backFaceObject && backFaceObject->ActiveSelf();
    if (!frontFaceObject->ActiveSelf() && !backShown) frontFaceObject->SetActive(true);
    return UpdateNeedTag();
  }
  cardModel = std::move(newCard);
  ComposeCardModel();
}

bool CardManagerView::ShownAsOwned() const {
  const auto table = CardSummaryManager::Instance();
  return forceOwned || (table && table->IsCardOwned(cardModel->id));
}

void CardManagerView::ComposeCardModel() {
  if (!cardModel || cardModel->id == 0) return;
  const auto table = CardSummaryManager::Instance();
  if (flippableObject) {
    flippableObject->Reset();
    flippableObject->SetEnabled(!table || ShownAsOwned());
  }
  UpdateNeedTag();
  UpdateProtectedOverlay();
  UpdateRaceOverlay();
  LoadCollection(cardModel->cid);
}

void CardManagerView::LoadCollection(int collectionId) {
  const auto& known = frontFace->collection;
  collection = known && known->id == collectionId ? known : DatabaseManager::GetCollection(collectionId);
  frontFace->fullSize = fullSize;
  frontFace->forceOwned = forceOwned;
  frontFace->GiveRoomForAbility(overlay->ShowsAbility());
  frontFace->SetCardData(cardModel, collection);
  frontFace->LoadVisualEffects();
  if (!backFace) return;
  backFace->fullSize = fullSize;
  backFace->cardModel = cardModel;
  backFace->collection = collection;
}

void CardManagerView::ClearCardModel() {
  CardRecycled();
  if (needTag) needTag->SetActive(false);
  cardModel = nullptr;
  frontFaceObject->SetActive(false);
  if (backFaceObject) backFaceObject->SetActive(false);
}

void CardManagerView::CardRecycled() {
  frontFace->CardRecycled();
  if (backFace) backFace->CardRecycled();
}

void CardManagerView::UpdateNeedTag() {
  const auto table = CardSummaryManager::Instance();
  if (needTag && cardModel)
    needTag->SetActive((!forceOwned || showsNeed) && (!table || !table->IsCardOwned(cardModel->id)));
}

void CardManagerView::UpdateProtectedOverlay() {
  const auto table = CardSummaryManager::Instance();
  if (protectedImage && table)
    protectedImage->SetActive(cardModel && !forceOwned && !isReleased &&
                              table->IsCardProtected(cardModel->id));
}

void CardManagerView::UpdateRaceOverlay() {
  if (!cardModel) return;
  overlay->owned = ShownAsOwned();
  overlay->LayoutForCardModel(cardModel);
}

RarityEffectController& CardManagerView::RarityEffect() {
  if (!rarityEffectController) {
    // It turns with the card; one that can't turn is kept as a picture, beside which particles belong.
    Object& holder = flippableObject ? *card : *card->Parent();
    rarityEffectController =
        &Templates::Create<RarityEffectController>("Cards/RarityEffectController", holder);
    rarityEffectController->object().SetAsFirstSibling();
  }
  return *rarityEffectController;
}

void CardManagerView::ShowCardRarityEffect(CardRarityTier tier) {
  RarityEffect().ShowCardRarityFullEffect(tier);
}

void CardManagerView::ShowLimitedEffect(const std::string& albumKey) {
  RarityEffect().ShowLimitedEffect(albumKey);
}
