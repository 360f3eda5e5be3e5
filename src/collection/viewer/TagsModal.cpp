#include "collection/viewer/TagsModal.h"

#include "app/LocalisationManager.h"
#include "cards/model/CollectionInfo.h"
#include "collection/viewer/InfoModalStatus.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"

namespace {
Registered<TagsModal> registered;
}

TagsModal::TagsModal() { id = InfoModalStatus::Tags; }

void TagsModal::LoadContent() {
  content->DestroyChildren();
  for (const std::string& tag : cardModel->tags) {
    Object& chip = Templates::Create("Collection/CardTag", *content);
    chip.Get<Panel>()->color = CollectionInfo::GetColourFromAlbum(cardModel->albumKey);
    chip.Find("label")->Get<Text>()->SetText(LocalisationManager::GetTag(tag));
  }
}
