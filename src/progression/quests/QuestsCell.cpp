#include "progression/quests/QuestsCell.h"

#include <set>

#include "account/Customer.h"
#include "app/Localised.h"
#include "app/Numbers.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/SceneChange.h"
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

// Each of them is seen to finish once.
struct SeenToFinish {
  std::set<std::string> codes;
};

}  // namespace

void QuestsCell::Bind(Binder& bind) {
  bind("body", body)("icon", icon)("nameLabel", nameLabel)("rewards", rewards);
  bind.Optional("descriptionLabel", descriptionLabel).Optional("progressLabel", progressLabel);
  bind.Optional("progressFill", progressFill).Optional("refreshButton", refreshButton);
  bind.Optional("claimButton", claimButton).Optional("completeBar", completeBar);
  bind.Action("QuestPressed", std::function([this](Object&) { view->QuestPressed(quest); }));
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
  for (const auto& chip : rewards->Children()) {
    const int64_t* found = quest.rewards.currency.Find(chip->name);
    const int64_t amount = chip->name == "xp" ? quest.rewards.xp : found ? *found : 0;
    chip->SetActive(amount > 0);
    chip->Find("amountLabel")->Get<Text>()->SetText(Numbers::Grouped(amount));
  }
  KillTweens(body);
  body->rect.SetAnchoredPosition({});
  body->rect.SetScale(1);
  body->GetOrAdd<CanvasGroup>().opacity = 1;
  claimButton ? ShowReward() : ShowProgress(canRefresh);
}

void QuestsCell::ShowProgress(bool canRefresh) {
  descriptionLabel->SetText(quest.description);
  progressLabel->SetText(Numbers::Grouped(quest.progress) + "/" + Numbers::Grouped(quest.threshold));
  progressFill->SetActive(quest.progress > 0);
  progressFill->rect.SetAnchors({0, 0}, {quest.Part(), 1});
  refreshButton->SetActive(canRefresh);
}

void QuestsCell::ShowReward() {
  finishing.Stop();
  claimButton->SetInteractable(true);
  claimButton->object().rect.SetScale(1);
  rewards->SetActive(true);
  completeBar->SetActive(false);
  if (!Customer::Instance()->Get<SeenToFinish>().codes.contains(quest.code))
    finishing = StartRoutine(Finish());
}

// The bar fills and folds away, and the reward takes its place.
Routine QuestsCell::Finish() {
  Object& button = claimButton->object();
  button.rect.SetScale(0);
  rewards->SetActive(false);
  completeBar->SetActive(true);
  completeBar->rect.SetScale(1);
  progressFill->rect.SetAnchors({0, 0}, {0.5f, 1});
  co_await Until([this] { return !world().Get<SceneChange>().Covers(); });
  co_await TweenTo(progressFill, Property::AnchorMax, Vec2{1, 1}, 0.5).Ease(Easing::OutQuart);
  co_await Seconds(0.4);
  Customer::Instance()->Get<SeenToFinish>().codes.insert(
      quest.code);  // a list that is read anew begins again
  co_await TweenTo(completeBar, Property::ScaleY, 0, 0.15).Ease(Easing::InQuad);
  completeBar->SetActive(false);
  rewards->SetActive(true);
  TweenTo(button, Property::Scale, 1, 0.5).Ease(Easing::OutBounce);
}

void QuestsCell::Vanish() {
  TweenTo(body, Property::Scale, 0.9f, 0.25).Ease(Easing::InQuad);
  TweenTo(body->GetOrAdd<CanvasGroup>(), Property::Opacity, 0, 0.25);
}

bool QuestsWarningHeader::IsDue() { return Services::Current().preferences.GetInt(WarningKey(), 1) == 1; }

void QuestsWarningHeader::Bind(Binder& bind) {
  bind.Action("CloseQuestsWarningHeader", [this](Object&) {
    Services::Current().preferences.SetInt(WarningKey(), 0);
    closed();
  });
}

void QuestsHeaderCell::Bind(Binder& bind) {
  bind("headerLabel", headerLabel)("clock", clock)("doneSign", doneSign)("timerLabel", timerLabel);
}

void QuestsHeaderCell::SetData(const std::string& title, int64_t expiration, bool shines, bool isDone) {
  headerLabel->Show(title);
  headerLabel->object().Get<Text>()->color = Theme::Get().ColorOf(shines ? ThemeColour("accent") : "ink");
  clock->SetActive(expiration > 0);
  doneSign->SetActive(isDone);
  expiration > 0 ? timerLabel->To(expiration) : timerLabel->Stop();
}
