#include "cards/views/CardOverlay.h"

#include <cmath>

#include "app/LocalisationManager.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/data/Unicode.h"
#include "engine/ui/ComponentTypes.h"

namespace {

Registered<CardOverlay> registered;

// Both signs are strong colours: a plain red is lost on that of power.
const Color yellow = Color::Hex("#FFEB04"), red = Color::Hex("#FFA6A6");

constexpr std::pair<const char*, const char*> lozenges[] = {
    {"SEA", "oceansAndSeas"}, {"SCI", "science"},    {"SPA", "space"},
    {"PAL", "prehistory"},    {"GEO", "geo"},        {"TECH", "tech"},
    {"ARTS", "arts"},         {"LOL", "lifeOnLand"}, {"EXP", "exploration"}};

std::string LozengeOf(const std::string& album) {
  for (const auto& [code, name] : lozenges) {
    if (album == code) return fmt::format("Cards/CardOverlay/{}TxtContainer", name);
  }
  return {};
}

std::string Icon(const std::string& name) { return "<sprite name=\"" + name + "\">"; }

// The picture of the first moment that the text names; empty when it names none.
std::string SignOf(const std::string& abilityText) {
  constexpr std::pair<const char*, const char*> moments[] = {{":play:", "play"},
                                                             {":return:", "return"},
                                                             {":draw:", "draw"},
                                                             {":turnstart:", "turnStart"},
                                                             {":startgame:", "startgame"}};
  const auto place = [&](const auto& moment) { return abilityText.find(moment.first); };
  const auto& first = *std::ranges::min_element(moments, {}, place);
  if (place(first) == std::string::npos) return {};
  return "Text/" + LocalisationManager::GetCardIconSpriteName(first.second);
}

Color Compare(int value, int usual, const Color& above, const Color& below) {
  return value > usual ? above : value < usual ? below : Color::White();
}

void SetLargestSize(const Ref<Text>& text, float size) {
  if (!text) return;
  TextStyle style = text->Style();
  style.size = size;
  text->SetStyle(style);
}

}  // namespace

std::string CardOverlay::WithIcons(std::string abilityText) {
  const auto ofLanguage = [](const char* name) {
    return Icon(LocalisationManager::GetCardIconSpriteName(name));
  };
  // Longer tokens first: ":power/turn:" begins like ":power:". At the space U+00A0 no line breaks, so that a
  // number stays with its icon.
  const std::pair<const char*, std::string> tokens[] = {
      {":power/turn:", "\u00A0" + Icon("power") + Icon("ppt")},
      {":energy/turn:", "\u00A0" + Icon("energy") + Icon("ept")},
      {":power:", "\u00A0" + Icon("power")},
      {":energy:", "\u00A0" + Icon("energy")},
      {":burn:", Icon("burn") + " "},
      {":lock:", Icon("lock")},
      {":return:", ofLanguage("return")},
      {":draw:", ofLanguage("draw")},
      {":play:", ofLanguage("play")},
      {":turnstart:", ofLanguage("turnStart")},
      {":startgame:", ofLanguage("startgame")},
  };
  for (const auto& [token, icons] : tokens) ReplaceAll(abilityText, token, icons);
  return abilityText;
}

void CardOverlay::Bind(Binder& bind) {
  bind("powerText", powerText)("energyText", energyText)("powerImage", powerImage)("energyImage",
                                                                                   energyImage);
  bind.Optional("abilityLozenge", abilityLozenge);
  bind.Optional("abilityTitle", abilityTitle).Optional("abilityDescription", abilityDescription);
  bind.Optional("abilitySign", abilitySign);
  bind.Value("inGameMode", inGameMode).Value("willNotResizeAbilityText", willNotResizeAbilityText);
}

void CardOverlay::LayoutForCardModel(CardModel card) {
  cardModel = std::move(card);
  ResetValues();
  if (cardModel && abilityLozenge) ShowAbility();
  if (cardModel && abilitySign) {
    const std::string sign = SignOf(cardModel->abilityText);
    abilitySign->object().SetActive(!sign.empty());
    abilitySign->SetSprite(sign);
    abilitySign->SetMaterial("_GreyScale", owned ? 0.0f : 1.0f);
  }
  for (const Ref<Image>& icon : {powerImage, energyImage})
    icon->SetMaterial("_GreyScale", owned ? 0.0f : 1.0f);
}

void CardOverlay::ShowAbility() {
  const bool hasAbility = !cardModel->abilityTitle.empty();
  abilityLozenge->object().SetActive(hasAbility);
  if (!hasAbility) return;
  abilityLozenge->SetSprite(LozengeOf(cardModel->albumKey));
  abilityLozenge->SetMaterial("_GreyScale", owned ? 0.0f : 1.0f);
  if (!abilityDescription) return;
  TextStyle style = abilityDescription->Style();
  style.alignment = cardModel->abilityFormatCentre ? TextAlignment::Center : TextAlignment::Left;
  abilityDescription->SetStyle(style);
  abilityDescription->SetText(WithIcons(cardModel->abilityText));
  abilityTitle->SetText(cardModel->abilityTitle);
}

void CardOverlay::ResetValues() {
  if (!cardModel) return;
  isLerping = false;
  SetPowerLabel(cardModel->power);
  SetEnergy(cardModel->energy);
  if (abilityLozenge) abilityLozenge->SetSprite("");
}

void CardOverlay::SetPower(int power) {
  if (!inGameMode) return SetPowerLabel(power);
  if (isLerping && power == static_cast<int>(endPower)) return;
  startPower = static_cast<float>(currentPower);
  endPower = static_cast<float>(power);
  lerpTime = 0;
  isLerping = true;
}

void CardOverlay::SetPowerLabel(int power) {
  currentPower = power;
  powerText->SetText(std::to_string(power));
  if (cardModel) powerText->color = Compare(power, cardModel->power, yellow, red);
}

void CardOverlay::SetEnergy(int energy) {
  currentEnergy = energy;
  energyText->SetText(std::to_string(energy));
  if (cardModel) energyText->color = Compare(energy, cardModel->energy, red, yellow);
}

void CardOverlay::Update() {
  if (!isLerping) return;
  lerpTime = std::min(lerpTime + static_cast<float>(world().clock.delta), lerpDuration);
  SetPowerLabel(static_cast<int>(std::nearbyint(std::lerp(startPower, endPower, lerpTime / lerpDuration))));
  isLerping = lerpTime < lerpDuration;
}

void CardOverlay::FitTexts() {
  const float height = object().rect.Height();
  if (willNotResizeAbilityText || height <= 0) return;
  SetLargestSize(abilityDescription, height / 28);
  SetLargestSize(abilityTitle, height / 21);
}

void CardOverlay::ShowAbilityTitleAndDescription() {
  for (const Ref<Text>& text : {abilityTitle, abilityDescription}) {
    if (text) text->object().SetActive(true);
  }
}

void CardOverlay::HideAbilityTitleAndDescription() {
  for (const Ref<Text>& text : {abilityTitle, abilityDescription}) {
    if (text) text->object().SetActive(false);
  }
}
