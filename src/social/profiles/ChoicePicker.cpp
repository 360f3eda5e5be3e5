#include "social/profiles/ChoicePicker.h"

#include <algorithm>

#include "account/Customer.h"
#include "app/Localised.h"
#include "cards/db/CatalogueRequests.h"
#include "cards/db/DatabaseManager.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "store/shop/LoadBuyProductView.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/popups/BasicPopupController.h"

namespace {

constexpr size_t perRow = 3;

struct ChoiceRow : CellView {
  std::vector<Ref<ChoiceView>> places;
  void Bind(Binder& bind) override { bind("choice", places); }
};
struct ChoiceHeading : CellView {
  Ref<Localised> headingLabel;
  void Bind(Binder& bind) override { bind("headingLabel", headingLabel); }
};
Registered<ChoiceRow> rowsRegistered;
Registered<ChoiceHeading> headings;
Registered<ChoiceView> choices;

std::vector<std::string>& Owned() { return Customer::Instance()->ownedNonConsumableIds; }

}  // namespace

// --- One choice ---

void ChoiceView::Bind(Binder& bind) {
  bind("picture", picture)("selectedImage", selectedImage)("earnPanel", earnPanel)("earnLabel", earnLabel);
  bind("shade", shade).Optional("light", light);
  bind.Optional("starredImage", starredImage).Optional("notStarredImage", notStarredImage);
  bind.Action("Pressed", &ChoiceView::Pressed);
}

void ChoiceView::Show(ChoicePicker& picker, const Choice& shown) {
  owner = picker;
  if (choice.key != shown.key) picker.ShowPicture(shown, *picture);
  choice = shown;
  const bool isOwn = choice.IsOwn();
  earnPanel->SetActive(!isOwn);
  shade->SetActive(!isOwn);
  if (!isOwn)
    earnLabel->SetText(choice.level ? Localised::Of("Level {0}", choice.level) : Localised::Of("Shop"));
  SetMark(picker.MarkOf(choice), false);
}

void ChoiceView::SetMark(Mark mark, bool stamps) {
  const auto show = [&](const Ref<Object>& part, Mark shows) {
    if (!part) return;
    part->SetActive(mark == shows);
    if (!stamps || mark != shows || mark == shownMark) return;
    part->rect.SetScale(1.4f);
    TweenTo(part, Property::Scale, 1, 0.2).Ease(Easing::InQuad);
  };
  show(selectedImage, Mark::Chosen);
  show(starredImage, Mark::Starred);
  show(notStarredImage, Mark::Open);
  if (light) light->SetActive(mark == Mark::Chosen);
  shownMark = mark;
}

void ChoiceView::Pressed() {
  if (choice.IsOwn()) return owner->Choose(*this);
  owner->TellHowToEarn(choice);
}

// --- All of them ---

void ChoicePicker::BindList(Binder& bind) { bind("scroller", scroller)("spinner", spinner); }

Routine ChoicePicker::Load() {
  co_await Send<NonConOwnedRequest>();  // without an answer, what is known already
  everybodys = co_await Everybodys();
  spinner->SetActive(false);
  ShowRows();
  scroller->SetSource(*this);
}

void ChoicePicker::ShowRows() {
  rows.clear();
  ownedCount = Owned().size();
  std::vector<Choice> own, classic, toEarn;
  for (const std::string& key : everybodys) classic.push_back({.key = key});
  NonConList cosmetics = DatabaseManager::GetNonConsWithType(shape.type);
  std::ranges::stable_sort(cosmetics, {}, [](const auto& cosmetic) { return cosmetic->id; });
  for (const auto& cosmetic : cosmetics) {
    const std::string& key = cosmetic->key;
    if (cosmetic->category == "Classic") {
      if (!std::ranges::count(everybodys, key)) classic.push_back({.key = key});
    } else if (std::ranges::count(Owned(), key)) {
      own.push_back({.key = key});
    } else {
      Choice choice{key, ValueOr(cosmetic->attributeDictionary, "level", 0),
                    ValueOr(cosmetic->attributeDictionary, "product", "")};
      if (!choice.IsOwn()) toEarn.push_back(std::move(choice));  // else there is no way to it now
    }
  }
  std::ranges::stable_sort(toEarn, {}, [](const Choice& choice) { return choice.level; });
  AddSection(shape.ownHeading, own);
  AddSection(shape.classicHeading, classic);
  AddSection("Still to earn", toEarn);
}

void ChoicePicker::AddSection(const char* heading, const std::vector<Choice>& choices) {
  if (choices.empty()) return;
  rows.push_back({.heading = heading});
  for (size_t i = 0; i < choices.size(); ++i) {
    if (i % perRow == 0) rows.emplace_back();
    rows.back().choices.push_back(choices[i]);
  }
}

// A level may be reached, or something bought, while this is open.
void ChoicePicker::Update() {
  if (spinner->ActiveSelf() || ownedCount == Owned().size()) return;
  ShowRows();
  scroller->ReloadData(true);
}

float ChoicePicker::GetCellViewSize(ListView&, int dataIndex) {
  return rows[static_cast<size_t>(dataIndex)].heading ? 84 : shape.height;
}

CellView* ChoicePicker::GetCellView(ListView& list, int dataIndex, int) {
  const Row& row = rows[static_cast<size_t>(dataIndex)];
  if (row.heading) {
    auto& cell = list.TakeCell<ChoiceHeading>("Pickers/Heading");
    cell.headingLabel->Show(row.heading);
    return &cell;
  }
  auto& cell = list.TakeCell<ChoiceRow>(shape.row);
  for (size_t i = 0; i < cell.places.size(); ++i) {
    cell.places[i]->object().SetActive(i < row.choices.size());
    if (i < row.choices.size()) cell.places[i]->Show(*this, row.choices[i]);
  }
  return &cell;
}

void ChoicePicker::ShowMarks(bool stamps) {
  for (CellView* cell : scroller->ActiveCells()) {
    auto* row = dynamic_cast<ChoiceRow*>(cell);
    if (!row) continue;
    for (const auto& place : row->places) place->SetMark(MarkOf(place->choice), stamps);
  }
}

void ChoicePicker::TellHowToEarn(const Choice& choice) {
  const auto cosmetic = DatabaseManager::GetNonConWithKey(choice.key);
  if (!choice.product.empty()) {
    LoadBuyProductView::ShowViewWithProductCode(choice.product, "cosmetics");
  } else {
    BasicPopupController::Tell(ValueOr(cosmetic->attributeDictionary, "name", ""),
                               Localised::Of("It is yours once you reach level {0}.", choice.level));
  }
}
