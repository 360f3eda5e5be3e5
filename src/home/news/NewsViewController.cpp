#include "home/news/NewsViewController.h"

#include "account/Customer.h"
#include "app/Numbers.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "home/news/FeedCache.h"
#include "home/news/NewsViewFullScreenViewController.h"
#include "services/Services.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"

namespace {
Registered<NewsViewController> registered;
Registered<NewsItemCellView> cells;
}  // namespace

void NewsViewController::Bind(Binder& bind) {
  bind("scroller", scroller)("tabBar", tabBar)("emptyState", emptyState);
  bind("tryAgain", tryAgain)("loadingSpinner", loadingSpinner);
  bind.Action("Load", &NewsViewController::Load);
}

void NewsViewController::Start() {
  scroller->SetSource(*this);
  Customer::Instance()->Get<FeedCache>().changed.Add(this, &NewsViewController::SetupNewsView);
  Load();
}

// Also what was changed since.
void NewsViewController::Load() {
  loaded.reset();
  SetupNewsView();
  Customer::Instance()->Get<FeedCache>().GetNews(0).Then(this, [this](bool all) {
    loaded = all;
    SetupNewsView();
  });
}

void NewsViewController::SetupNewsView() {
  const FeedCache& news = Customer::Instance()->Get<FeedCache>();
  feedItems = news.GetFeed(shown);
  tabBar->SetActive(shown == MediaType::Video || !news.GetFeed(MediaType::Video).empty());
  loadingSpinner->SetActive(feedItems.empty() && !loaded);
  emptyState->SetActive(feedItems.empty() && loaded == true);
  tryAgain->SetActive(feedItems.empty() && loaded == false);
  scroller->ReloadData(true);
}

void NewsViewController::TabBarButtonPressed(int tab) {
  shown = tab == 1 ? MediaType::Video : MediaType::News;
  scroller->SetListPosition(0);
  SetupNewsView();
}

CellView* NewsViewController::GetCellView(ListView& list, int dataIndex, int) {
  auto& cell = list.TakeCell<NewsItemCellView>(dataIndex == 0 ? "News/NewsLead" : "News/NewsCell");
  cell.SetData(feedItems[static_cast<size_t>(dataIndex)]);
  return &cell;
}

void NewsItemCellView::Bind(Binder& bind) {
  bind("titleLabel", titleText)("dateLabel", dateText)("image", image)("newTag", newTag);
  bind("videoMark", videoMark);
  bind.Action("NewsItemButtonPressed", &NewsItemCellView::NewsItemButtonPressed);
}

void NewsItemCellView::SetData(const FeedItemData& post) {
  data = post;
  titleText->SetText(post.title);
  dateText->SetText(Numbers::DayAndMonth(static_cast<int64_t>(post.date / 1000)));
  videoMark->SetActive(post.mediaType == MediaType::Video);
  ImageManager::LoadImageForKey(post.thumbnailUrl, image);
  RefreshCellView();
}

void NewsItemCellView::RefreshCellView() {
  newTag->SetActive(Customer::Instance()->Get<FeedCache>().IsNew(data));
}

void NewsItemCellView::NewsItemButtonPressed() {
  if (data.mediaType == MediaType::Video) {
    Services::Current().browser.Open(data.content);
  } else {
    NewsViewFullScreenViewController::Open(data, image->object().Parent());
  }
}
