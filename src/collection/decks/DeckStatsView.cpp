#include "collection/decks/DeckStatsView.h"

#include "app/Localised.h"
#include "app/Numbers.h"
#include "collection/decks/EnergyCurve.h"
#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "engine/ui/Theme.h"
#include "engine/ui/Toggle.h"
#include "ui/effects/AlbumsData.h"
#include "ui/effects/PieChart.h"
#include "ui/images/ImageManager.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/popups/BasicPopupController.h"

namespace {
Registered<DeckStatsView> registered;

std::string NameOfCode(const std::string& code) {
  const auto collection = DatabaseManager::GetCollectionWithCode(code);
  return collection ? collection->name : code;
}

// Also that of its pictures.
std::string RarityName(std::string tier) {
  std::ranges::transform(tier.begin() + 1, tier.end(), tier.begin() + 1,
                         [](unsigned char c) { return std::tolower(c); });
  return tier == "Ultrafusion" ? "Ultra Fusion" : tier;
}

void LoadLogo(const RWCollection& collection, Image& image) {
  ImageManager::LoadImageForKey(collection.GetAsset("team_logo") + "_r", &image);
}
}  // namespace

void DeckStatsView::Bind(Binder& bind) {
  bind("energyCurve", energyCurve)("powerPerEnergyLabel", powerPerEnergyLabel);
  bind("cheapestTitle", cheapestTitle)("mostExpensiveTitle", mostExpensiveTitle);
  bind("rarityChart", rarityChart)("albumChart", albumChart)("raritySection", raritySection);
  bind("albumSection", albumSection)("synergySection", synergySection)("rarityRows", rarityRows);
  bind("albumRows", albumRows)("breakdownRows", breakdownRows)("synergyRows", synergyRows)("cheapestRows",
                                                                                           cheapestRows);
  bind("mostExpensiveRows", mostExpensiveRows);
  const auto explain = [&](const char* action, const char* title, const char* text) {
    bind.Action(action, std::function([this, title, text](Object&) { Explain(title, text); }));
  };
  explain("SynergyInfoButtonPressed", "ALBUM AND COLLECTION SYNERGY", "The amount of different cards in");
  explain("CheapestHandInfoButtonPressed", "CHEAPEST HAND", "The cheapest 3 cards in this dec");
  explain("MostExpensiveHandInfoButtonPressed", "MOST EXPENSIVE HAND", "The 3 most expensive cards in th");
  bind.Action("ShowPowerPopup", std::function([this](Object&) { ExplainSpread("Power", stats->power); }));
  bind.Action("ShowEnergyPopup", std::function([this](Object&) { ExplainSpread("Energy", stats->energy); }));
}

void DeckStatsView::Open(const CardList& deck) {
  auto& view = CanvasOverlay::Instance()->Open<DeckStatsView>("DeckBuilding/DeckStatsView");
  view.stats.emplace(deck);
  view.SetupDeckStatsView();
}

void DeckStatsView::SetupDeckStatsView() {
  energyCurve->Show(stats->cards);
  powerPerEnergyLabel->SetText(stats->PowerPerEnergy());
  for (Ref<Object>* section : {&raritySection, &albumSection}) (*section)->SetActive(!stats->cards.empty());

  PieChart::Colours colours;
  const OrderedMap<std::string, int> rarities = stats->Rarities(), albums = stats->Albums();
  for (const auto& [tier, count] : rarities) {
    colours[tier] = Theme::Get().ColorNamed("rarity" + tier);
    if (count > 0) AddRow(*rarityRows, Localised::Of(RarityName(tier)), count, "DeckBuilding/" + tier);
  }
  colours["MYTHIC"] = "mythicTexture";
  rarityChart->SetPieChartValues(rarities, colours, false);
  for (const auto& [code, count] : albums) {
    colours[code] = AlbumsData::ColourOf(code);
    AddRow(*albumRows, NameOfCode(code), count, "Cards/Albums/" + code);
  }
  albumChart->SetPieChartValues(albums, colours, false);

  for (const auto& [code, collections] : stats->Breakdown()) AddAlbum(code, collections);

  const auto synergy = stats->Synergy();
  synergySection->SetActive(!synergy.empty());
  for (const auto& [code, count] : synergy) {
    const auto collection = DatabaseManager::GetCollectionWithCode(code);
    if (!collection) continue;
    Image& icon = AddRow(*synergyRows, collection->name, count, "Cards/Albums/" + code);
    if (collection->parent) LoadLogo(*collection, icon);
  }
  ShowHand(*cheapestRows, *cheapestTitle, "CHEAPEST PLAY ([NUMBER])", stats->CheapestHand());
  ShowHand(*mostExpensiveRows, *mostExpensiveTitle, "MOST EXPENSIVE PLAY ([NUMBER])",
           stats->MostExpensiveHand());
}

Image& DeckStatsView::AddRow(Object& rows, const std::string& text, int count, const std::string& sprite) {
  Object& row = Templates::Create("DeckBuilding/DeckStatsRow", rows);
  Image& icon = *row.Find("icon")->Get<Image>();
  icon.SetSprite(sprite);
  row.Find("label")->Get<Text>()->SetText(text);
  row.Find("count")->Get<Text>()->SetText(std::to_string(count));
  return icon;
}

void DeckStatsView::AddCard(Object& rows, const RWCardModel& card) {
  Object& row = Templates::Create("DeckBuilding/DeckStatsCard", rows);
  if (card.rarityTier() <= CardRarityTier::MYTHIC) {
    std::string name = RarityName(std::string(NameOf(card.rarityTier())));
    row.Find("container")->Get<Image>()->SetSprite("DeckBuilding/" + name + " Stat Container");
    std::erase(name, ' ');
    row.Find("tag")->Get<Image>()->SetSprite("DeckBuilding/" + name + "Tag");
  }
  row.Find("label")->Get<Text>()->SetText(card.name);
  row.Find("power")->Get<Text>()->SetText(std::to_string(card.power));
  row.Find("energy")->Get<Text>()->SetText(std::to_string(card.energy));
}

void DeckStatsView::AddAlbum(const std::string& code, const DeckStats::ByCollection& collections) {
  Object& album = Templates::Create("DeckBuilding/DeckStatsAlbum", *breakdownRows);
  const Color colour = AlbumsData::ColourOf(code, AlbumsData::Shade::Light);
  Text& name = *album.Find("albumLabel")->Get<Text>();
  name.SetText(NameOfCode(code));
  name.look.gradient = TextGradient::Vertical(Color::White(), colour);
  Object& rows = *album.Find("rows");
  size_t count = 0;
  for (const auto& [collectionCode, cards] : collections) {
    count += cards.size();
    Object& heading = Templates::Create("DeckBuilding/DeckStatsCollection", rows);
    heading.Find("label")->Get<Text>()->SetText(NameOfCode(collectionCode));
    heading.Find("count")->Get<Text>()->SetText(Localised::Of("CARDS: [NUMBER]", cards.size()));
    if (const auto collection = DatabaseManager::GetCollectionWithCode(collectionCode))
      LoadLogo(*collection, *heading.Find("logo")->Get<Image>());
    for (const CardModel& card : cards) AddCard(rows, *card);
  }
  album.Find("albumCount")->Get<Text>()->SetText(Localised::Of("CARDS: [NUMBER]", count));
  album.Find("header")->Get<Toggle>()->changed.Add(this, [&rows](bool folded) { rows.SetActive(!folded); });
}

void DeckStatsView::ShowHand(Object& rows, Text& title, const char* key, const CardList& hand) {
  int energy = 0;
  for (const CardModel& card : hand) {
    energy += card->energy;
    AddCard(rows, *card);
  }
  title.SetText(Localised::Of(key, energy));
}

void DeckStatsView::Explain(const char* title, const char* text) {
  BasicPopupController::Tell(Localised::Of(title), Localised::Of(text));
}

void DeckStatsView::ExplainSpread(const char* title, const Spread& spread) {
  BasicPopupController::Tell(
      Localised::Of(title),
      fmt::format("{}: {}\n{}: {}\n{}: {}", Localised::Of("Mean"), Numbers::Decimal(spread.Mean(), 1),
                  Localised::Of("Most frequent"), spread.Mode(), Localised::Of("Median"), spread.Median()));
}
