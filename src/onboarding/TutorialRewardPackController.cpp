#include "onboarding/TutorialRewardPackController.h"

#include <algorithm>

#include "app/AnalyticsManager.h"
#include "app/Localised.h"
#include "app/RemoteConfigVariablesManager.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Templates.h"
#include "onboarding/FirstRun.h"
#include "onboarding/GameIntroController.h"
#include "onboarding/InitialPack.h"
#include "progression/tasks/TaskRequests.h"
#include "services/Services.h"
#include "store/packs/OpenPackData.h"
#include "store/shop/PackFan.h"
#include "ui/effects/AlbumsData.h"

namespace {
Registered<TutorialRewardPackController> registered;
constexpr double leaveSeconds = 0.35;
}  // namespace

void TutorialRewardPackController::Bind(Binder& bind) {
  bind("fan", fan)("burst", burst)("albumLabel", albumLabel)("options", options)("claimButton", claimButton);
  bind("bubble", bubble)("bubbleText", bubbleText)("panel", panel);
  bind.Action("ClaimPressed", &TutorialRewardPackController::ClaimPressed);
}

void TutorialRewardPackController::Start() { StartRoutine(Load()); }

Routine TutorialRewardPackController::Load() {
  {
    const LoadingView loading;
    while (table.packs.empty()) {
      const auto packs = Services::Current().database.Reference("starter_packs").Read();
      co_await loading.For(packs);
      if (!packs.Ready()) co_return world().scenes.Load("AppLaunchScene");
      packs.Value().Exists() ? Populate(table, packs.Value().value) : void();
      if (table.packs.empty()) co_await Seconds(2);
    }
  }
  // The short road has three games only.
  constexpr size_t wonInThree = 7;
  if (RemoteConfigVariablesManager::GetBoolVariable("tutorial3StarterPack") &&
      table.won.size() > wonInThree) {
    table.won.resize(wonInThree);
    bubbleText->Show("You've won 7 cards. Now pick your first pack!");
  }
  for (size_t option = 0; option < table.packs.size(); ++option) {
    Object& made = Templates::Create("Packs/StarterOption", *options);
    made.name = table.packs[option].album;
    made.Find("pack")->Get<Image>()->SetSprite("Packs/" + table.packs[option].album);
    made.Get<Button>()->clicked.Add(this, [this, option] { Choose(option); });
  }
  const int before = FirstRun::Get().starterPack;
  const auto known = std::ranges::find(table.packs, before, &StarterPacks::Pack::task);
  Choose(known == table.packs.end() ? 0 : static_cast<size_t>(known - table.packs.begin()));
  if (before != 0) co_await ClaimPack(before);
}

void TutorialRewardPackController::Choose(size_t option) {
  if (packClaimed) return;
  chosen = option;
  const StarterPacks::Pack& pack = table.packs[option];
  for (size_t i = 0; i < options->ChildCount(); ++i) {
    options->Child(i).Find("frame")->SetActive(i == option);
    TweenTo(options->Child(i), Property::Scale, i == option ? 1.08f : 0.95f, 0.15);
  }
  albumLabel->Show(pack.title);
  TweenTo(burst, &Image::color, AlbumsData::ColourOf(pack.album, AlbumsData::Shade::Light), 0.25);
  const auto card = [&](size_t fromTheEnd) {
    return DatabaseManager::GetCardModelWithCode(pack.cards[pack.cards.size() - fromTheEnd]);
  };
  fan->object().SetActive(true);
  if (pack.cards.size() >= 3) fan->Show("Sprites/Packs/" + pack.album, {card(3), card(2), card(1)});
}

void TutorialRewardPackController::ClaimPressed() {
  if (!packClaimed && !table.packs.empty()) StartRoutine(ClaimPack(table.packs[chosen].task));
}

// The stage belongs to the pack that was taken.
void TutorialRewardPackController::StepAside(bool aside) {
  TweenTo(bubble, Property::AnchoredY, aside ? 400 : -76, leaveSeconds).Ease(Easing::InOutQuad);
  TweenTo(panel, Property::AnchoredY, aside ? -700 : 40, leaveSeconds).Ease(Easing::InOutQuad);
  TweenTo(fan, Property::AnchoredY, aside ? -160 : 0, leaveSeconds).Ease(Easing::InOutQuad);
  TweenTo(fan, Property::Scale, aside ? 1.15f : 1, leaveSeconds).Ease(Easing::OutBack);
}

Routine TutorialRewardPackController::ClaimPack(int task) {
  std::optional<LoadingView> loading(std::in_place);
  packClaimed = true;
  CanvasOverlay::Instance()->KeepTopFree(object());  // no banner tells beforehand what the pack brings
  StepAside(true);
  const double ready = world().clock.time + leaveSeconds;
  const auto option = std::ranges::find(table.packs, task, &StarterPacks::Pack::task);
  AnalyticsManager::SendGenericAnalyticsEvent(
      "onboarding_pack_selected", {{"option", option == table.packs.end() ? "none" : option->name}});
  FirstRun::Get().SetStarterPack(task);
  const auto claim = co_await Send<TaskRewardRequest>(task, 0);
  if (claim->succeeded && claim->answer.pack.size() > 0 && !claim->answer.pack.begin()->second.empty()) {
    const auto& [model, ids] = *claim->answer.pack.begin();
    std::vector<OpenPackCardModel> rows;
    co_await InitialPack::Open(std::to_string(ids.front()), *loading, rows);
    if (!rows.empty()) {
      loading.reset();
      co_await Until([=, this] { return world().clock.time >= ready; });
      const auto wasWon = [this](const std::string& code) { return std::ranges::count(table.won, code) > 0; };
      co_return InitialPack::Show(model, rows, wasWon, [] {
        GameIntroController::StarterPackSeen();
        GameIntroController::LoadNextScene();
      });
    }
  }
  StepAside(false);
  packClaimed = false;  // trying again gives the same pack
}
