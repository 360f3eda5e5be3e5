#include "collection/decks/DeckSaveController.h"

#include "account/Customer.h"
#include "app/AppStaticData.h"
#include "app/Localised.h"
#include "cards/db/DatabaseManager.h"
#include "cards/decks/DeckFirebaseManager.h"
#include "cards/decks/DeckName.h"
#include "engine/core/World.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Button.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Image.h"
#include "engine/ui/TextField.h"
#include "services/Services.h"
#include "ui/images/ImageManager.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {
Registered<DeckSaveController> registered;
Registered<DeckImageCellView> cell;
Registered<DeckSeparatorCellView> separator;

bool IsHeading(const std::string& key) { return key.starts_with('!'); }

// What the player owns, and what everybody has.
std::vector<std::string> KeysOf(const std::string& type, const char* standard) {
  std::vector<std::string> keys, classic = {"!CLASSIC", standard};
  if (const Customer* player = Customer::Instance())
    for (const auto& cosmetic : DatabaseManager::GetOwnedNonCons(type, player->ownedNonConsumableIds))
      (cosmetic->category == "Classic" ? classic : keys).push_back(cosmetic->key);
  if (!keys.empty()) keys.insert(keys.begin(), "!PREMIUM");
  keys.insert(keys.end(), classic.begin(), classic.end());
  return keys;
}

// Decks from before the catalogue of cosmetics keep their old members.
void Dress(std::string& old, std::string& current, const std::string& key) {
  (old.empty() ? current : old) = key;
}
}  // namespace

void DeckSaveController::Bind(Binder& bind) {
  bind("scroller", scroller)("cardBackScroller", cardBackScroller)("inputField", inputField);
  bind("titleLabel", titleLabel)("limitLabel", limitLabel);
  bind("saveDeckButton", saveDeckButton);
  bind("deckSleeveImage", deckSleeveImage)("deckCardbackImage", deckCardbackImage);
  bind.Action("ValueChangeCheck", &DeckSaveController::CheckIfCanSaveDeck);
  bind.Action("InputFocused", &DeckSaveController::InputFocused);
  bind.Action("SaveDeckButtonPressed", &DeckSaveController::SaveDeckButtonPressed);
}

void DeckSaveController::Setup(const RWDeck& deck, const char* title) {
  newDeck = deck;
  if (!deck.key.empty()) before = deck;
  titleLabel->SetText(Localised::Of(title));
  holdsDefaultName = deck.key.empty();
  inputField->SetText(holdsDefaultName ? Localised::Of("UNTITLED DECK") : DeckName::Of(deck));
  sleeves.chosen = deck.Sleeve();
  cardBacks.chosen = deck.CardBack();
  LoadDeckImages();
}

void DeckSaveController::LoadDeckImages() {
  sleeves.pictureOf = [](const std::string& key) { return DeckCosmetics::SleevePicture(key); };
  cardBacks.pictureOf = &DeckCosmetics::CardBackPicture;
  sleeves.keys = KeysOf("deck_sleeve", DeckCosmetics::standardSleeve);
  cardBacks.keys = KeysOf("card_back", DeckCosmetics::classicCardBack);
  for (const auto& [choice, list] :
       {std::pair(&sleeves, scroller.Get()), {&cardBacks, cardBackScroller.Get()}}) {
    choice->changed = [this] { ChoicesChanged(); };
    list->SetSource(*choice);
    list->cellViewVisibilityChanged.Add(this, [](CellView& shown) {
      auto* image = dynamic_cast<DeckImageCellView*>(&shown);
      if (image && image->active) image->LoadDeckImage();
    });
  }
  ChoicesChanged();
  // More sleeves that everybody has. Without them there is still the standard one.
  Services::Current().database.Reference("deck_images").Read([self = Ref(this)](const DataSnapshot& names) {
    if (!self || !names.value.is_array()) return;
    for (const Json& name : names.value)
      if (name.is_string()) self->sleeves.keys.push_back(name.get<std::string>());
    self->scroller->ReloadData(true);
  });
}

void DeckSaveController::ChoicesChanged() {
  scroller->ReloadData(true);
  cardBackScroller->ReloadData(true);
  ImageManager::LoadImageForKey(DeckCosmetics::SleevePicture(sleeves.chosen), deckSleeveImage);
  ImageManager::LoadImageForKey(DeckCosmetics::GameCardBackPicture(cardBacks.chosen), deckCardbackImage);
  CheckIfCanSaveDeck();
}

void DeckSaveController::InputFocused() {
  if (std::exchange(holdsDefaultName, false)) inputField->Clear();
}

void DeckSaveController::CheckIfCanSaveDeck() {
  const size_t length = Utf16Length(inputField->GetText());
  const int limit = AppStaticData::Get().deck_name_limit();
  const bool tooLong = limit > 0 && length > static_cast<size_t>(limit);
  limitLabel->SetActive(tooLong);
  saveDeckButton->SetInteractable(length > 0 && !tooLong);
}

void DeckSaveController::SaveDeckButtonPressed() {
  if (inputField->GetText() != DeckName::Of(newDeck)) newDeck.name = inputField->GetText();
  // A copy doesn't keep the old members of the deck that it was made from.
  if (!before) newDeck.image = newDeck.deck_sleeve = newDeck.card_back = newDeck.card_back_game = "";
  Dress(newDeck.deck_sleeve, newDeck.deck_sleeve_v2, sleeves.chosen);
  Dress(newDeck.card_back, newDeck.card_back_v2, cardBacks.chosen);
  Dress(newDeck.card_back_game, newDeck.card_back_game_v2, cardBacks.chosen + "Game");
  if (newDeck.key.empty()) newDeck.created = world().clock.UtcSeconds();
  DeckFirebaseManager::WriteDeckToFirebase(*this, newDeck, [this](bool written) {
    unanswered = !written;
    if (!written)
      return CanvasOverlay::ShowErrorMessage(Localised::Of("The deck could not be saved. Please try again."));
    closed.Add(this, [this] { saved(newDeck); });  // the builder leaves once this has gone
    Close();
  });
}

void DeckSaveController::Close() {
  if (std::exchange(unanswered, false)) DeckFirebaseManager::GiveUpWrite(newDeck.key, before);
  Popup::Close();
}

// --- Choices ---

float DeckSaveController::Choice::GetCellViewSize(ListView& list, int dataIndex) {
  return list.object().rect.Height() * (IsHeading(keys[static_cast<size_t>(dataIndex)]) ? 0.28f : 0.7f);
}

CellView* DeckSaveController::Choice::GetCellView(ListView& list, int dataIndex, int) {
  const std::string key = keys[static_cast<size_t>(dataIndex)];
  if (IsHeading(key)) {
    auto& heading = list.TakeCell<DeckSeparatorCellView>("DeckBuilding/DeckSeparatorCell");
    heading.SetupCell(Localised::Of(key.substr(1)));
    return &heading;
  }
  auto& view = list.TakeCell<DeckImageCellView>("DeckBuilding/DeckImageCell");
  view.SetData(pictureOf(key), key == chosen, [this, key] {
    chosen = key;
    changed();
  });
  return &view;
}

void DeckImageCellView::Bind(Binder& bind) {
  bind("cellImage", cellImage)("selectedImage", selectedImage);
  bind.Action("CellPressed", std::function([this](Object&) {
                const auto call = pressed;  // the press gives the cell another one
                call();
              }));
}

void DeckImageCellView::SetData(const std::string& newPicture, bool selected,
                                std::function<void()> newPressed) {
  pressed = std::move(newPressed);
  selectedImage->SetActive(selected);
  if (picture == newPicture) return;
  picture = newPicture;
  if (active) LoadDeckImage();
}

void DeckImageCellView::LoadDeckImage() { ImageManager::LoadImageForKey(picture, cellImage); }
