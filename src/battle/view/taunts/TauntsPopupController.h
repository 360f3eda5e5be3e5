#pragma once
#include "battle/view/taunts/TauntBubble.h"
#include "cards/db/DatabaseManager.h"
#include "engine/ui/ScrollView.h"
#include "ui/navigation/BackHandler.h"

// The player's taunts by category, to choose one from. Those said most often have a tab of their own.
class TauntsPopupController : public BackHandler {
 public:
  Event<const TQNonCon&> chosen;  // once the picker is out of the way

  TauntsPopupController() : BackHandler(Rank::Popup) {}
  void LoadTauntsPopup();
  void CloseButtonPressed() { SlideOut({}); }
  void TauntCategorySelected(const std::string& category);

  void Bind(Binder& bind) override;
  void BackPressed() override { CloseButtonPressed(); }

 private:
  Ref<Object> container, categoriesContainer, imageTauntsPanel;
  std::vector<Ref<Object>> textTauntsPanels;  // top, middle, bottom
  Ref<ScrollView> categoriesScrollView, tauntsScrollView;
  std::vector<std::pair<std::string, int>> popularTaunts;  // key and how often it was said; most often first

  void ReadPopularTaunts();
  void CountTaunt(const std::string& key);
  void BuildCategories();
  void AddCategory(const std::string& category);
  NonConList TauntsOf(const std::string& category) const;
  void ShowTaunts(const NonConList& taunts);
  void ShowMyTaunt(const TQNonCon& taunt);
  void SlideOut(std::function<void()> then);
};
