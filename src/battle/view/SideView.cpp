#include "battle/view/SideView.h"

#include "battle/engine/records/LeagueRules.h"
#include "battle/view/BattlePace.h"
#include "battle/view/FeaturedCollectionView.h"
#include "battle/view/effects/BattleEffect.h"
#include "engine/core/Tweens.h"
#include "engine/data/Unicode.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Theme.h"
#include "social/avatars/AvatarHelper.h"
#include "social/avatars/PlayerNonconImageLoader.h"

namespace {
Registered<SideView> registered;
}

void SideView::Bind(Binder& bind) {
  bind("handSlot", handSlots)("playSlot", playSlots)("deckPlace", deckPlace);
  bind("energyLabel", energyLabel)("energyPerTurnLabel", energyPerTurnLabel);
  bind("powerPerTurnLabel", powerPerTurnLabel)("turnScoreLabel", turnScoreLabel);
  bind("roundScoreLabel", roundScoreLabel)("battery", battery);
  bind("nameLabel", nameLabel)("avatar", avatar)("scoreItems", scoreItems);
  bind("deckPowerEffect", deckPowerEffect)("deckEnergyEffect", deckEnergyEffect);
  bind("energyEffect", energyEffect)("powerEffect", powerEffect)("lockStatus", lockStatus);
  bind("deckSleeveImage", deckSleeveImage)("deckCardBackImage", deckCardBackImage)("tauntSaid", tauntSaid);
}

void SideView::Awake() {
  energyText = energyLabel->object().Get<Text>();
  scoreItems->source = turnScoreLabel->object();
  energyLabel->stepped.Add(this, &SideView::ShowEnergy);
}

void SideView::ShowPlayer(const std::string& nickname, const PlayerData& player) {
  nameLabel->SetText(nickname);
  ShowAvatar(*avatar, player);
  PlayerNonconImageLoader::LoadDeckImagesForPlayer(player, *deckSleeveImage, *deckCardBackImage);
}

void SideView::ShowAvatar(Object& place, const PlayerData& player) {
  auto* picture = place.GetInChildren<AvatarHelper>();
  player.isBot ? picture->LoadAvatarForBot(player.botAvatar) : picture->LoadAvatarForUser(player.custId);
}

void SideView::ShowArena(const RoundLozenge& round) {
  const bool framed = round.albumKey == "ARTS";
  for (const auto& slot : playSlots) {
    auto* image = slot->Child("slotImage")->Get<Image>();
    image->SetSprite(framed ? "Game/artsSlot" : "Game/baseSlot");
    image->object().rect.SetOffsets({framed ? -10.0f : 0.0f, 0}, {framed ? 10.0f : 0.0f, 0});
    slot->GetInChildren<FeaturedCollectionView>()->Show(round);
  }
}

void SideView::CollectScore(int score) {
  constexpr double burst = 0.1;  // seconds, whatever the score
  const int items = static_cast<int>(std::lround(std::abs(score) / 5.0));
  if (items == 0) return;
  scoreItems->emissionRate = burst / items;
  scoreItems->CollectItem(items, true);
}

void SideView::HitDeck(int value, bool power) {
  (power ? deckPowerEffect : deckEnergyEffect)->PlayEffect(value);
  TweenTo(deckPlace, Property::Scale, 1.14f, 0.28).Ease(Easing::InSine).OnComplete([this] {
    TweenTo(deckPlace, Property::Scale, 1, 0.28).Ease(Easing::InSine);
  });
}

void SideView::TakeHit(int score) {
  const float strength = std::min(static_cast<float>(std::abs(score)) / 250, 1.0f);
  if (strength == 0) return;
  BattleEffect::Play("hit", *avatar);
  Punch(avatar, Property::Scale, 0.4f * strength, 1, 2, 0.35f);
  Shake(avatar, Property::AnchoredPosition, Vec3{14, 14, 0} * strength, 0.8, 20);
}

void SideView::UpdateManaBar(const PlayerValues& values) {
  using GameState = MatchState::GameState;
  const MatchState& match = values.match;
  cap = match.energyCap < LeagueRules::noCap ? match.energyCap : 0;
  floor = match.gameState <= GameState::ON_DRAW_ABILITIES ? match.minimumEnergy : 0;
  energyLabel->suffix = cap > 0 ? fmt::format("/{}", cap) : "";
  const bool recycling = match.gameState == GameState::RECYCLING_CARDS;
  energyLabel->CountTo(recycling ? values.energyStartOfTurn : values.CurrentEnergy(),
                       BattlePace::countNumber);
  energyPerTurnLabel->CountTo(values.DeltaEnergyPerTurn(), BattlePace::countNumber);
  powerPerTurnLabel->CountTo(values.DeltaPowerPerTurn(), BattlePace::countNumber);
}

// Out of its range, the number warns.
void SideView::ShowEnergy(float energy) {
  const bool inRange = energy >= static_cast<float>(floor) && (cap == 0 || energy <= static_cast<float>(cap));
  energyText->color = inRange ? Color::White() : Theme::Get().ColorOf("danger");
  battery->fillAmount = cap > 0 ? std::clamp(energy / static_cast<float>(cap), 0.0f, 1.0f) : 1;
}

void SideView::UpdateTurnScore(const PlayerValues& values) {
  int score = values.DeltaPowerPerTurn();
  for (const GameCard* card : values.CardsInPlay()) {
    if (card->isFaceUp || !values.IsOpponents()) score += card->GetCurrentPower();
  }
  turnScoreLabel->CountTo(score, BattlePace::countNumber);
}

void SideView::Preview(const GameCard& card) {
  energyLabel->CountTo(energyLabel->Value() - card.GetCurrentEnergy(), BattlePace::preview);
  turnScoreLabel->CountTo(turnScoreLabel->Value() + card.GetCurrentPower(), BattlePace::preview);
}

Object* SideView::ObjectOf(const BaseTargetable& target, const AbilityEffect& effect) const {
  using enum BaseTargetable::ITargetableType;
  switch (target.GetTargetType()) {
    case PlaySlot:
      return playSlots.at(target.Slot());
    case Deck:
      return deckPlace;
    case PPT:
      return &powerPerTurnLabel->object();
    case EPT:
      return effect.Kind() == AbilityEffectEnum::ENERGY_TURN ? &energyPerTurnLabel->object()
                                                             : &battery->object();
    default:
      return nullptr;
  }
}

Object& SideView::PlaceOf(const GameCard& card) const {
  if (card.position == CardPosition::IN_PLAY) return *playSlots.at(static_cast<size_t>(card.inPlaySlot));
  if (card.position == CardPosition::IN_HAND)
    return *handSlots.at(std::clamp<size_t>(card.positionIndex, 0, handSlots.size() - 1));
  return *deckPlace;
}
