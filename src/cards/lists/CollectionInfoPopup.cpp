#include "cards/lists/CollectionInfoPopup.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"

namespace {
Registered<CollectionInfoPopup> registered;
}

void CollectionInfoPopup::Bind(Binder& bind) {
  bind("collectionNameLabel", collectionNameLabel)("collectionInfoLabel", collectionInfoLabel);
}
