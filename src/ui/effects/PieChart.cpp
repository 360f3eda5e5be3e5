/*
 * Draws counts as a pie by cloning a wedge and a label for each positive count. A call first
 * clears the earlier clones, then walks the values in order while a running start between 0 and 1
 * says where the next wedge begins. At the end the parent of the wedges pops up to full size.
 */
#include "ui/effects/PieChart.h"

#include <numbers>

#include "app/Localised.h"
#include "engine/core/Tweens.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace {
Registered<PieChart> registered;

void DestroyCopies(const Object& original) {
  for (const auto& child : original.Parent()->Children()) {
    // Whatever stands beside the template goes, so each template needs a parent that holds nothing
    // else to be kept.
    if (child.get() != &original) child->Destroy();
  }
}
}  // namespace

void PieChart::Bind(Binder& bind) { bind("wedge", wedgeTemplate)("label", labelTemplate); }

void PieChart::SetPieChartValues(const OrderedMap<std::string, int>& values, const Colours& colours,
                                 bool showKeys) {
  DestroyCopies(*wedgeTemplate);
  DestroyCopies(*labelTemplate);
  int sum = 0;
  // Negative counts are taken as 0 here and skipped below, so the shares of the drawn wedges add
  // up to 1.
  for (const auto& [key, count] : values) sum += std::max(0, count);
  float start = 0;
  for (const auto& [key, count] : values) {
    if (count <= 0) continue;
    const float part = static_cast<float>(count) / static_cast<float>(sum);
    const auto look = colours.find(key);
    AddWedge(start, look == colours.end() ? Color::White() : look->second);
    const std::string name = showKeys ? Localised::Of(key) : "";
    // The label sits at the middle of its share. A count of 1 gets none, even when names are
    // shown.
    AddLabel(start + part / 2, count == sum, count == 1 ? "" : showKeys ? name : std::to_string(count));
    start += part;
  }
  Object& wedges = *wedgeTemplate->Parent();
  // A pop from an earlier call may still be running and would go on changing the scale.
  KillTweens(wedges);
  wedges.rect.SetScale(0.7f);
  TweenTo(wedges, Property::Scale, 1, 0.4).Ease(Easing::OutBack);
}

// Each reaches to the end, below those after it: nothing shines through between two.
void PieChart::AddWedge(float start, const std::variant<Color, std::string>& look) {
  Object& wedge = wedgeTemplate->Clone();
  wedge.SetActive(true);
  // Counts of 1 and 3 give starts of 0 and 0.25: the first wedge is a full disc, the second is
  // turned by -90 degrees and filled to 0.75, leaving a quarter of the first in sight.
  wedge.rect.SetAngle(-360 * start);
  auto& image = *wedge.Get<Image>();
  image.fillAmount = 1 - start;
  if (const auto* colour = std::get_if<Color>(&look)) {
    image.color = *colour;
    return;
  }
  auto& picture = *wedge.Find("WedgeImage")->Get<Image>();
  picture.object().SetActive(true);
  picture.SetSprite("DeckBuilding/" + std::get<std::string>(look));
  // The picture turns with its wedge but has a fill of its own, which must match.
  picture.fillAmount = 1 - start;
}

void PieChart::AddLabel(float middle, bool alone, const std::string& text) {
  if (text.empty()) return;
  Object& label = labelTemplate->Clone();
  label.SetActive(true);
  const float angle = middle * 2 * std::numbers::pi_v<float>;
  // Sine for x and cosine for y measure the angle clockwise from the top: a middle of 0.125 is 45
  // degrees, about 78 to the right and 78 up. A lone label stays where the template has it.
  if (!alone) label.rect.SetAnchoredPosition(Vec2{std::sin(angle), std::cos(angle)} * labelDistance);
  label.Get<Text>()->SetText(text);
}
