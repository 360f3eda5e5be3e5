#include "gallery/showcase/Showcase.h"

#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "gallery/showcase/ShowcaseCard.h"
#include "ui/widgets/Carry.h"
#include "ui/widgets/CarryTarget.h"

// A page of the carousel.
struct ShowcasePage : CellView {
  void Bind(Binder& bind) override { bind("titleLabel", title)("textLabel", text)("packImage", pack); }
  Ref<Text> title, text;
  Ref<Image> pack;
};

namespace {

Registered<Showcase> registered;
Registered<ShowcasePage> page;

struct News {
  const char *title, *text, *pack;
};
constexpr News news[] = {
    {"Into the deep", "Thirty new cards are waiting down there", "Packs/SEA"},
    {"Giants return", "Dinosaurs win twice the points today", "Packs/PAL"},
    {"Far from home", "A free pack waits at the end of the galaxy", "Packs/SPA"},
};

}  // namespace

void Showcase::Bind(Binder& bind) { bind("carousel", carousel)("dot", dots)("slot", slots); }

void Showcase::Start() {
  carousel->SetSource(*this);
  carousel->snapped.Add(this, &Showcase::ShowDot);
  ShowDot(0);
  Every(5, [this] { NextPage(); });
  for (const auto& slot : slots)
    slot->dropped.Add(this, [this, slot](Carry& thing) { Dropped(*slot, thing); });
}

// --- The carousel ---

int Showcase::GetNumberOfCells(ListView&) { return std::size(news); }

CellView* Showcase::GetCellView(ListView& list, int dataIndex, int) {
  auto& cell = list.TakeCell<ShowcasePage>("Showcase/ShowcasePage");
  cell.title->SetText(news[dataIndex].title);
  cell.text->SetText(news[dataIndex].text);
  cell.pack->SetSprite(news[dataIndex].pack);
  return &cell;
}

void Showcase::NextPage() {
  if (carousel->IsScrolling()) return;
  const int next = (carousel->DataIndexAt(0.5f) + 1) % static_cast<int>(std::size(news));
  carousel->JumpToDataIndex(next, {.seconds = 0.5, .easing = Easing::InOutQuad});
  ShowDot(next);
}

void Showcase::ShowDot(int shown) {
  for (int i = 0; i < static_cast<int>(dots.size()); ++i) dots[i]->color.a = i == shown ? 1 : 0.35f;
}

// --- The shelf ---

void Showcase::Dropped(CarryTarget& slot, Carry& thing) {
  auto* shown = slot.object().GetInChildren<ShowcaseCard>();
  shown->object().SetActive(true);
  shown->Show(thing.object().GetInParent<ShowcaseCard>()->view->cardModel);
  Punch(slot, Property::Scale, 0.12f, 0.35, 6);
}
