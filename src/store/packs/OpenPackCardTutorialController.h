#pragma once
#include <functional>
#include <string>

#include "engine/core/Object.h"

struct RWCardModel;

// Explains to a new player what is special about a card out of a pack. Each tutorial is shown once.
class OpenPackCardTutorialController : public Component {
 public:
  // Keeps the tutorial that the card gets; false when there is none.
  bool CheckToShowTutorialForCard(const RWCardModel& card);
  bool HasTutorial() const { return !tutorialKeyToShow.empty(); }
  // After so many seconds, which the card has to be seen by itself.
  void ShowTutorialForCard(double delay, std::function<void()> closed);

  // The key of a card's tutorial, of which the player owns so many copies; empty for none.
  static std::string TutorialFor(const RWCardModel& card, int copies,
                                 const std::function<bool(const std::string& key)>& wasShown);

 private:
  std::string tutorialKeyToShow;
  static void ShowPage(const std::string& key, std::function<void()> closed);
};
