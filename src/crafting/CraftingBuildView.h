#pragma once
#include <set>

#include "cards/lists/CardCollectionViewController.h"
#include "crafting/formulas/CraftingRecords.h"

class Button;
class DeckSelectedCardCell;
class Image;
class TarvoRawImage;
class Text;
class TweenPlayer;

// The crafting builder: nine places above, the player's spare cards below. With nine cards chosen the backend
// says what they become and how long it takes.
class CraftingBuildView : public CardCollectionViewController {
 public:
  static constexpr int CRAFTING_SIZE = 9;
  Event<> finished;  // the player leaves, with a card in the making or without

  void Open(int generator);  // 0 for none

  int CountOfSameCardInList(int cmid) const;
  bool CheckIfNineCardsAdded() const { return Chosen() == CRAFTING_SIZE; }
  void AddCardToCraftingCardsList(const CardModel& card);
  void RemoveCardFromCraftingCardsList(int cmid);
  // Protected cards that may be used this time.
  bool IsReleased(int cmid) const { return releasedCards.contains(cmid); }
  void Release(int cmid);

  std::unique_ptr<CardListPipeline> CreatePipeline() override;
  SortCondition FirstOrder() const override { return SortCondition::NUMBEROWNED; }
  void ShowEmptyState() override;
  void CardsShown() override;

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  std::array<CardModel, CRAFTING_SIZE> craftingCardModels;  // null: an empty place
  std::set<int> releasedCards;
  int craftingGenerator = 0;
  std::optional<FusionMatchResponse> fusionMatchResponse;  // for the cards chosen now
  int matchesAsked = 0;
  bool waitsForMatch = false;
  RoutineHandle making;
  bool maybeMade = false;  // no answer came: the craft may have begun

  std::vector<Ref<DeckSelectedCardCell>> places;
  Ref<Button> makeButton, autoCompleteButton, clearAllButton;
  Ref<TweenPlayer> makePulse;
  Ref<Image> generatorImage, fillImage;
  Ref<TarvoRawImage> borderImage, rarityImage;
  Ref<Text> progressLabel, requiredTimeLabel, rarityLabel;
  Ref<Object> matchLoadingIndicator;

  void Explain();

  int Chosen() const;
  std::vector<std::string> Codes() const;
  void ChoiceChanged();
  void ShowChoice();
  void StartFusionMatchRequest();
  void ShowMatch();
  void OfferDuplicates();

  CardModel NextToFill() const;
  void AutoCompleteDeckButtonPressed();
  void ClearAllSelectedCardsButtonPressed();
  void BackButtonPressed();
  void LeaveCraftBuilding();

  void MakeButtonPressed();
  Routine Make();
  Routine StartFusion(FusionMatchResponse match);
  bool NeedsWarning() const;
};
