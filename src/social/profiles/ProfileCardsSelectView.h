#pragma once
#include "cards/lists/CardCollectionViewController.h"

// The player's cards, to choose a favourite for the profile.
class ProfileCardsSelectView : public CardCollectionViewController {
 public:
  static ProfileCardsSelectView& Open(const std::vector<std::string>& favourites);

  Event<const CardModel&> picked;
  bool IsFavourite(const RWCardModel& card) const { return std::ranges::count(favourites, card.code) > 0; }

  void ZoomInOnCardModel(const CardModel& card) override;

 private:
  std::vector<std::string> favourites;  // codes
};
