#include "cards/views/CardViewer.h"

#include "ui/overlay/CanvasOverlay.h"

CardViewer& CardViewer::Open(const CardList& cards, const CardModel& first) {
  auto& viewer = CanvasOverlay::Instance()->Open<CardViewer>("Collection/ZoomedController");
  viewer.SetCardModelsWithStartingCardModel(cards, first);
  return viewer;
}
