#pragma once
#include "cards/decks/DeckStats.h"
#include "ui/popups/Popup.h"

class EnergyCurve;
class Image;
class PieChart;
class Text;

// Shows what a deck is made of, so that the player can judge it.
class DeckStatsView : public Popup {
 public:
  static void Open(const CardList& deck);  // nulls are empty slots
  void Bind(Binder& bind) override;

 private:
  Ref<EnergyCurve> energyCurve;
  Ref<Text> powerPerEnergyLabel, cheapestTitle, mostExpensiveTitle;
  Ref<PieChart> rarityChart, albumChart;
  Ref<Object> raritySection, albumSection, synergySection, rarityRows, albumRows, breakdownRows, synergyRows,
      cheapestRows, mostExpensiveRows;
  std::optional<DeckStats> stats;

  void SetupDeckStatsView();
  Image& AddRow(Object& rows, const std::string& text, int count, const std::string& sprite);
  void AddCard(Object& rows, const RWCardModel& card);
  void AddAlbum(const std::string& code, const DeckStats::ByCollection& collections);
  void ShowHand(Object& rows, Text& title, const char* key, const CardList& hand);
  void Explain(const char* title, const char* text);
  void ExplainSpread(const char* title, const Spread& spread);
};
