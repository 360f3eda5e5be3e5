#include "matches/GameTipsView.h"

#include "app/Localised.h"
#include "cards/db/DatabaseManager.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/data/Random.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"

namespace {
Registered<GameTipsView> registered;
}

void GameTipsView::Bind(Binder& bind) { bind("gameTipTitle", gameTipTitle)("gameTipText", gameTipText); }

void GameTipsView::FetchGameTips(bool league) {
  constexpr double pause = 8;
  leagueGame = league;
  LoadTips();
  const bool hasTips = !standardTips.empty() || !leagueTips.empty();
  object().SetActive(hasTips);
  next.Cancel();
  if (hasTips) next = Every(0, pause, [this] { LoadGameTip(); });
}

void GameTipsView::LoadTips() {
  enum Category { Standard = 0, League = 1 };
  standardTips = DatabaseManager::GetGameTipsForCategory(Standard);
  if (leagueGame) leagueTips = DatabaseManager::GetGameTipsForCategory(League);
}

void GameTipsView::LoadGameTip() {
  if (standardTips.empty() && leagueTips.empty()) LoadTips();
  auto& tips = leagueTips.empty() ? standardTips : leagueTips;
  if (tips.empty()) return;
  const auto tip = tips.begin() + static_cast<std::ptrdiff_t>(Chance().Index(tips.size()));
  gameTipTitle->SetText(Localised::Of(tip->title));
  gameTipText->SetText(Localised::Of(tip->text));
  tips.erase(tip);
  auto& group = object().GetOrAdd<CanvasGroup>();
  group.opacity = 0;
  TweenTo(group, Property::Opacity, 1, 0.4);
}
