#include "collection/decks/EnergyCurve.h"

#include "cards/decks/DeckStats.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"

namespace {
Registered<EnergyCurve> registered;
}

void EnergyCurve::Bind(Binder& bind) {
  bind("bar", bars)("count", counts)("averageEnergy", averageEnergy)("averagePower", averagePower);
}

void EnergyCurve::Show(const CardList& deck) {
  std::vector<int> ofEnergy(bars.size());
  for (const CardModel& card : deck)
    if (card) ++ofEnergy[static_cast<size_t>(std::clamp(card->energy, 0, static_cast<int>(bars.size()) - 1))];
  const int most = std::max(4, std::ranges::max(ofEnergy));
  for (size_t i = 0; i < bars.size(); ++i) {
    const float height = static_cast<float>(ofEnergy[i]) / static_cast<float>(most);
    KillTweens(bars[i]);
    TweenTo(bars[i], Property::AnchorMax, {1, std::max(height, 0.04f)}, 0.3);
    counts[i]->SetText(ofEnergy[i] == 0 ? "" : std::to_string(ofEnergy[i]));
  }
  const DeckStats stats(deck);
  averageEnergy->SetText(stats.AverageEnergy());
  averagePower->SetText(stats.AveragePower());
}
