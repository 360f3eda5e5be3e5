#include <benchmark/benchmark.h>

#include "app/AppStaticData.h"
#include "benchmarks/PlayedGame.h"
#include "cards/views/CardManagerView.h"
#include "engine/ui/Capture.h"
#include "services/Services.h"

namespace {

// The gallery's page of cards, with all pictures there.
struct CardPage : PlayedGame {
  Object* shelf;
  Ref<CardManagerView> large;

  CardPage() {
    DatabaseManager::CreateDBManager();
    AppStaticData::Get().configuration.cdnPath = Services::Current().network->Address() + "cdn";
    Load("Gallery");
    Play("waitfor Gallery\nwait 0.5\ntap Cards\nwait 3");
    shelf = world.Find("shelf");
    large = world.Find("largeCard")->Get<CardManagerView>();
    for (int i = 0; i < 3; ++i) Frame();
  }
};

// A card of a list that comes into view: another one is put into the cell, and drawn for the first time.
void CardComesIntoView(benchmark::State& state) {
  CardPage page;
  std::vector<CardModel> cards;
  for (const CardManagerView* shown : page.shelf->GetAllInChildren<CardManagerView>())
    cards.push_back(shown->cardModel);
  auto& view = *page.shelf->FirstChild()->GetInChildren<CardManagerView>();
  int next = 0;
  for (auto _ : state) {
    view.LoadCardModel(cards[++next % cards.size()]);
    view.overlay->SetPower(next);  // never seen before
    benchmark::DoNotOptimize(Capture::ToPicture(view.object()));
  }
}
BENCHMARK(CardComesIntoView)->Unit(benchmark::kMillisecond);

// Each frame while a card as wide as the screen turns.
void LargeCardTurns(benchmark::State& state) {
  CardPage page;
  page.large->flippableObject->Flip();
  for (int i = 0; i < 60; ++i) page.Frame();  // its back is drawn once
  for (auto _ : state) {
    page.large->flippableObject->Flip();
    page.Frame();
  }
}
BENCHMARK(LargeCardTurns)->Unit(benchmark::kMillisecond);

void PageOfCardsScrolls(benchmark::State& state) {
  CardPage page;
  Object& content = *page.shelf->Parent();
  float step = 3;
  for (auto _ : state) {
    const Vec2 place = content.rect.AnchoredPosition();
    if (place.y > 900 || place.y < 0) step = -step;
    content.rect.SetAnchoredPosition(place + Vec2{0, step});
    page.Frame();
  }
}
BENCHMARK(PageOfCardsScrolls)->Unit(benchmark::kMillisecond);

}  // namespace
