#include "gallery/BattlePiecesPage.h"

#include "account/Customer.h"
#include "battle/view/AbilityScroller.h"
#include "battle/view/CardRaceOverlay.h"
#include "battle/view/CorneredTugOfWar.h"
#include "cards/views/CardManagerView.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "matches/leagues/LeagueLeaderboardView.h"
#include "matches/modes/GameModeController.h"
#include "ui/lists/LoadedList.h"

namespace {
Registered<BattlePiecesPage> registered;
}

void BattlePiecesPage::Bind(Binder& bind) {
  bind("playersCard", playersCard)("opponentsCard", opponentsCard)("tugOfWar", tugOfWar);
  bind("effects", effects)("olderEffects", olderEffects)("ratings", ratings);
  bind.Action("LeadPressed", &BattlePiecesPage::LeadPressed);
  bind.Action("SearchPressed", &BattlePiecesPage::SearchPressed);
}

void BattlePiecesPage::Start() {
  for (const auto& [card, code] : {std::pair(playersCard, "CLOWNFISH"), {opponentsCard, "VELOCIRAPTOR"}}) {
    card->forceOwned = true;
    card->LoadCardModel(DatabaseManager::GetCardModelWithCode(code));
    static_cast<CardRaceOverlay&>(*card->overlay).ShowSide(card == opponentsCard);
  }
  ShowEffects();
  tugOfWar->ChangeArena("EXP");
  LeadPressed();
  ratings->SetSource(*this);
  ratings->Load<GetRatingLeaderboardRequest>([this](const auto& answer) { players = answer; }, false);
}

void BattlePiecesPage::ShowEffects() {
  static const std::vector<std::pair<AbilityEffectEnum, int>> kinds = {{AbilityEffectEnum::POWER, 12},
                                                                       {AbilityEffectEnum::ENERGY, 2},
                                                                       {AbilityEffectEnum::LOCK, 0},
                                                                       {AbilityEffectEnum::BURN, 5}};
  static const std::vector<Ability> abilities = [] {
    std::vector<Ability> made(kinds.size());
    for (size_t i = 0; i < kinds.size(); i++) made[i].abilityEffect = kinds[i].first;
    return made;
  }();
  GameCard& card = match.CreateCard("TYRANNOSAURUS");
  card.environmentBonus = 10;
  card.totalBurnValue = 8;
  for (size_t i = 0; i < kinds.size(); i++)
    card.effects.emplace_back(card, abilities[i], kinds[i].second).isOriginKnown = true;
  card.effects.emplace_back(match.Rules(), abilities[0], 10).isOriginKnown = true;
  effects->LoadCardData(card);
  olderEffects->LoadCardData(card);
}

CellView* BattlePiecesPage::GetCellView(ListView& list, int dataIndex, int) {
  auto& cell = list.TakeCell<LeagueCell>("Leagues/LeagueCell");
  cell.SetData(players[static_cast<size_t>(dataIndex)]);
  return &cell;
}

void BattlePiecesPage::LeadPressed() {
  constexpr int leads[] = {0, 80, 400, 1000, -60, -700};
  lead = (lead + 1) % static_cast<int>(std::size(leads));
  tugOfWar->ApplyMovementToShieldBars(leads[lead], 1.2, true);
}

void BattlePiecesPage::SearchPressed() {
  Customer::Instance()->casualGamesPlayed = 100;  // new players meet a bot before there is much to see
  GameStaticData::ClearData();
  GameStaticData::gameConfig = std::make_shared<GameConfig>();
  GameStaticData::gameConfig->gameType = GameStaticData::GameType::CASUAL;
  world().scenes.Load("OlderGameSearchScene");
}
