#include "battle/engine/rules/PlayerValues.h"

#include "battle/engine/rules/AbilityConditions.h"
#include "battle/engine/rules/MatchState.h"

PlayerValues::PlayerValues(MatchState& match)
    : match(match),
      playSlotTargets{BaseTargetable{*this, BaseTargetable::ITargetableType::PlaySlot, 0},
                      BaseTargetable{*this, BaseTargetable::ITargetableType::PlaySlot, 1},
                      BaseTargetable{*this, BaseTargetable::ITargetableType::PlaySlot, 2}},
      deckTarget(*this, BaseTargetable::ITargetableType::Deck),
      pptTarget(*this, BaseTargetable::ITargetableType::PPT),
      eptTarget(*this, BaseTargetable::ITargetableType::EPT) {}

bool PlayerValues::IsOpponents() const { return this == &match.opponentPlayerValues; }

PlayerValues& PlayerValues::Opponent() const {
  return IsOpponents() ? match.myPlayerValues : match.opponentPlayerValues;
}

int PlayerValues::CurrentEnergyCost(bool includeNotVisible) const {
  int cost = 0;
  for (const GameCard& card : playerCards)
    if (card.position == CardPosition::IN_PLAY && (includeNotVisible || card.isFaceUp))
      cost += card.GetCurrentEnergy();
  return cost;
}

int PlayerValues::DeltaPowerPerTurn() const {
  int power = basePowerPerTurn;
  for (const AbilityEffect& effect : playerAbilityEffects)
    if (effect.Kind() == AbilityEffectEnum::POWER_TURN) power += effect.abilityEffectValue;
  return std::min(power, match.maxPowerPerTurn);
}

int PlayerValues::DeltaEnergyPerTurn() const {
  int energy = baseEnergyPerTurn;
  for (const AbilityEffect& effect : playerAbilityEffects)
    if (effect.Kind() == AbilityEffectEnum::ENERGY_TURN) energy += effect.abilityEffectValue;
  return energy;
}

GameCard* PlayerValues::FindCard(std::string_view code) {
  const auto found =
      std::ranges::find_if(playerCards, [&](const GameCard& card) { return card.cardModel->code == code; });
  return found == playerCards.end() ? nullptr : &*found;
}

GameCards PlayerValues::AllCards() const {
  GameCards cards;
  cards.reserve(playerCards.size());
  for (const GameCard& card : playerCards) cards.push_back(card.Card());
  return cards;
}

GameCards PlayerValues::CardsAt(CardPosition position) const {
  GameCards cards;
  cards.reserve(playerCards.size());
  for (const GameCard& card : playerCards)
    if (card.position == position) cards.push_back(card.Card());
  return cards;
}

GameCards PlayerValues::CardsInHand() const {
  GameCards cards = CardsAt(CardPosition::IN_HAND);
  std::ranges::stable_sort(cards, {}, &GameCard::positionIndex);
  return cards;
}

GameCards PlayerValues::CardsInPlay() const {
  GameCards cards = CardsAt(CardPosition::IN_PLAY);
  std::ranges::stable_sort(cards, {}, &GameCard::inPlaySlot);
  return cards;
}

GameCards PlayerValues::CardsNotInDeck() const {
  GameCards cards = CardsInHand();
  const GameCards played = CardsInPlay();
  cards.insert(cards.end(), played.begin(), played.end());
  return cards;
}

namespace {
std::map<std::string_view, int> CountBy(const std::deque<GameCard>& cards, std::string RWCardModel::*key) {
  std::map<std::string_view, int> counts;
  for (const GameCard& card : cards) counts[(*card.cardModel).*key]++;
  return counts;
}
}  // namespace

int PlayerValues::DeckAlbumCount() const {
  return static_cast<int>(CountBy(playerCards, &RWCardModel::albumKey).size());
}

int PlayerValues::DeckCollectionCount() const {
  return static_cast<int>(CountBy(playerCards, &RWCardModel::collectionKey).size());
}

int PlayerValues::DeckCardCountFromEveryAlbum() const {
  constexpr size_t everyAlbum = 7;
  const auto counts = CountBy(playerCards, &RWCardModel::albumKey);
  if (counts.size() < everyAlbum) return 0;
  return std::ranges::min(counts | std::views::values);
}

CardPositionCodes PlayerValues::NetworkCardData() const {
  CardPositionCodes codes;
  for (const GameCard& card : playerCards) {
    const bool inPlay = card.position == CardPosition::IN_PLAY;
    codes[card.cardModel->code] =
        inPlay ? firstSlot + static_cast<int>(card.inPlaySlot) : static_cast<int>(card.position);
  }
  return codes;
}

GameCard& PlayerValues::CreateGameCard(std::shared_ptr<const RWCardModel> cardModel) {
  if (AbilityConditions::HasUnresolvedCollections(cardModel->abilities)) {
    auto resolved = std::make_shared<RWCardModel>(*cardModel);
    AbilityConditions::ResolveCollections(resolved->abilities, *match.catalogue);
    cardModel = resolved;
  }
  deckList.push_back(cardModel->code);
  return playerCards.emplace_back(*this, std::move(cardModel));
}

AbilityTrigger PlayerValues::GetTriggerFromPositionChange(CardPosition from, CardPosition to,
                                                          bool otherSlot) {
  using enum CardPosition;
  if (to == IN_DECK && from == IN_PLAY) return AbilityTrigger::ON_RECYCLE;
  if (to == IN_PLAY && IsOneOf(from, IN_DECK, IN_HAND)) return AbilityTrigger::ON_PLAY;
  if (to == IN_PLAY && from == IN_PLAY && otherSlot) return AbilityTrigger::ON_PLAY_MOVED_SLOT;
  if (to == IN_HAND && from == IN_DECK) return AbilityTrigger::ON_DRAW;
  return AbilityTrigger::NONE;
}

void PlayerValues::MoveCard(GameCard& card, CardPosition newPosition, CardInPlaySlot slot,
                            bool checkAbilities) {
  const CardPosition oldPosition = card.position;
  const bool otherSlot = card.inPlaySlot != slot;
  if (oldPosition == newPosition && !otherSlot) return;
  const AbilityTrigger trigger = GetTriggerFromPositionChange(oldPosition, newPosition, otherSlot);

  if (oldPosition == CardPosition::IN_PLAY && newPosition != CardPosition::IN_DECK)
    WithdrawOnPlayEffects(card, newPosition == CardPosition::IN_PLAY);
  card.position = newPosition;
  card.inPlaySlot = slot;
  card.isFaceUp = newPosition != CardPosition::IN_DECK && !IsOpponents();
  if (newPosition == CardPosition::IN_DECK) card.positionIndex = -1;
  if (oldPosition == CardPosition::IN_DECK) EnterHand(card);

  if (checkAbilities && trigger != AbilityTrigger::NONE && !card.abilities.empty()) {
    card.EstablishAbilityTargets(trigger);
    card.TriggerLinesAndAbilities();
  }
  match.view->CardMoved(card);
}

// A card keeps its place in the hand until it goes back to the deck, also while it is in play.
void PlayerValues::EnterHand(GameCard& card) {
  const auto isTaken = [&](int index) {
    return std::ranges::any_of(playerCards,
                               [&](const GameCard& other) { return other.positionIndex == index; });
  };
  int index = 0;
  while (isTaken(index)) index++;
  card.positionIndex = index;
}

void PlayerValues::WithdrawOnPlayEffects(GameCard& card, bool positionDependentOnly) {
  for (const Ability& ability : card.abilities) {
    if (ability.abilityTrigger != AbilityTrigger::ON_PLAY) continue;
    if (!positionDependentOnly || ability.IsPositionDependent()) card.RemoveOnPlayEffectsForAbility(ability);
  }
  if (card.abilityResolveStates.empty()) match.view->AbilityActive(card, false, 0);
}

Routine PlayerValues::TriggerAbilities(GameCard& card, AbilityTrigger trigger) {
  if (card.abilities.empty()) co_return;
  if (!card.EstablishAbilityTargets(trigger)) {
    card.TriggerLinesAndAbilities();
    co_return;
  }
  // The player has seen what an own card does when it was placed, unless that depended on hidden cards.
  const bool isNews =
      trigger != AbilityTrigger::ON_PLAY || IsOpponents() || card.ShouldAnyAbilitiesWaitUntilEndOfTurn();
  card.showingAbility = true;
  if (isNews) co_await match.view->ShowAbility(card);
  card.TriggerLinesAndAbilities();
  card.showingAbility = false;
  match.view->AbilityActive(card, false, 0.9);
  if (isNews) co_await match.Seconds(trigger == AbilityTrigger::ON_RECYCLE ? 1 : 1.2);
}

void PlayerValues::DrawCards(int count) {
  newlyDrawnCards.clear();
  while (static_cast<int>(newlyDrawnCards.size()) < count && !deckList.empty()) {
    if (GameCard* card = FindCard(deckList.front())) newlyDrawnCards.push_back(card);
    deckList.pop_front();
  }
  // The other device learns of the draw as a whole and fills the hand in the order of the deck's cards.
  for (GameCard& card : playerCards)
    if (std::ranges::find(newlyDrawnCards, &card) != newlyDrawnCards.end())
      MoveCard(card, CardPosition::IN_HAND, CardInPlaySlot::NONE, false);
}

Routine PlayerValues::CheckDrawnCardsAbilities() {
  const GameCards drawn = std::exchange(newlyDrawnCards, {});
  for (GameCard* card : CardsInHand()) {
    const bool isNew = std::ranges::find(drawn, card) != drawn.end();
    co_await TriggerAbilities(*card, isNew ? AbilityTrigger::ON_DRAW : AbilityTrigger::START_OF_TURN);
    match.view->UpdateLockStatusUI();
    card->UpdateOverlay();
  }
  if (!IsOpponents()) co_await match.Seconds(0.1);
}

void PlayerValues::RecycleCards() {
  for (GameCard* card : CardsInPlay()) card->RecycleCard();
}

bool PlayerValues::CheckLockedCardCount() {
  constexpr size_t tooMany = 4;
  GameCards locked = CardsInHand();
  std::erase_if(locked, [](const GameCard* card) { return !card->IsLocked(); });
  if (locked.size() < tooMany) return false;
  match.view->ShowCardsUnlockedMessage(!IsOpponents());
  for (GameCard* card : locked) card->RemoveLockEffects();
  return true;
}

void PlayerValues::UpdateBurns() {
  for (GameCard& card : playerCards) card.UpdateBurn();
}
