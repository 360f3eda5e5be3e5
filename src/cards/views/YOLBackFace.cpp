#include "cards/views/YOLBackFace.h"

#include "cards/db/CatalogueRequests.h"
#include "engine/core/Binder.h"
#include "engine/data/Unicode.h"
#include "engine/ui/ComponentTypes.h"

namespace {

Registered<YOLBackFace> registered;

struct ScrollLook {
  const char *album, *bar, *knob, *divide;
};
constexpr ScrollLook scrollLooks[] = {
    {"SEA", "oceansAndSeas", "oceanAndSea", "oceanAndSeas"},
    {"SCI", "science", "science", "science"},
    {"SPA", "space", "space", "space"},
    {"PAL", "prehistoric", "prehistoric", "prehistoric"},
    {"GEO", "geo", "geo", "geo"},
    {"TECH", "tech", "tech", "tech"},
    {"ARTS", "arts", "arts", "arts"},
    {"LOL", "lifeOnLand", "lifeOnLand", "lifeOnLand"},
    {"EXP", "exploration", "exploration", "exploration"},
};

}  // namespace

void YOLBackFace::Bind(Binder& bind) {
  CardFace::Bind(bind);
  bind("frameImage", frameImage)("nameText", nameText)("dykCopyText", dykCopyText)("scrollRect", scrollRect);
  bind("collectionLogoImage", collectionLogoImage)("scrollBarBgImage", scrollBarBgImage);
  bind("scrollBarHandleImage", scrollBarHandleImage)("scrollRectTopImage", scrollRectTopImage);
  bind("scrollRectBottomImage", scrollRectBottomImage);
}

void YOLBackFace::ComposeCard() {
  CardFace::ComposeCard();
  imageLayers = 2;
  scrollRect->SetScrollPosition({});
  if (object().ActiveInHierarchy() && cardModel) LoadTemplate();
}

void YOLBackFace::LoadTemplate() {
  LoadFrameImage();
  LoadCollectionLogo();
  LoadDYKText();
  nameText->SetText(ToUpper(cardModel->name));
  LoadParentAlbumAssets();
  Composed();
}

void YOLBackFace::LoadFrameImage() {
  frameImage->SetSprite(fmt::format("Cards/Backs/{}_back", cardModel->albumKey));
}

void YOLBackFace::LoadCollectionLogo() { LoadLogo(collectionLogoImage, logoFilekey); }

void YOLBackFace::LoadDYKText() {
  dykCopyText->SetText(DatabaseManager::GetDYKText(cardModel->id));
  if (!dykCopyText->GetText().empty()) return imageLoaded(nullptr, true);
  Send<CardModelDYKRequest>(*cardModel).Then(this, [this, card = cardModel](const auto& request) {
    if (card != cardModel) return;
    dykCopyText->SetText(request->answer);
    imageLoaded(nullptr, true);
  });
}

void YOLBackFace::LoadParentAlbumAssets() {
  const auto look = std::find_if(std::begin(scrollLooks), std::end(scrollLooks),
                                 [&](const ScrollLook& one) { return one.album == cardModel->albumKey; });
  if (look == std::end(scrollLooks)) return;
  scrollBarBgImage->SetSprite(fmt::format("Cards/{}ScrollBar", look->bar));
  scrollBarHandleImage->SetSprite(fmt::format("Cards/{}ScrollKnob", look->knob));
  for (const auto& line : {scrollRectTopImage, scrollRectBottomImage})
    line->SetSprite(fmt::format("Cards/{}Divide", look->divide));
}

// The bar is there for facts that don't fit.
void YOLBackFace::Update() {
  const float way = scrollRect->ScrollEnd().y;
  scrollBarBgImage->object().SetActive(way > 0);
  if (way <= 0) return;
  const float place = 1 - std::clamp(scrollRect->ScrollPosition().y / way, 0.0f, 1.0f);
  scrollBarHandleImage->object().rect.SetAnchors({0.5f, place}, {0.5f, place});
}
