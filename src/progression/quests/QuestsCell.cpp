#include "progression/quests/QuestsCell.h"

#include "account/Currency.h"
#include "account/Customer.h"
#include "app/Localised.h"
#include "app/Numbers.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "engine/ui/Theme.h"
#include "progression/quests/QuestsViewController.h"
#include "services/Services.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/widgets/Countdown.h"

namespace {

Registered<QuestsCell> quests;
Registered<QuestsHeaderCell> headers;
Registered<QuestsWarningHeader> warning;

std::string WarningKey() { return Customer::Instance()->custId + "_showQuestsWarningHeader"; }

void ShowReward(Object& chip, int64_t amount) {
  chip.SetActive(amount > 0);
  chip.Find("amountLabel")->Get<Text>()->SetText(Numbers::Grouped(amount));
}

}  // namespace

void QuestsCell::Bind(Binder& bind) {
  bind("body", body)("icon", icon)("nameLabel", nameLabel)("rewards", rewards);
  bind.Optional("descriptionLabel", descriptionLabel).Optional("progressLabel", progressLabel);
  bind.Optional("progressFill", progressFill).Optional("refreshButton", refreshButton);
  bind.Optional("claimButton", claimButton);
  bind.Action("QuestPressed", std::function([this](Object&) { QuestsViewController::GoTo(quest); }));
  bind.Action("ClaimPressed", std::function([this](Object&) { view->Claim(*this); }));
  bind.Action("RefreshPressed", std::function([this](Object&) { view->AskToRefresh(quest); }));
}

void QuestsCell::SetData(QuestsViewController& newView, const TQQuestDetail& newQuest, bool canRefresh) {
  view = newView;
  quest = newQuest;
  nameLabel->SetText(quest.name);
  icon->object().SetActive(false);
  ImageManager::LoadImageForKey(
      quest.img, icon, [this](const TexturePtr& texture) { icon->object().SetActive(texture != nullptr); });
  for (const char* currency : {Currency::coins, Currency::gems, Currency::seasonPoints}) {
    const int64_t* amount = quest.rewards.currency.Find(currency);
    ShowReward(*rewards->Find(currency), amount ? *amount : 0);
  }
  ShowReward(*rewards->Find("xp"), quest.rewards.xp);
  KillTweens(body);
  body->rect.SetAnchoredPosition({});
  body->rect.SetScale(1);
  body->GetOrAdd<CanvasGroup>().opacity = 1;
  if (claimButton) claimButton->SetInteractable(true);
  if (!descriptionLabel) return;
  descriptionLabel->SetText(quest.description);
  progressLabel->SetText(Numbers::Grouped(quest.progress) + "/" + Numbers::Grouped(quest.threshold));
  progressFill->SetActive(quest.progress > 0);
  progressFill->rect.SetAnchors({0, 0}, {quest.Part(), 1});
  refreshButton->SetActive(canRefresh);
}

void QuestsRow::MoveUp(float way) {
  body->rect.SetAnchoredPosition({0, -way});
  TweenTo(body, Property::AnchoredY, 0, 0.3).Ease(Easing::OutCubic);
}

void QuestsCell::Vanish() {
  TweenTo(body, Property::Scale, 0.9f, 0.25).Ease(Easing::InQuad);
  TweenTo(body->GetOrAdd<CanvasGroup>(), Property::Opacity, 0, 0.25);
}

bool QuestsWarningHeader::IsDue() { return Services::Current().preferences.GetInt(WarningKey(), 1) == 1; }

void QuestsWarningHeader::Bind(Binder& bind) {
  bind("body", body);
  bind.Action("CloseQuestsWarningHeader", [this](Object&) {
    Services::Current().preferences.SetInt(WarningKey(), 0);
    closed();
  });
}

void QuestsHeaderCell::Bind(Binder& bind) {
  bind("body", body)("headerLabel", headerLabel)("clock", clock)("timerLabel", timerLabel);
}

void QuestsHeaderCell::SetData(const std::string& title, int64_t expiration, bool shines) {
  KillTweens(body);
  body->rect.SetAnchoredPosition({});
  headerLabel->Show(title);
  headerLabel->object().Get<Text>()->color = Theme::Get().ColorOf(shines ? ThemeColour("accent") : "ink");
  clock->SetActive(expiration > 0);
  expiration > 0 ? timerLabel->To(expiration) : timerLabel->Stop();
}
