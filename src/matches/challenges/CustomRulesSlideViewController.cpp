#include "matches/challenges/CustomRulesSlideViewController.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "cards/db/DatabaseManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "matches/challenges/AlbumAndCollectionsSelectPopup.h"
#include "matches/challenges/CustomRulesValuePopup.h"
#include "matches/challenges/FriendChallengePopup.h"
#include "matches/challenges/FriendChallengeRulesPopup.h"
#include "ui/images/ImageManager.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

Registered<CustomRulesSlideViewController> registered;
Registered<CustomRuleButton> button;
Registered<FeaturedCollectionSlot> slots;

CustomRulesSlideViewController& MakePanel() {
  return CanvasOverlay::Instance()->Open<CustomRulesSlideViewController>(
      "Friend Battles/CustomRulesSlideView");
}

}  // namespace

void CustomRulesSlideViewController::Bind(Binder& bind) {
  BluePrintSlideViewController::Bind(bind);
  bind("rulesContainer", rulesContainer)("editingButtons", editingButtons)("resetButton", resetButton);
  bind("titleLabel", titleLabel)("featuredTitle", featuredTitle);
  bind.Action("CloseButtonPressed", &CustomRulesSlideViewController::CloseButtonPressed);
  bind.Action("ResetButtonPressed", &CustomRulesSlideViewController::ResetButtonPressed);
  bind.Action("RulesCodeButtonPressed", &CustomRulesSlideViewController::RulesCodeButtonPressed);
  bind.Action("ChallengeButtonPressed", &CustomRulesSlideViewController::ChallengeButtonPressed);
}

void CustomRulesSlideViewController::Open(const CustomerSummary& opponent) {
  auto& panel = MakePanel();
  panel.customerSummary = opponent;
  panel.draft = Customer::Instance()->Get<CustomRulesDraft>();
  panel.Setup();
  panel.SlideView();
}

CustomRulesSlideViewController& CustomRulesSlideViewController::View(const LeagueRules& rules) {
  auto& panel = MakePanel();
  panel.viewingRules = true;
  panel.draft.LoadAsTheyAre(rules);
  // A player who has no draft can go on from these.
  if (auto& own = Customer::Instance()->Get<CustomRulesDraft>(); own.IsEmpty()) own.Load(rules);
  panel.Setup();
  panel.SlideView();
  return panel;
}

void CustomRulesSlideViewController::Setup() {
  if (Customer* player = Customer::Instance(); player && !viewingRules)
    player->Get<CustomRulesDraft>() = draft;
  titleLabel->SetText(Localised::Of(viewingRules ? "Battle rules" : "Custom rules"));
  rulesContainer->GetOrAdd<CanvasGroup>().takesInput = !viewingRules;
  editingButtons->SetActive(!viewingRules);
  resetButton->SetActive(!viewingRules && !draft.IsEmpty());
  featuredTitle->SetActive(!viewingRules || !draft.Featured().empty());
  for (auto* rule : rulesContainer->GetAllInChildren<CustomRuleButton>()) rule->Show(draft, viewingRules);
  for (auto* slot : rulesContainer->GetAllInChildren<FeaturedCollectionSlot>())
    slot->Show(draft, viewingRules);
}

void CustomRulesSlideViewController::RuleButtonPressed(CustomRule::Kind kind) {
  CustomRulesValuePopup::Open(*this, kind);
}

void CustomRulesSlideViewController::CollectionBoostButtonPressed(size_t slot) {
  CustomRulesValuePopup::Open(*this, CustomRule::Boost, slot);
}

void CustomRulesSlideViewController::SelectButtonPressed(size_t slot) {
  AlbumAndCollectionsSelectPopup::Open(*this, slot);
}

void CustomRulesSlideViewController::CloseButtonPressed() {
  if (IsOpen()) SlideView();
}

void CustomRulesSlideViewController::ResetButtonPressed() {
  draft.Clear();
  Setup();
}

void CustomRulesSlideViewController::RulesCodeButtonPressed() { FriendChallengeRulesPopup::Open(*this); }

void CustomRulesSlideViewController::ChallengeButtonPressed() {
  auto* popup = FriendChallengePopup::Open(customerSummary, TQFriendChallenge::Custom, draft.Rules());
  if (popup) popup->sent.Add(this, &CustomRulesSlideViewController::DestroySlideView);
}

// --- Its buttons ---

void CustomRuleButton::Bind(Binder& bind) {
  bind("label", label)("titleLabel", titleLabel);
  bind.Choice("rule", kind,
              {"Rounds", "Turns", "StartingEnergy", "MinimumEnergy", "MaximumEnergy", "EnergyPerTurn",
               "MaxPowerPerTurn", "TurnTime"});
  bind.Action("Pressed", &CustomRuleButton::Pressed);
}

void CustomRuleButton::Show(const CustomRulesDraft& draft, bool viewing) {
  const bool chosen = draft.IsChosen(kind);
  const std::string value = CustomRule::LabelOf(kind, draft.Value(kind));
  const bool standsOut = viewing ? value != CustomRule::LabelOf(kind, CustomRule::Standard(kind)) : chosen;
  titleLabel->Get<Localised>()->Show(CustomRule::Of(kind).title);
  label->SetText(chosen ? value : Localised::Of(CustomRule::Of(kind).unset));
  object().Get<Image>()->SetSprite(standsOut ? "BlueprintSlideView/Selected Container State"
                                             : "BlueprintSlideView/Unselected Container State");
}

void CustomRuleButton::Pressed() {
  object().GetInParent<CustomRulesSlideViewController>()->RuleButtonPressed(kind);
}

void FeaturedCollectionSlot::Bind(Binder& bind) {
  int number = 0;
  bind.Value("slot", number);
  slot = static_cast<size_t>(number);
  bind("selectButton", selectButton)("selectedContainer", selectedContainer);
  bind("albumImage", albumImage)("collectionIcon", collectionIcon);
  bind("nameLabel", nameLabel)("boostLabel", boostLabel);
  bind("boostButton", boostButton);
  bind.Action("SelectPressed", &FeaturedCollectionSlot::SelectPressed);
  bind.Action("BoostPressed", &FeaturedCollectionSlot::BoostPressed);
}

void FeaturedCollectionSlot::Show(const CustomRulesDraft& draft, bool viewing) {
  const auto& featured = draft.Featured();
  const auto collection =
      slot < featured.size() ? DatabaseManager::GetCollectionWithCode(featured[slot].code) : nullptr;
  selectButton->SetActive(!collection && !viewing && slot <= featured.size());
  selectedContainer->SetActive(collection != nullptr);
  if (!collection) return;
  const auto album = collection->IsAlbum() ? collection : DatabaseManager::GetCollection(collection->parent);
  if (album) albumImage->SetSprite("Filtering/" + album->code);
  if (collection->IsAlbum()) {
    ImageManager::ShowShipped(*collectionIcon, "Icons/Album" + collection->code);
  } else {
    ImageManager::LoadImageForKey(collection->GetAsset("team_logo") + "_r", collectionIcon);
  }
  nameLabel->SetText(collection->name);
  const auto boost = static_cast<int>(featured[slot].boost);
  boostButton->SetActive(boost != 0 || !viewing);
  boostLabel->SetText(boost == 0 ? Localised::Of("Select Boost")
                                 : CustomRule::LabelOf(CustomRule::Boost, boost));
}

void FeaturedCollectionSlot::SelectPressed() {
  object().GetInParent<CustomRulesSlideViewController>()->SelectButtonPressed(slot);
}
void FeaturedCollectionSlot::BoostPressed() {
  object().GetInParent<CustomRulesSlideViewController>()->CollectionBoostButtonPressed(slot);
}
