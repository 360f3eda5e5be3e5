// What the end screen shows of a match's rewards.
#include "account/Currency.h"
#include "account/CustomerManager.h"
#include "app/Localised.h"
#include "battle/view/end/AdvertRow.h"
#include "battle/view/end/EventScoreView.h"
#include "battle/view/end/GameOutroControllerV3.h"
#include "battle/view/end/TrophiesGroup.h"
#include "engine/core/Tweens.h"
#include "engine/data/Unicode.h"
#include "ui/audio/Sounds.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"

namespace {

using GameType = GameStaticData::GameType;

template <class Map>
auto EntryOf(const Map& map, const std::string& key) {
  const auto* found = map.Find(key);
  return found ? std::optional(*found) : std::nullopt;
}

}  // namespace

void GameOutroControllerV3::UpdateUIWithData() {
  if (hasRewards) {
    CustomerManager::Instance()->UpdateCustomerCurrency();
    const BattleLimitDetail limit = battleEndResponse.limit.value_or(BattleLimitDetail());
    const BattleCapDetail cap = battleEndResponse.cap.value_or(BattleCapDetail());
    const BattleRewards rewards = battleEndResponse.rewards.value_or(BattleRewards());
    xpRow->Show(battleEndResponse.xp, limit.xp, cap.xp > 0);
    for (const auto& [row, currency] :
         {std::pair(&coinsRow, Currency::coins), std::pair(&seasonRow, Currency::seasonPoints)})
      (*row)->Show(EntryOf(rewards.currency, currency).value_or(0), EntryOf(limit.currency, currency),
                   cap.currency.contains(currency));
    seasonRow->object().SetActive(rewards.currency.contains(Currency::seasonPoints) ||
                                  cap.currency.contains(Currency::seasonPoints));
    if (battleEndResponse.cap) rewardAvailableDate = cap.periodEndEpoch;

    const bool isEvent = gameConfig->gameType == GameType::EVENT && battleEndResponse.score;
    const bool isLeague = leagueStatusDetail.currentTier && battleEndResponse.score;
    rewardsTitle->SetActive(!isEvent && !isLeague);
    eventScoreContainer->object().SetActive(isEvent);
    leagueInfoContainer->SetActive(isLeague);
    if (isEvent) eventScoreContainer->SetUIForEventsScore(*battleEndResponse.score, gameOutcome->gameWon);
    if (isLeague) ShowLeague();
  }
  SetReporting(false);
  noInternetView->SetActive(false);  // the answer has come after all
  hasUpdatedUI = true;
  if (!shownWin) return;
  ShowResult();  // the backend may know better
  ShowButtons();
}

// --- League ---

// A match that has reached a new tier fills the one before it first.
void GameOutroControllerV3::ShowLeague() {
  const BattleScore& score = *battleEndResponse.score;
  const LeagueStatusDetail& season = leagueStatusDetail;
  const bool isPromoted =
      score.diff > 0 && season.previousTier && season.currentScore <= season.currentTier->thresholdScore;
  uiCurrentTier = isPromoted ? *season.previousTier : *season.currentTier;
  ShowTier(uiCurrentTier);
  trophyGroup->SetTrophies(score.old, uiCurrentTier, isPromoted ? season.currentTier : season.nextTier);
  if (gameOutcome->gameWon && score.diff == 0) rankText->SetText(Localised::Of("Beat a player to go on!"));
}

void GameOutroControllerV3::ShowTier(const LeagueStatusTier& tier) {
  tierText->SetText(ToUpper(tier.tierName) + "!");
  rankText->SetText(Localised::Of("RANK [NUMBER]", tier.tier));
  ImageManager::LoadImageForKey(tier.Asset("circle"), leagueRankImage);
}

Routine GameOutroControllerV3::ChangeTrophies() {
  constexpr double enjoyed = 1.2;
  co_await trophyGroup->ChangeTrophies(battleEndResponse.score->newValue - uiCurrentTier.thresholdScore, 0.5);
  if (uiCurrentTier.tier == leagueStatusDetail.currentTier->tier) co_return;
  co_await Seconds(enjoyed);
  ShowTier(*leagueStatusDetail.currentTier);
  Punch(leagueInfoContainer, Property::Scale, 0.3f, 0.6, 4, 0.5f);
  Sounds::Play("Level Up");
}

// --- All of them ---

Routine GameOutroControllerV3::BeginRewardsAnimation() {
  Every(0, 1, [this] { ShowCapCountdown(); });
  co_await Seconds(0.5);
  if (leagueInfoContainer->ActiveSelf()) StartRoutine(ChangeTrophies());
  if (eventScoreContainer->object().ActiveSelf()) StartRoutine(eventScoreContainer->Play());
  for (const auto& row : {xpRow, coinsRow, seasonRow})
    if (row->object().ActiveSelf()) co_await row->Play();
}

void GameOutroControllerV3::ShowCapCountdown() {
  const int64_t seconds = rewardAvailableDate - world().clock.UtcSeconds();
  capCountdownLabel->object().SetActive(seconds > 0);
  const auto words = [](int64_t left) {
    return left >= 3600 ? Localised::Of("REWARDS RESET IN [NUMBER]H [NUMBER]M", left / 3600, left / 60 % 60)
                        : Localised::Of("REWARDS RESET IN [NUMBER]M [NUMBER]S", left / 60, left % 60);
  };
  capCountdownLabel->SetText({seconds, words});
}
