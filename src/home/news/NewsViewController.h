#pragma once
#include "cards/model/FeedItemData.h"
#include "engine/ui/ListView.h"
#include "ui/navigation/TabBarController.h"

class EmptyStateHelper;
class TarvoRawImage;
class Text;

// The news: the newest post as a cover, the others as rows below.
class NewsViewController : public Component, public ListSource, public TabBarDelegate {
 public:
  int GetNumberOfCells(ListView&) override { return static_cast<int>(feedItems.size()); }
  float GetCellViewSize(ListView&, int dataIndex) override { return dataIndex == 0 ? 680 : 300; }
  CellView* GetCellView(ListView& list, int dataIndex, int cellIndex) override;
  void TabBarButtonPressed(int tab) override;

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<ListView> scroller;
  Ref<Object> tabBar, emptyState, tryAgain, loadingSpinner;
  std::vector<FeedItemData> feedItems;
  MediaType shown = MediaType::News;
  std::optional<bool> loaded;  // whether all could be; nobody knows yet at first
  void Load();
  void SetupNewsView();
};

class NewsItemCellView : public CellView {
 public:
  void SetData(const FeedItemData& post);
  void RefreshCellView() override;  // it may have been read
  void Bind(Binder& bind) override;

 private:
  FeedItemData data;
  Ref<Text> titleText, dateText;
  Ref<TarvoRawImage> image;
  Ref<Object> newTag, videoMark;
  void NewsItemButtonPressed();
};
