#pragma once
#include <string>

#include "engine/core/Component.h"

// A trade as the overlay can show it over any screen.
class ListingView : public Component {
 public:
  virtual void ShowOnOverlay(const std::string& listingID) = 0;
};
