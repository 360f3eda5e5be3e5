#pragma once
#include "cards/db/DatabaseManager.h"

// Fetches the pictures of a card that is about to be shown.
struct CardPreloader {
  // The card, or without one the card of that code.
  static void PreloadCard(CardModel card, const std::string& cardModelCode = {});
  static void LoadCard(const RWCardModel& card);
};
