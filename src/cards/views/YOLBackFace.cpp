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
    {"SEA", "oceansAndSeas", "oceanAndSea", "oceansAndSeas"},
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
  bind.Optional("collectionLogoImage", collectionLogoImage).Optional("scratchImage", scratchImage);
  bind.Optional("scrollBarBgImage", scrollBarBgImage).Optional("scrollBarHandleImage", scrollBarHandleImage);
  bind.Optional("scrollRectTopImage", scrollRectTopImage);
  bind.Optional("scrollRectBottomImage", scrollRectBottomImage);
}

void YOLBackFace::ComposeCard() {
  CardFace::ComposeCard();
  imageLayers = 2;
  scratchLoaded = false;
  scrollRect->SetScrollPosition({});
  if (object().ActiveInHierarchy() && cardModel) LoadTemplate();
}

void YOLBackFace::LoadTemplate() {
  LoadFrameImage();
  LoadCollectionLogo();
  LoadDYKText();
  nameText->SetText(ToUpper(cardModel->name));
  ScratchLoaded();
  LoadParentAlbumAssets();
}

void YOLBackFace::LoadFrameImage() {
  frameImage->SetSprite(fmt::format("Cards/Backs/{}_back", cardModel->albumKey));
}

void YOLBackFace::LoadCollectionLogo() { LoadLogo(collectionLogoImage, logoFilekey); }

void YOLBackFace::LoadDYKText() {
  if (toldAbout != cardModel) dykCopyText->SetText(cardModel->dyk);
  if (!dykCopyText->GetText().empty()) return imageLoaded(nullptr, true);
  Send<CardModelDYKRequest>(cardModel->code).Then(this, [this, card = cardModel](const auto& request) {
    if (card != cardModel) return;
    dykCopyText->SetText(request->answer);
    toldAbout = card;
    imageLoaded(nullptr, true);
  });
}

void YOLBackFace::ScratchLoaded() {
  scratchLoaded = true;
  UncoverWhenComplete(0.4);
}

void YOLBackFace::LoadParentAlbumAssets() {
  const auto look = std::find_if(std::begin(scrollLooks), std::end(scrollLooks),
                                 [&](const ScrollLook& one) { return one.album == cardModel->albumKey; });
  if (look == std::end(scrollLooks)) return;
  const auto show = [](const Ref<Image>& image, const char* name, const char* part) {
    if (image) image->SetSprite(fmt::format("Cards/{}{}", name, part));
  };
  show(scrollBarBgImage, look->bar, "ScrollBar");
  show(scrollBarHandleImage, look->knob, "ScrollKnob");
  show(scrollRectTopImage, look->divide, "Divide");
  show(scrollRectBottomImage, look->divide, "Divide");
}
