#include "store/shop/ShopCellView.h"

#include "account/Customer.h"
#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "progression/tasks/TasksManager.h"
#include "store/rewards/RewardChannels.h"
#include "store/rewards/RewardsPopup.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/widgets/Countdown.h"

namespace {

Registered<ShopCellView> registered;
Registered<ShopHeaderCellViewV2> header;
Registered<ShopBannerCellController> banners;
Registered<ShopDailyRewardCell> dailyReward;

constexpr float gap = 20;

constexpr const char *yellow = "#FFFFFF #FEEBA4", *pink = "#FFFFFF #FFCDFE", *blue = "#FFFFFF #CDEAFF";
struct Section {
  const char *category, *background, *icon, *title;
};
constexpr Section sections[] = {{"COINS", "Coins", "Shop/Coin Header Icon", yellow},
                                {"GEMS", "Gems", "Shop/Gem Header Icon", pink},
                                {"FEATURED", "Featured", "Shop/Headers/Featured Header Icon", yellow},
                                {"THEMES", "Generic", "Shop/Headers/Themes Header Icon", blue}};
constexpr Section packs = {"", "Generic", "Shop/Headers/Packs Header Icon", blue};

}  // namespace

void ShopCellView::Bind(Binder& bind) { bind("cell", rowCellViews); }

void ShopCellView::Awake() {
  for (const auto& cell : rowCellViews)
    cell->pressed.Add(this, [this](const RWProduct& product) { pressed(product); });
}

void ShopCellView::SetData(const std::vector<RWProduct>& products, int perRow) {
  const float width = 1 / static_cast<float>(perRow);
  for (size_t i = 0; i < rowCellViews.size(); ++i) {
    Object& cell = rowCellViews[i]->object();
    cell.SetActive(i < products.size());
    if (i >= products.size()) continue;
    const auto place = static_cast<float>(i);
    cell.rect.SetAnchors({place * width, 0}, {(place + 1) * width, 1});
    // Where the operator wants it so, an offer leaves the upper part of its row to its picture.
    if (perRow == 1 && AppStaticData::Get().useOtherSpecialShopCell())
      cell.rect.SetAnchors({0, 0}, {1, 0.83f});
    cell.rect.SetOffsets({gap * place * width, 0}, {-gap * (1 - (place + 1) * width), 0});
    rowCellViews[i]->hasRoom = perRow == 2;
    rowCellViews[i]->SetData(products[i]);
  }
}

void ShopDailyRewardCell::Bind(Binder& bind) {
  bind("rewardImage", rewardImage)("ready", ready)("waiting", waiting)("countdown", countdown)("handPointer",
                                                                                               handPointer);
  bind.Action("DailyRewardPressed", [](Object&) { RewardsPopup::Open(RewardsPopup::Daily); });
}

void ShopDailyRewardCell::Awake() {
  countdown->over.Add(this, [this] { After(1, [] { Customer::Instance()->Get<RewardChannels>().Load(); }); });
}

void ShopDailyRewardCell::RefreshCellView() {
  Customer* player = Customer::Instance();
  if (!player) return;
  const auto& channels = player->Get<RewardChannels>();
  if (!channels.daily) return;
  ready->SetActive(channels.DailyReady());
  waiting->SetActive(!channels.DailyReady());
  // New players are shown where: one of their first quests asks for it.
  auto& quests = player->Get<TasksManager>().quests;
  const TQQuestDetail* quest = quests ? quests->Find(FirstSteps::claimDaily) : nullptr;
  handPointer->SetActive(channels.DailyReady() && quest && !quest->IsCompleted());
  channels.DailyReady() ? countdown->Stop() : countdown->To(channels.daily->nextReward / 1000);
  ImageManager::LoadImageForKey(channels.daily->PictureOfDay(channels.daily->number), rewardImage);
}

void ShopHeaderCellViewV2::Bind(Binder& bind) {
  bind("headerBackground", headerBackground)("headerIcon", headerIcon)("titleLabel", titleLabel);
  bind("hintLabel", hintLabel)("infoButton", infoButton);
  bind.Action("InfoPressed", [this](Object&) { infoPressed(); });
}

void ShopHeaderCellViewV2::SetupHeaderCell(const ShopCategory& category, const std::string& hint,
                                           bool hasInfo) {
  const auto* found = std::ranges::find(sections, category.code, &Section::category);
  const Section& section = found == std::end(sections) ? packs : *found;
  headerBackground->SetSprite(fmt::format("Shop/Headers/{} Header Background", section.background));
  headerIcon->SetSprite(section.icon);
  titleLabel->SetGradient(section.title);
  titleLabel->SetText(category.name);
  hintLabel->SetText(hint);
  infoButton->SetActive(hasInfo);
}
