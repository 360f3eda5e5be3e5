#include "gallery/showcase/ShowcaseRow.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"

namespace {

Registered<ShowcaseRow> registered;

const ShownCard allCards[] = {
    {"SEA", "CLOWNFISH", "Clownfish", "Its home stings everyone else."},
    {"SEA", "DUMBOOCTOPUS", "Dumbo Octopus", "It flies through the deep with its ears."},
    {"SEA", "BLUEWHALE", "Blue Whale", "Its heart weighs as much as a small horse."},
    {"SEA", "COLOSSALSQUID", "Colossal Squid", "No eye on Earth is larger."},
    {"SEA", "SEAHORSE", "Seahorse", "Here the fathers have the children."},
    {"PAL", "TYRANNOSAURUS", "Tyrannosaurus", "Its teeth were as long as bananas."},
    {"PAL", "TRICERATOPS", "Triceratops", "One head, longer than a grown-up."},
    {"PAL", "WOOLLYMAMMOTH", "Woolly Mammoth", "Small ears kept the warmth in."},
    {"PAL", "STEGOSAURUS", "Stegosaurus", "A brain the size of a plum."},
    {"SPA", "SATURN", "Saturn", "It would float, if there were a sea so large."},
    {"SPA", "HUBBLETELESCOPE", "Hubble Telescope", "It sees ten billion years back."},
    {"SPA", "BLACKHOLE", "Black Hole", "Not even light comes out again."},
};

}  // namespace

void ShowcaseRow::Start() {
  std::ranges::copy_if(allCards, std::back_inserter(cards),
                       [this](const ShownCard& card) { return card.album == album; });
  object().Get<ListView>()->SetSource(*this);
}

CellView* ShowcaseRow::GetCellView(ListView& list, int dataIndex, int) {
  auto& cell = list.TakeCell<ShowcaseCard>("Showcase/ShowcaseCard");
  cell.Show(cards[dataIndex]);
  return &cell;
}
