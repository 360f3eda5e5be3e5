#include "cards/views/YOLFrontFace.h"

#include "account/Customer.h"
#include "app/LocalisationManager.h"
#include "app/Localised.h"
#include "cards/ownership/CardSummaryManager.h"
#include "cards/views/CardFoil.h"
#include "engine/core/Binder.h"
#include "engine/data/Unicode.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Theme.h"
#include "ui/effects/AlbumsData.h"

namespace {

Registered<YOLFrontFace> registered;

struct RarityLook {
  const char* specialFrame;  // null: the album's plain one, with a rim in the rarity's colour
  const char* gem;           // null: none, and none of the rest
  const char* name;          // by localisation key
  ThemeColour colour;
};
RarityLook LookOf(CardRarityTier tier) {
  switch (tier) {
    case CardRarityTier::RARE:
      return {nullptr, "Cards/Rarity/rarityRare", "Rare", "rarityRARE"};
    case CardRarityTier::EPIC:
      return {nullptr, "Cards/Rarity/rarityEpic", "Epic", "rarityEPIC"};
    case CardRarityTier::LEGENDARY:
      return {"Legendary", "Cards/Rarity/rarityLegendary", "Legendary", "rarityLEGENDARY"};
    case CardRarityTier::FUSION:
      return {"Fusion", "Cards/Rarity/fusion_2", "Fusion", "rarityFUSION"};
    case CardRarityTier::ULTRAFUSION:
      return {"Fusion_2", "Cards/Rarity/fusion_3", "Ultra Fusion", "rarityULTRAFUSION"};
    case CardRarityTier::MYTHIC:
      return {"Mythic", "Cards/Rarity/rarityMythic", "Mythic", "rarityMYTHIC"};
    default:
      return {};
  }
}

// How a card that isn't simply found in packs is obtained.
struct Tag {
  const char* acquireType;
  bool ingredient;
  const char* sprite;
  bool translated;  // Brazilian Portuguese has its own
};
constexpr Tag tags[] = {
    {"limited", false, "limitedCard", true},      {"limited", true, "limitedIngredient", false},
    {"level", false, "levelUpReward", true},      {"level", true, "levelUpReward", true},
    {"crafted", false, "crafted", true},          {"crafted", true, "crafted", true},
    {"referral", false, "referralReward", false}, {"referral", true, "referralReward", false},
};
constexpr Tag ingredientTag{"", true, "fusionIngredient", true};

const Tag* TagOf(const RWCardModel& card) {
  for (const Tag& tag : tags) {
    if (tag.acquireType == card.acquireType && tag.ingredient == card.IsComponent()) return &tag;
  }
  return card.IsComponent() ? &ingredientTag : nullptr;
}

}  // namespace

void YOLFrontFace::Bind(Binder& bind) {
  CardFace::Bind(bind);
  bind("mainImage", mainImage)("frameImage", frameImage)("nameText", nameText)("rarityImage", rarityImage);
  bind.Optional("collectionLogoImage", collectionLogoImage);
  bind.Optional("tagUnderlay", tagUnderlay).Optional("rarityText", rarityText);
  bind("veil", veil)("namePlate", namePlate)("foil", foil)("rarityRim", rarityRim);
}

void YOLFrontFace::SetCardData(CardModel card, Shared<RWCollection> itsCollection) {
  if (forceOwned && loaded && card == cardModel) return;
  cardModel = std::move(card);
  collection = std::move(itsCollection);
  loaded = false;
  if (!object().Parent()->ActiveInHierarchy()) return;  // once it is shown
  object().SetActive(true);
  ComposeOnce();
}

void YOLFrontFace::ComposeOnce() {
  if (!cardModel || std::exchange(loaded, true)) return;
  ComposeCard();
  if (!Customer::Instance()) DisableLoadingImage();
}

void YOLFrontFace::ComposeCard() {
  CardFace::ComposeCard();
  if (!cardModel) return;
  imageLayers = 2;
  const auto table = CardSummaryManager::Instance();
  owned = forceOwned || (table && table->IsCardOwned(cardModel->id));
  isProtected = table && table->IsCardProtected(cardModel->id);

  LoadLayer(mainImage, mainImageFilekey, cardModel->GetAsset("img") + (fullSize ? "" : "_r"), !owned);
  ShowAlbum();
  ShowFrame();
  LoadLogo(collectionLogoImage, logoFilekey);
  ShowTag();
  nameText->SetText(ToUpper(cardModel->name));
  ShowRarity();
  Composed();
}

void YOLFrontFace::GiveRoomForAbility(bool hasAbility) {
  constexpr float alone = 1.2f, plateWithAbility = 0.35f, plateAlone = 0.1f;
  mainImage->object().rect.SetScale(hasAbility ? 1 : alone);
  const float place = hasAbility ? plateWithAbility : plateAlone;
  namePlate->object().rect.SetAnchors({0.5f, place}, {0.5f, place});
  veil->object().rect.SetAnchors({0, 0}, {1, place + 0.13f});
}

void YOLFrontFace::ShowAlbum() {
  const auto colour = [this](AlbumsData::Shade shade) {
    return AlbumsData::ColourOf(cardModel->albumKey, shade);
  };
  veil->color = colour(AlbumsData::Shade::Night);
  namePlate->color = colour(AlbumsData::Shade::Plain);
  if (loadingImage) loadingImage->color = colour(AlbumsData::Shade::Deep);
  for (const Ref<Graphic>& part : {veil, namePlate, loadingImage})
    if (part) part->SetMaterial("_GreyScale", owned ? 0.0f : 1.0f);
}

void YOLFrontFace::ShowFrame() {
  const char* special = LookOf(cardModel->rarityTier()).specialFrame;
  frameImage->SetSprite(
      special ? fmt::format("Cards/Special Frames/{}_Frame_{}", cardModel->albumKey, special)
              : fmt::format("Cards/Frames/{}_frame{}", cardModel->albumKey, fullSize ? "" : "_small"));
  frameImage->SetMaterial("_GreyScale", owned ? 0.0f : 1.0f);
}

void YOLFrontFace::ShowTag() {
  if (!tagUnderlay) return;
  const Tag* tag = TagOf(*cardModel);
  tagUnderlay->object().SetActive(tag != nullptr);
  if (!tag) return;
  const std::string& language = LocalisationManager::Get().languageKey;
  const std::string folder = tag->translated && language == "pt_BR" ? language + "/" : "";
  tagUnderlay->SetSprite(
      fmt::format("Cards/Tags/{}{}-{}", folder, ToLower(cardModel->albumKey), tag->sprite));
}

void YOLFrontFace::ShowRarity() {
  const CardRarityTier tier = cardModel->rarityTier();
  const auto [frame, gem, name, colour] = LookOf(tier);
  rarityImage->object().SetActive(gem);
  if (gem) rarityImage->SetSprite(gem);
  foil->Show(owned ? tier : CardRarityTier::COMMON);
  rarityRim->object().SetActive(gem && !frame && owned);
  if (rarityText) rarityText->object().SetActive(gem);
  if (!gem) return;
  const Theme& theme = Theme::Get();
  rarityRim->shape.border =
      Fill::Vertical(theme.ColorOf(colour), theme.ColorNamed(std::string(colour.name) + "Deep"));
  if (!rarityText) return;
  rarityText->SetText(ToUpper(Localised::Of(name)));
  rarityText->color = theme.ColorOf(owned ? colour : "quiet");
}

void YOLFrontFace::CardRecycled() {
  CardFace::CardRecycled();
  for (const Ref<Image>& picture : {mainImage, collectionLogoImage}) {
    if (picture) picture->color = Color::White(0);
  }
  CoverWithLoadingImage();
}
