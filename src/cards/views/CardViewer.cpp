#include "cards/views/CardViewer.h"

#include "engine/ui/SceneChange.h"
#include "ui/overlay/CanvasOverlay.h"

CardViewer& CardViewer::Open(const CardList& cards, const CardModel& first) {
  // All is new, and the card takes a while: they come as one picture.
  World::Current().Get<SceneChange>().Begin(SceneChange::mostForPopups);
  auto& viewer = CanvasOverlay::Instance()->Open<CardViewer>("Collection/ZoomedController");
  viewer.SetCardModelsWithStartingCardModel(cards, first);
  return viewer;
}
