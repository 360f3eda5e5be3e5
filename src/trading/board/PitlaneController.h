#pragma once
#include "cards/filters/FilteredList.h"
#include "engine/ui/ListView.h"
#include "trading/board/CommunityController.h"
#include "ui/navigation/TabBarController.h"

class Button;
class EmptyStateHelper;
class FiltersContainerPanel;
class SearchContainerController;
class Text;

// The trading post: cards that players look for, and those they offer. A trade starts from each.
class PitlaneController : public Component, public ListSource, public TabBarDelegate, public FilteredList {
 public:
  void PitlaneCardPressed(const RWPitlaneMessage& post);

  void TabBarButtonPressed(int tab) override;
  void FiltersChanged() override { ShowOthers(); }
  bool CanSortBy(SortCondition) const override { return false; }  // the newest come first
  int GetNumberOfCells(ListView&) override { return static_cast<int>(posts.size()); }
  float GetCellViewSize(ListView&, int) override { return 306; }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;

  void Bind(Binder& bind) override;
  void Start() override;
  void OnEnable() override;

 private:
  using Kind = RWPitlaneMessage::Kind;

  Ref<ListView> scroller;
  Ref<SearchContainerController> searchContainer;
  Ref<FiltersContainerPanel> filtersContainerPanel;
  Ref<EmptyStateHelper> emptyState;
  Ref<Object> waiting, zoomView;
  Ref<Button> postButton, reloadButton;
  Ref<Text> postLabel, reloadLabel;
  Kind shownKind = Kind::Want;
  std::vector<RWPitlaneMessage> posts;  // as they are shown; the board may have changed since

  CommunityController& Board() const;
  void CountNewPosts();
  void Reload();
  void ShowOthers();  // from the first on
  void GoToNewPosts();
  std::string SearchedText() const;
  std::vector<RWPitlaneMessage> FilterPosts();
  void CheckTimerForCurrentTab();
  void StartCreatingPostButtonPressed();
};
