#include "home/news/NewsViewFullScreenViewController.h"

#include "account/Customer.h"
#include "app/Numbers.h"
#include "engine/core/Binder.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Layout.h"
#include "engine/ui/TextLinks.h"
#include "home/news/FeedCache.h"
#include "links/DynamicLinkHandler.h"
#include "services/Services.h"
#include "services/WebAddress.h"
#include "store/RedeemCodeView.h"
#include "store/shop/LoadBuyProductView.h"
#include "ui/effects/GrowFrom.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

Registered<NewsViewFullScreenViewController> registered;

}  // namespace

void NewsViewFullScreenViewController::Open(const FeedItemData& article, const Object* pressed) {
  auto& view = CanvasOverlay::Instance()->Open<NewsViewFullScreenViewController>("News/NewsViewFullScreen");
  view.Initialise(article);
  if (pressed) view.Grow(pressed->rect.WorldRect());
  Customer::Instance()->Get<FeedCache>().MarkAsRead(article);
}

void NewsViewFullScreenViewController::Bind(Binder& bind) {
  bind("headerLabel", headerText)("contentLabel", contentText)("contentLabel", links);
  bind("dateLabel", dateText)("banner", banner)("picture", picture)("text", text);
  bind.Value("linkColor", linkHighlightColor);
  bind.Action("LinkPressed", &NewsViewFullScreenViewController::LinkPressed);
}

void NewsViewFullScreenViewController::Initialise(const FeedItemData& article) {
  std::string content = article.content;
  ReplaceAll(content, "\u200D", "");
  ReplaceAll(content, "<align=\"left\">\n", "<align=\"left\">");
  ReplaceAll(content, "<link", "<u><color=" + linkHighlightColor + "><link");
  ReplaceAll(content, "</link>", "</link></color></u>");
  contentText->SetText(content);
  headerText->SetText(article.title);
  dateText->SetText(Numbers::DayAndMonth(static_cast<int64_t>(article.date / 1000)));
  ImageManager::LoadImageForKey(article.thumbnailUrl, banner);
}

void NewsViewFullScreenViewController::Grow(const Rect& from) {
  constexpr double seconds = 0.35;
  Layout::RebuildNow(object());
  GrowFrom(*picture, from, seconds);
  auto& group = text->GetOrAdd<CanvasGroup>();
  group.opacity = 0;
  TweenTo(group, Property::Opacity, 1, 0.25).Delay(seconds - 0.1);
}

void NewsViewFullScreenViewController::LinkPressed() {
  const std::string address = links->Last();
  const auto link = WebAddress::Parse(address);
  using Action = DynamicLinkHandler::Action;
  switch (link ? DynamicLinkHandler::ActionOf(*link) : Action::None) {
    case Action::None:
      Services::Current().browser.Open(address);
      break;
    case Action::OpenScene:
      Close();
      DynamicLinkHandler::ParseDynamicLink(address);
      break;
    // These open over the article, and what they bring leads back to the news.
    case Action::RedeemCode:
      RedeemCodeView::Open(link->Query("pnData"));
      break;
    case Action::ShowProduct:
    case Action::BuyProduct:
      LoadBuyProductView::ShowViewWithProductCode(link->Query("pnData"), "news");
  }
}
