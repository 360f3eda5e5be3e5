#include "account/Customer.h"
#include "engine/ui/ComponentTypes.h"
#include "home/news/FeedCache.h"
#include "ui/effects/FlashShineOccasionally.h"

namespace {

// The way to the news shines when there have been none for a while.
struct NewsShine : FlashShineOccasionally {
  NewsShine() { playsAtOnce = false; }
  void OnEnable() override {
    Customer* player = Customer::Instance();
    playsAtOnce = player && player->Get<FeedCache>().cameAfterQuiet;
    FlashShineOccasionally::OnEnable();
  }
};
Registered<NewsShine> registered;

}  // namespace
