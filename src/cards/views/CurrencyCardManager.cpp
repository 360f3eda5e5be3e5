#include "cards/views/CurrencyCardManager.h"

#include "account/AccountRequests.h"
#include "app/LocalisationManager.h"
#include "app/Localised.h"
#include "app/Numbers.h"
#include "cards/views/CardManagerView.h"
#include "engine/core/Binder.h"
#include "engine/data/Unicode.h"
#include "engine/ui/ComponentTypes.h"
#include "services/Services.h"
#include "ui/images/ImageManager.h"

namespace {

Registered<CurrencyCardManager> registered;

constexpr int tradeTokens = 3000, gems = 4000, instantGenerator = 6003;

// The currencies whose pictures ship with the game.
struct Shipped {
  int id;
  const char *key, *otherwise;
  bool upperCase;
  const char *top, *bottom, *picture;
};
constexpr Shipped shipped[] = {
    {0, "LK_Coins", "", true, "#FFFDF8", "#F8E0A2", "Sprites/Cards/Currency/coinCard"},
    {gems, "LK_Gems", "", true, "#FFFCFD", "#F5B2E7", "Sprites/Cards/Currency/gemCard"},
    {4010, "LK_SEASON PASS POINTS", "SEASON PASS\n POINTS", true, "#EFFFD8", "#93FF5C",
     "Sprites/Cards/Currency/bpCard"},
    {-1, "LK_XP", "", false, "#FFFCFD", "#F5B2E7", "Sprites/Cards/Currency/xpCard"},
};

struct Generator {
  int id;
  const char* colour;
};
constexpr Generator generators[] = {
    {6000, "#91C6FA"}, {6001, "#EA57D8"}, {6002, "#77FA53"}, {6003, "#EB3F2B"}};

template <class Entry, size_t count>
const Entry* Find(const Entry (&entries)[count], int id) {
  const auto found =
      std::find_if(std::begin(entries), std::end(entries), [id](auto& one) { return one.id == id; });
  return found == std::end(entries) ? nullptr : found;
}

TextGradient Gradient(const char* top, const char* bottom) {
  return TextGradient::Vertical(Color::Hex(top), Color::Hex(bottom));
}

}  // namespace

void CurrencyCardManager::Bind(Binder& bind) {
  bind("frontImage", frontImage)("frontText", frontText)("container", container)("banner", banner);
}

void CurrencyCardManager::OnRectChanged() {
  if (container) CardManagerView::Fit(*container, object().rect.Size());
}

void CurrencyCardManager::SetData(const std::optional<TQCurrencyCardOld>& card) {
  container->SetActive(card.has_value());
  if (card) SetCurrencyAndQuantity(card->currency, card->quantityString);
}

void CurrencyCardManager::SetCurrencyAndQuantity(const std::string& code, const std::string& quantityString) {
  const auto id = ToNumber(code), amount = ToNumber(quantityString);
  if (!id || !amount) return;
  currencyID = *id;
  quantity = *amount;
  currency = code;
  filekey.clear();
  PlaceLabel(Find(generators, currencyID) != nullptr);
  if (const Shipped* known = Find(shipped, currencyID)) {
    const bool isOneGem = currencyID == gems && Numbers::IsOne(quantity);  // none of the others comes alone
    const std::string name =
        isOneGem ? Localised::Of("Gem") : LocalisationManager::GetLocalisedText(known->key, known->otherwise);
    frontText->look.gradient = Gradient(known->top, known->bottom);
    frontText->color = Color::White();
    frontText->SetText(quantityString + " " + (known->upperCase ? ToUpper(name) : name));
    frontImage->LoadTextureResource(known->picture);
    return;
  }
  ShowLabel();
  FindPicture();
}

// Generators are tall: their names stand in a strip at the bottom.
void CurrencyCardManager::PlaceLabel(bool atBottom) {
  RectTransform& place = frontText->object().rect;
  place.SetAnchors(atBottom ? Vec2{0.1f, 0} : Vec2{0.11f, 0.105f},
                   atBottom ? Vec2{0.9f, 0.15f} : Vec2{0.89f, 0.252f});
  place.SetOffsets({}, {});
}

void CurrencyCardManager::ShowLabel() {
  const std::string number = std::to_string(quantity);
  const Generator* generator = Find(generators, currencyID);
  frontText->look.gradient.reset();
  frontText->color = generator ? Color::Hex(generator->colour) : Color::White();
  std::string label;
  if (currencyID == tradeTokens) {
    label = Localised::Of("[NUMBER]\\nTRADE", number);
    frontText->look.gradient = Gradient("#F8FEFE", "#95E2F6");
  } else if (generator) {
    const bool areSeveral = currencyID == instantGenerator && quantity >= 2;  // the others are single ones
    label = Localised::Of(areSeveral ? "{0} GENERATORS" : "[NUMBER] GENERATOR", number);
  }
  frontText->SetText(label);
}

void CurrencyCardManager::FindPicture() {
  ImageManager::LoadImageForKey("", frontImage);  // until its key is known
  const std::string preference = "currency_" + std::to_string(currencyID);
  filekey = Services::Current().preferences.GetText(preference);
  if (!filekey.empty()) return SetCurrencyCardImageForTheme();
  Send<CurrencyWithCodeRequest>(currency).Then(this,
                                               [this, code = currency, preference](const auto& request) {
                                                 const std::string key = request->FileKey();
                                                 if (key.empty()) return;
                                                 Services::Current().preferences.SetText(preference, key);
                                                 if (code != currency) return;
                                                 filekey = key;
                                                 SetCurrencyCardImageForTheme();
                                               });
}

void CurrencyCardManager::SetCurrencyCardImageForTheme() {
  if (filekey.empty() || !object().ActiveInHierarchy()) return;
  ImageManager::LoadImageForKey(std::exchange(filekey, {}), frontImage);
}
