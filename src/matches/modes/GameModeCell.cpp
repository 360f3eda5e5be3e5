#include "matches/modes/GameModeCell.h"

#include "app/Localised.h"
#include "cards/db/DatabaseManager.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "engine/ui/Theme.h"
#include "matches/leagues/LeagueShields.h"
#include "ui/images/ImageManager.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/widgets/PageCarousel.h"

namespace {

Registered<GameModeCell> registered;
Registered<GameModePages> registeredPages;

bool HasCap(int value) { return value != -1 && value < LeagueRules::noCap; }

std::string CapText(int value) { return HasCap(value) ? std::to_string(value) : Localised::Of("NO CAP"); }

void AddArena(Object& arenas, const FeaturedCollectionData& featured) {
  const auto collection = DatabaseManager::GetCollectionWithCode(featured.code);
  if (!collection) return;
  Object& arena = Templates::Create("Leagues/FeaturedCollection", arenas);
  auto* name = arena.Find("collectionName")->Get<Text>();
  name->SetText(collection->name + (featured.guaranteed ? "*" : ""));
  if (featured.guaranteed) name->color = Theme::Get().ColorOf("accent");
  arena.Find("bonusContainer")->SetActive(featured.boost != 0);
  arena.Find("bonusValue")->Get<Text>()->SetText(fmt::format("+{}", featured.boost));
  auto* icon = arena.Find("collectionIcon")->Get<Image>();
  const std::string logo = collection->GetAsset("team_logo");
  if (logo.empty()) return icon->SetSprite("Cards/Albums/" + featured.code);
  ImageManager::LoadImageForKey(logo + "_r", icon);
}

}  // namespace

void GameModeCell::Bind(Binder& bind) {
  bind("rankContainer", rankContainer)("roundsContainer", roundsContainer);
  bind("leagueArenasContainer", leagueArenasContainer)("energyAndPowerContainer", energyAndPowerContainer);
  bind("abilitiesContainer", abilitiesContainer)("maxPowerPerTurnRow", maxPowerPerTurnRow)("arenas", arenas);
  bind("rankLabel", rankLabel)("rankNameLabel", rankNameLabel)("scoreLabel", scoreLabel);
  bind("totalCountLabel", totalCountLabel)("leagueRankImage", leagueRankImage);
  bind("shieldsContainer", shieldsContainer)("roundsValueText", roundsValueText);
  bind("turnsValueText", turnsValueText)("pointsWinText", pointsWinText)("pointsLossText", pointsLossText);
  bind("abilitiesText", abilitiesText)("startingEnergyLabel", startingEnergyLabel);
  bind("minEnergyLabel", minEnergyLabel)("maxEnergyLabel", maxEnergyLabel);
  bind("energyPerTurnLabel", energyPerTurnLabel)("maxPowerPerTurnLabel", maxPowerPerTurnLabel);
}

void GameModeCell::SetData(Page page, const LeagueStatusDetail& season) {
  rankContainer->SetActive(page == Page::Rank);
  roundsContainer->SetActive(page == Page::Rounds);
  leagueArenasContainer->SetActive(page == Page::Collections);
  energyAndPowerContainer->SetActive(page == Page::Power);
  if (page == Page::Rank) ShowRank(season);
  if (page == Page::Rounds) ShowRounds(*season.rules);
  if (page == Page::Collections) ShowCollections(*season.rules);
  if (page == Page::Power) ShowPower(*season.rules);
}

void GameModeCell::ShowRank(const LeagueStatusDetail& season) {
  const LeagueStatusTier& tier = *season.currentTier;
  rankLabel->SetText(Localised::Of("RANK [NUMBER]", tier.tier));
  rankNameLabel->SetText(tier.tierName);
  const int64_t score = season.currentScore;
  scoreLabel->SetText(Localised::Count(score, "[NUMBER] SHIELD", "[NUMBER] SHIELDS"));
  // Nothing lies above the top tier: its points are counted.
  const int64_t won = score - tier.thresholdScore;
  shieldsContainer->Show(won, season.nextTier ? season.nextTier->thresholdScore - tier.thresholdScore : 0);
  totalCountLabel->SetText(season.nextTier ? "" : fmt::format("+{}", won));
  ImageManager::LoadImageForKey(tier.Asset("circle"), leagueRankImage);
}

void GameModeCell::ShowRounds(const LeagueRules& rules) {
  roundsValueText->SetText(std::to_string(rules.numberOfRounds));
  turnsValueText->SetText(std::to_string(rules.numberOfTurns));
  pointsWinText->SetText(std::to_string(rules.scoreWin));
  pointsLossText->SetText(std::to_string(-rules.scoreLoss));  // what is lost; below 0 a consolation
  abilitiesContainer->SetActive(!rules.abilities.empty());
  abilitiesText->SetText(rules.description.empty() ? rules.abilityPlaintextV2 : rules.description);
}

void GameModeCell::ShowCollections(const LeagueRules& rules) {
  arenas->DestroyChildren();
  for (const FeaturedCollectionData& featured : rules.featuredCollectionsV3) AddArena(*arenas, featured);
}

void GameModeCell::ShowPower(const LeagueRules& rules) {
  startingEnergyLabel->SetText(std::to_string(rules.startingEnergy));
  energyPerTurnLabel->SetText(fmt::format("+{}", rules.energyPerTurn));
  minEnergyLabel->SetText(std::to_string(rules.minimumEnergy));
  maxEnergyLabel->SetText(CapText(rules.energyCap));
  maxPowerPerTurnRow->SetActive(HasCap(rules.maxPowerPerTurn));
  maxPowerPerTurnLabel->SetText(CapText(rules.maxPowerPerTurn));
}

void GameModePages::Bind(Binder& bind) { bind("scroller", scroller); }

void GameModePages::Show(std::vector<GameModeCell::Page> newPages, const LeagueStatusDetail& newSeason) {
  pages = std::move(newPages);
  season = newSeason;
  scroller->SetSource(*this);
  object().Get<PageCarousel>()->Show(static_cast<int>(pages.size()));
}

CellView* GameModePages::GetCellView(ListView& list, int dataIndex, int) {
  auto& cell = list.TakeCell<GameModeCell>("Leagues/GameModeCell");
  cell.SetData(pages[static_cast<size_t>(dataIndex)], season);
  return &cell;
}
