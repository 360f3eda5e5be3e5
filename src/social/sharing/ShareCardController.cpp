#include "social/sharing/ShareCardController.h"

#include "app/AnalyticsManager.h"
#include "app/AppStaticData.h"
#include "cards/views/CardManagerView.h"
#include "engine/core/Binder.h"
#include "engine/data/Unicode.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<ShareCardController> registered;
}

void ShareCardController::Bind(Binder& bind) { bind("cardManagerView", cardManagerView); }

void ShareCardController::Show(int cardModelIDToShare, const std::string& from) {
  source = from;
  card = DatabaseManager::GetCardModel(cardModelIDToShare);
  cardManagerView->LoadCardModel(card);
}

// It ends in "#", which the card's name completes.
void ShareCardController::GetText(std::function<void(const std::string&)> got) {
  AnalyticsManager::ContentShared(source, card->name);
  std::string tag = ToLower(card->name);
  std::erase(tag, ' ');
  got(AppStaticData::Get().configuration.cardShareText + tag);
}
