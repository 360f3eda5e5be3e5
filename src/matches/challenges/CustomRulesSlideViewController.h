#pragma once
#include "account/CustomerSummary.h"
#include "engine/ui/Text.h"
#include "matches/challenges/CustomRulesDraft.h"
#include "ui/navigation/BluePrintSlideViewController.h"

class Image;

// The panel in which a player makes the rules of a friend battle and sends the challenge, or looks at those
// of a battle that a friend proposes.
class CustomRulesSlideViewController : public BluePrintSlideViewController {
 public:
  // The draft that the player has left, to challenge a friend by it.
  static void Open(const CustomerSummary& opponent);
  static CustomRulesSlideViewController& View(const LeagueRules& rules);

  CustomRulesDraft draft;
  void Setup();  // after every change of the draft
  void RuleButtonPressed(CustomRule::Kind kind);
  void SelectButtonPressed(size_t slot);  // chooses the collection
  void CollectionBoostButtonPressed(size_t slot);
  void CloseButtonPressed();

  void Bind(Binder& bind) override;

 private:
  Ref<Object> rulesContainer, editingButtons, resetButton, featuredTitle;
  Ref<Text> titleLabel;
  CustomerSummary customerSummary;  // who is to be challenged
  bool viewingRules = false;

  void ResetButtonPressed();
  void RulesCodeButtonPressed();
  void ChallengeButtonPressed();
};

// One rule of the panel: what it is about, and what is chosen.
class CustomRuleButton : public Component {
 public:
  CustomRule::Kind kind = CustomRule::Rounds;
  void Show(const CustomRulesDraft& draft, bool viewing);  // then only what is changed stands out
  void Bind(Binder& bind) override;

 private:
  Ref<Text> label;
  Ref<Object> titleLabel;
  void Pressed();
};

// A place for a collection whose cards are worth more, or less, in the battle.
class FeaturedCollectionSlot : public Component {
 public:
  size_t slot = 0;
  void Show(const CustomRulesDraft& draft, bool viewing);
  void Bind(Binder& bind) override;

 private:
  Ref<Object> selectButton, selectedContainer, boostButton;
  Ref<Image> albumImage, collectionIcon;
  Ref<Text> nameLabel, boostLabel;
  void SelectPressed();
  void BoostPressed();
};
