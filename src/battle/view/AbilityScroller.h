#pragma once
#include "battle/engine/rules/GameCard.h"
#include "battle/view/CellAlignment.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

// One line of an effect list: all effects of one kind and duration that come from one card.
struct CardEffect {
  enum class EffectType { ARENA_BOOST = 0, TOTAL_BURN = 1, ABILITY = 2, ABILITY_PLAYER = 3 };
  EffectType type;
  std::optional<AbilityEffect> ability;  // one that stands for them; a copy, as the list outlives it
  int value = 0;
  bool isDebuff = false;

  using List = std::vector<CardEffect>;
  static List OfCard(const GameCard& card);
  // In the order of the effects, the good ones first.
  static List Consolidate(const std::vector<const AbilityEffect*>& effects, EffectType type);
};

// What acts on a card or on a side's counter, as a list: the good first, then the bad.
class AbilityScroller : public Component, public ListSource {
 public:
  void LoadCardData(const GameCard& card) { Load(CardEffect::OfCard(card)); }
  void LoadPlayerData(const std::vector<const AbilityEffect*>& effects) {
    Load(CardEffect::Consolidate(effects, CardEffect::EffectType::ABILITY_PLAYER));
  }
  void Clear() { Load({}); }
  bool Empty() const { return rows.empty(); }

  int GetNumberOfCells(ListView&) override { return static_cast<int>(rows.size()); }
  float GetCellViewSize(ListView&, int dataIndex) override { return rows[dataIndex].effect ? 128.0f : 64.0f; }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  void Bind(Binder& bind) override;

 private:
  struct Row {
    std::optional<CardEffect> effect;  // none: a header
    bool isDebuff;
  };
  std::vector<Row> rows;
  Ref<ListView> scroller;
  CellAlignment cellAlignment = CellAlignment::TOP;
  bool older = false;  // its cells have a picture behind them, not signs

  void Load(const CardEffect::List& cardEffects);
};

class AbilityEffectCellViewV2 : public CellView {
 public:
  void SetEffect(const CardEffect& effect);
  void Bind(Binder& bind) override;

 private:
  Ref<Image> icon, perTurnMark;
  Ref<Text> titleLabel, durationLabel, valueLabel;
};

class AbilityEffectCellView : public CellView {
 public:
  void SetEffect(const CardEffect& effect);
  void Bind(Binder& bind) override;

 private:
  Ref<Image> background;
  Ref<Text> effectLabel, durationLabel, titleLabel, valueLabel;
};

class AbilityEffectV2Header : public CellView {
 public:
  void SetDisplay(bool negative);
  void Bind(Binder& bind) override;

 private:
  Ref<Text> headerText;
};
