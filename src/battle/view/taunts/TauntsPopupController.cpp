#include "battle/view/taunts/TauntsPopupController.h"

#include "account/Customer.h"
#include "app/Localised.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Templates.h"
#include "services/Services.h"

namespace {
Registered<TauntsPopupController> registered;

constexpr const char* tauntType = "taunt";
constexpr const char* everybodys = "Classic";
constexpr const char* frequentlyUsed = "Frequently Used";
constexpr double fadeTime = 0.1, slideTime = 0.15;

std::string PopularKey() { return Customer::Instance()->custId + "_frequently_used_taunts"; }

// Every player has the classic ones.
std::vector<std::string>& OwnedKeys() {
  std::vector<std::string>& owned = Customer::Instance()->ownedNonConsumableIds;
  if (std::ranges::none_of(owned, [](const auto& key) { return key.find("classic") != std::string::npos; }))
    for (const auto& cosmetic : DatabaseManager::GetNonConsWithCategory(everybodys))
      if (cosmetic->type == tauntType) owned.push_back(cosmetic->key);
  return owned;
}
}  // namespace

void TauntsPopupController::Bind(Binder& bind) {
  bind("container", container)("categoriesContainer", categoriesContainer)("imageTaunts", imageTauntsPanel);
  bind("textTaunts", textTauntsPanels)("categoriesScrollView", categoriesScrollView);
  bind("tauntsScrollView", tauntsScrollView);
  bind.Action("CloseTaunts", &TauntsPopupController::CloseButtonPressed);
}

void TauntsPopupController::LoadTauntsPopup() {
  ReadPopularTaunts();
  object().SetActive(true);
  BuildCategories();
  auto& group = object().GetOrAdd<CanvasGroup>();
  KillTweens(group);
  KillTweens(container);
  group.takesInput = true;
  group.opacity = 0;
  TweenTo(group, Property::Opacity, 1, fadeTime).Ease(Easing::Linear);
  container->rect.SetAnchoredPosition({0, -container->rect.Height()});
  TweenTo(container, Property::AnchoredY, 0, slideTime).Ease(Easing::Linear);
}

void TauntsPopupController::SlideOut(std::function<void()> then) {
  auto& group = object().GetOrAdd<CanvasGroup>();
  if (!std::exchange(group.takesInput, false)) return;  // on its way already
  TweenTo(group, Property::Opacity, 0, fadeTime).Ease(Easing::Linear);
  TweenTo(container, Property::AnchoredY, -container->rect.Height(), fadeTime)
      .Ease(Easing::Linear)
      .OnComplete([this, then = std::move(then)] {
        object().SetActive(false);
        if (then) then();
      });
}

// --- What was said most often ---

void TauntsPopupController::ReadPopularTaunts() {
  popularTaunts.clear();
  const auto counts = TryParseJson(Services::Current().preferences.GetText(PopularKey(), "{ }"));
  if (!counts || !counts->is_object()) return;
  for (const auto& [key, count] : counts->items())
    if (count.is_number_integer()) popularTaunts.emplace_back(key, count.get<int>());
}

void TauntsPopupController::CountTaunt(const std::string& key) {
  auto found = std::ranges::find(popularTaunts, key, [](const auto& taunt) { return taunt.first; });
  if (found == popularTaunts.end()) found = popularTaunts.insert(found, {key, 0});
  found->second++;
  std::ranges::stable_sort(popularTaunts, std::greater(), [](const auto& taunt) { return taunt.second; });
  Json counts = Json::object();
  for (const auto& [taunt, count] : popularTaunts) counts[taunt] = count;
  Services::Current().preferences.SetText(PopularKey(), JsonText(counts));
}

// --- Categories ---

void TauntsPopupController::BuildCategories() {
  categoriesContainer->DestroyChildren();
  std::vector<std::string> categories;
  for (const auto& taunt : DatabaseManager::GetOwnedNonCons(tauntType, OwnedKeys()))
    if (std::ranges::find(categories, taunt->category) == categories.end())
      categories.push_back(taunt->category);
  std::ranges::stable_partition(categories, [](const auto& category) { return category == everybodys; });
  if (!popularTaunts.empty()) categories.insert(categories.begin(), frequentlyUsed);
  for (const std::string& category : categories) AddCategory(category);
  if (categories.empty()) return;
  const std::string last = Customer::Instance()->SelectedTauntCategoryKey();
  TauntCategorySelected(std::ranges::find(categories, last) == categories.end() ? categories.front() : last);
}

void TauntsPopupController::AddCategory(const std::string& category) {
  Object& tab = Templates::Create("Battle/TauntCategory", *categoriesContainer);
  tab.name = category;
  tab.Child("categoryText")->Get<Text>()->SetText(Localised::Of(category));
  tab.Get<Button>()->clicked.Add(this, [this, category] { TauntCategorySelected(category); });
}

void TauntsPopupController::TauntCategorySelected(const std::string& category) {
  Customer::Instance()->SetSelectedTauntCategoryKey(category);
  for (const auto& tab : categoriesContainer->Children()) {
    if (tab->Destroyed()) continue;
    tab->Child("selectedImage")->SetActive(tab->name == category);
    if (tab->name != category) continue;
    Layout::RebuildNow(*categoriesContainer);
    categoriesScrollView->ScrollIntoView(*tab, 0);
  }
  ShowTaunts(TauntsOf(category));
  tauntsScrollView->SetScrollPosition({});
}

NonConList TauntsPopupController::TauntsOf(const std::string& category) const {
  constexpr size_t most = 10;
  NonConList taunts;
  if (category != frequentlyUsed) {
    taunts = DatabaseManager::GetOwnedNonConsWithCategory(category, OwnedKeys());
    std::erase_if(taunts, [](const auto& cosmetic) { return cosmetic->type != tauntType; });
    return taunts;
  }
  for (size_t i = 0; i < std::min(most, popularTaunts.size()); i++) {
    const auto taunt = DatabaseManager::GetNonConWithKey(popularTaunts[i].first);
    if (taunt && taunt->tauntType != "image") taunts.push_back(taunt);
  }
  return taunts;
}

// --- Taunts ---

void TauntsPopupController::ShowTaunts(const NonConList& taunts) {
  imageTauntsPanel->DestroyChildren();
  for (const auto& row : textTauntsPanels) row->DestroyChildren();
  size_t quips = 0;
  bool hasPictures = false;
  for (const auto& taunt : taunts) {
    const bool isPicture = TauntBubble::IsPicture(*taunt);
    if (!isPicture && (taunt->tauntText.empty() || taunt->tauntText == " ")) continue;
    hasPictures |= isPicture;
    Object& row = isPicture ? *imageTauntsPanel : *textTauntsPanels[quips++ % textTauntsPanels.size()];
    auto& cell = Templates::Create<TauntBubble>(isPicture ? "Battle/TauntImage" : "Battle/TauntText", row);
    cell.SetupTauntBubble(*taunt, true);
    cell.object().Get<Button>()->clicked.Add(this, [this, taunt] { ShowMyTaunt(*taunt); });
  }
  imageTauntsPanel->SetActive(hasPictures);
}

void TauntsPopupController::ShowMyTaunt(const TQNonCon& taunt) {
  SlideOut([this, taunt] {
    CountTaunt(taunt.key);
    chosen(taunt);
  });
}
