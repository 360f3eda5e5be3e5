#include "ui/navigation/TabRow.h"

#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/core/Tweens.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "engine/ui/Theme.h"
#include "ui/widgets/Badge.h"

void TabRow::Bind(Binder& bind) {
  bind("row", row)("light", light);
  bind.Value("tabs", titles).Value("icons", icons);
}

void TabRow::Awake() {
  for (size_t i = 0; i < titles.size(); ++i) AddTab(i < icons.size() ? icons[i] : "", i);
  light->SetActive(!titles.empty());
  Arrange();
}

void TabRow::AddTab(const std::string& icon, size_t index) {
  Object& tab = Templates::Create(tabTemplate, *row);
  tab.Find("label")->Get<Localised>()->Show(titles[index]);
  if (Object* picture = tab.Find("icon")) picture->Get<Image>()->SetSprite(icon);
  auto* button = tab.Get<Button>();
  button->clicked.Add(this, [this, index] { ButtonPressedForIndex(static_cast<int>(index)); });
  tabs.push_back(button);
}

void TabRow::Arrange() {
  const auto isShown = [](const Ref<Button>& tab) { return tab->object().ActiveSelf(); };
  const float width = 1.0f / static_cast<float>(std::max<ptrdiff_t>(1, std::ranges::count_if(tabs, isShown)));
  float left = 0;
  for (const auto& tab : tabs) {
    const float right = left + (isShown(tab) ? width : 0);
    tab->object().rect.SetAnchors({left, 0}, {right, 1});
    tab->object().rect.SetOffsets({}, {});
    left = right;
  }
  Highlight(selected);
}

void TabRow::ShowTab(int index, bool shown) {
  GetButton(index)->object().SetActive(shown);
  Arrange();
}

Button* TabRow::GetButton(int index) const {
  return index >= 0 && index < TabCount() ? tabs[index].Get() : nullptr;
}

void TabRow::SetButtonTexts(const std::vector<std::string>& texts) {
  for (size_t i = 0; i < std::min(texts.size(), tabs.size()); ++i) {
    titles[i] = texts[i];
    tabs[i]->object().Find("label")->Get<Localised>()->Show(texts[i]);
  }
}

void TabRow::SetButtonsToInteractable() {
  for (auto& tab : tabs) tab->SetInteractable(true);
}

void TabRow::SetBadge(int index, int count) {
  GetButton(index)->object().Find("badge")->Get<Badge>()->Show(count);
}

void TabRow::ButtonPressedForIndex(int index) {
  if (!GetButton(index)) return;
  Highlight(index);
  Report(index);
}

void TabRow::Highlight(int index) {
  if (!GetButton(index)) return;
  const bool glides = object().ActiveInHierarchy() && index != selected;
  selected = index;
  for (int i = 0; i < TabCount(); ++i) {
    const Color ink = Theme::Get().ColorOf(i == index ? ThemeColour("ink") : "quiet");
    tabs[i]->object().Find("label")->Get<Text>()->color = ink;
    if (Object* icon = tabs[i]->object().Find("icon")) icon->Get<Image>()->color = ink;
  }
  const RectTransform& place = tabs[index]->object().rect;
  KillTweens(light);
  TweenTo(light, Property::AnchorMin, place.AnchorMin(), glides ? 0.22 : 0);
  TweenTo(light, Property::AnchorMax, place.AnchorMax(), glides ? 0.22 : 0);
}
